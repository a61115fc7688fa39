import { changesIn } from '@/core/lib/formChanges'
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

export const formOf = (sku: EcSku): SkuForm => ({
  name: sku.skuName,
  price: String(sku.priceYuan ?? ''),
  originalPrice: String(sku.originalPriceYuan ?? ''),
  costPrice: String(sku.costPriceYuan ?? ''),
  stock: sku.stock ?? 0,
})

export const isChanged = ({ form, kept }: SkuRow): boolean => Object.keys(changesIn(form, kept)).length > 0

/** The SKUs as the service has them now, with what was typed since and isn't saved. */
export const rowsOf = (skus: EcSku[], before: SkuRow[]): SkuRow[] =>
  skus.map((sku) => {
    const kept = formOf(sku)
    const row = before.find(({ skuId }) => skuId === sku.skuId)
    return { skuId: sku.skuId, kept, form: { ...kept, ...(row && changesIn(row.form, row.kept)) } }
  })

/**
 * Shows what somebody else made of the fields that are to be saved, and gives whether there is any. The stock moves
 * with each sale: what was typed there counts.
 */
export function takeOvertaken({ form, kept }: SkuRow, now: SkuForm): boolean {
  const typed = changesIn(form, kept)
  const overtaken = Object.entries(changesIn(now, kept)).filter(
    ([name, value]) => name !== 'stock' && name in typed && value !== form[name as keyof SkuForm],
  )
  for (const one of [form, kept]) Object.assign(one, Object.fromEntries(overtaken))
  return overtaken.length > 0
}

export function readYuan(typed: string): number | null {
  const text = typed.trim()
  return text && Number.isFinite(Number(text)) ? Number(text) : null
}

const AMOUNT = /^\s*(\d+(\.\d{1,2})?)?\s*$/

/** Why it can't be saved. A slip must not count as an empty price: that would delete the one that is kept. */
export function problemIn({ price, originalPrice, costPrice }: SkuForm): string | undefined {
  if (!((readYuan(price) ?? 0) > 0)) return '售价必填且要大于 0'
  const typed = { 售价: price, 原价: originalPrice, 成本价: costPrice }
  const wrong = Object.entries(typed).find(([, text]) => !AMOUNT.test(text))
  return wrong && `${wrong[0]}应为数字，最多两位小数`
}

export const writeOf = ({ name, price, originalPrice, costPrice, stock }: SkuForm): SkuWrite => ({
  skuName: name.trim() || undefined,
  price: readYuan(price) ?? 0,
  originalPrice: readYuan(originalPrice),
  costPrice: readYuan(costPrice),
  stock,
})

/**
 * Whether the changes have reached the record. Visitors buy meanwhile: the stock need only have moved from what
 * it was `before` to where it was meant to go.
 */
export function isSaved({ stock, ...others }: Partial<SkuForm>, now: SkuForm, before: SkuForm): boolean {
  if (Object.keys(changesIn(writeOf({ ...now, ...others }), writeOf(now))).length) return false
  if (stock === undefined) return true
  return stock > before.stock ? now.stock > before.stock : now.stock <= stock
}
