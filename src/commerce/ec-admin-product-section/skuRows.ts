import { changesIn } from '@/core/lib/formChanges'
import type { Id } from '@/core/records/common'
import type { EcSku, SkuWrite } from '@/core/records/ec/products'

/** Form values of a SKU. An empty price means no price. */
export interface SkuForm {
  name: string
  price: string
  originalPrice: string
  costPrice: string
  stock: number
}

export interface SkuRow {
  skuId: Id
  /** Values as last loaded from the service. */
  saved: SkuForm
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

export const isChanged = ({ form, saved }: SkuRow): boolean => Object.keys(changesIn(form, saved)).length > 0

/** Merges the loaded SKUs with the unsaved changes of the previous rows. */
export const rowsOf = (skus: EcSku[], before: SkuRow[]): SkuRow[] =>
  skus.map((sku) => {
    const saved = formOf(sku)
    const row = before.find(({ skuId }) => skuId === sku.skuId)
    return { skuId: sku.skuId, saved, form: { ...saved, ...(row && changesIn(row.form, row.saved)) } }
  })

/**
 * Takes over values that a colleague has changed in edited fields, and returns whether there are any. The
 * stock is left out, because every sale changes it.
 */
export function takeOverConflicts({ form, saved }: SkuRow, now: SkuForm): boolean {
  const typed = changesIn(form, saved)
  const conflicts = Object.entries(changesIn(now, saved)).filter(
    ([name, value]) => name !== 'stock' && name in typed && value !== form[name as keyof SkuForm],
  )
  const newValues = Object.fromEntries(conflicts)
  Object.assign(saved, newValues)
  Object.assign(form, newValues)
  return conflicts.length > 0
}

/** Returns null for an empty text, and for one that is not a number. */
export function readYuan(typed: string): number | null {
  const text = typed.trim()
  return text && Number.isFinite(Number(text)) ? Number(text) : null
}

const AMOUNT = /^\s*(\d+(\.\d{1,2})?)?\s*$/

/**
 * Returns why a SKU can't be saved. A mistyped price must not be read as empty: that would delete the saved
 * one.
 */
export function problemIn({ price, originalPrice, costPrice }: SkuForm): string | undefined {
  const hasPrice = (readYuan(price) ?? 0) > 0
  if (!hasPrice) return '售价必填且要大于 0'
  const typedAmounts = { 售价: price, 原价: originalPrice, 成本价: costPrice }
  const invalid = Object.entries(typedAmounts).find(([, text]) => !AMOUNT.test(text))
  return invalid && `${invalid[0]}应为数字，最多两位小数`
}

export const writeOf = ({ name, price, originalPrice, costPrice, stock }: SkuForm): SkuWrite => ({
  skuName: name.trim() || undefined,
  price: readYuan(price) ?? 0,
  originalPrice: readYuan(originalPrice),
  costPrice: readYuan(costPrice),
  stock,
})

/**
 * Whether the record contains the changes. Sales lower the stock at the same time, so a raised stock only has
 * to be above the one `before`, and a lowered one at most the new value.
 */
export function isSaved({ stock, ...others }: Partial<SkuForm>, now: SkuForm, before: SkuForm): boolean {
  // If the record contains the changes, making them again changes nothing. `writeOf` makes "88" and "88.00" equal.
  const missing = changesIn(writeOf({ ...now, ...others }), writeOf(now))
  if (Object.keys(missing).length) return false
  if (stock === undefined) return true
  return stock > before.stock ? now.stock > before.stock : now.stock <= stock
}
