import type { Id } from '@/core/records/common'
import type { EcSku, SkuWrite } from '@/core/records/ec/products'

/** A SKU as it is typed: an empty price is none. */
export interface SkuForm {
  name: string
  price: string
  originalPrice: string
  costPrice: string
  stock: number
}

export interface SkuRow {
  skuId: Id
  /** As the service has it. */
  kept: SkuForm
  form: SkuForm
}

export const newSku = (): SkuForm => ({ name: '', price: '', originalPrice: '', costPrice: '', stock: 0 })

const formOf = (sku: EcSku): SkuForm => ({
  name: sku.skuName,
  price: String(sku.priceYuan ?? ''),
  originalPrice: String(sku.originalPriceYuan ?? ''),
  costPrice: String(sku.costPriceYuan ?? ''),
  stock: sku.stock ?? 0,
})

const changesIn = ({ kept, form }: SkuRow): Partial<SkuForm> =>
  Object.fromEntries(Object.entries(form).filter(([field, value]) => value !== kept[field as keyof SkuForm]))

export const isChanged = (row: SkuRow): boolean => Object.keys(changesIn(row)).length > 0

/** The SKUs as the service has them now, with what was typed since and isn't saved. */
export const rowsOf = (skus: EcSku[], before: SkuRow[]): SkuRow[] =>
  skus.map((sku) => {
    const kept = formOf(sku)
    const row = before.find(({ skuId }) => skuId === sku.skuId)
    return { skuId: sku.skuId, kept, form: { ...kept, ...(row && changesIn(row)) } }
  })

export function readYuan(typed: string): number | null {
  const text = typed.trim()
  return text && Number.isFinite(Number(text)) ? Number(text) : null
}

/** What to send; nothing without a price. */
export function writeOf({ name, price, originalPrice, costPrice, stock }: SkuForm): SkuWrite | undefined {
  const yuan = readYuan(price) ?? 0
  if (yuan <= 0) return undefined
  return {
    skuName: name.trim() || undefined,
    price: yuan,
    originalPrice: readYuan(originalPrice),
    costPrice: readYuan(costPrice),
    stock,
  }
}
