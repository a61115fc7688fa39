/** Shown where a value is missing. */
export const NO_VALUE = '—'

/** Amounts in cents and in yuan. The compiler refuses to mix them; a plain number is accepted as both. */
export type Cents = number & { unit?: 'cents' }
export type Yuan = number & { unit?: 'yuan' }
type Sum<Unit> = Unit | string | null | undefined

/** A number as services send it: sometimes as text, sometimes missing. */
export type NumberLike = number | string | null | undefined

const isMissing = (figure: NumberLike) =>
  figure === null || figure === undefined || String(figure).trim() === ''

/** 123.4 gives "¥123.40"; a missing amount gives "—". */
export const formatYuan = (yuan: Sum<Yuan>): string =>
  isMissing(yuan) || !Number.isFinite(Number(yuan)) ? NO_VALUE : `¥${Number(yuan).toFixed(2)}`

/** Like `formatYuan`, but a missing amount gives "¥0.00". */
export const yuanOrZero = (yuan: Sum<Yuan>): string => formatYuan(Number(yuan) || 0)

/** 12345 cents give "¥123.45"; a missing amount gives "—". */
export const formatMoney = (cents: Sum<Cents>): string =>
  formatYuan(isMissing(cents) ? cents : Number(cents) / 100)

/** 12345 cents give "123.45"; a missing amount gives "0.00". */
export const yuanOf = (cents: Cents | null | undefined): string => ((cents ?? 0) / 100).toFixed(2)

/** Yuan to whole cents. Rounded, because 19.99 * 100 is 1998.9999999999998. */
export const centsOf = (yuan: Yuan | null | undefined): Cents => Math.round((yuan ?? 0) * 100)

/** 1234500 cents give "1.23 万" (10,000 yuan); a missing amount gives "0.00 万". */
export function formatMoneyWan(cents: Sum<Cents>): string {
  const wan = Number(cents ?? 0) / 100 / 10_000
  return Number.isFinite(wan) ? `${wan.toFixed(2)} 万` : NO_VALUE
}

const grouped = new Intl.NumberFormat('zh-CN', { maximumFractionDigits: 3 })

/** 12345.5 gives "12,345.5"; a missing value gives "—". */
export const formatThousands = (figure: NumberLike): string =>
  isMissing(figure) || Number.isNaN(Number(figure)) ? NO_VALUE : grouped.format(Number(figure))

/** Whether to show the list price crossed out beside the price. */
export function hasStrikePrice(priceYuan: NumberLike, listPriceYuan: NumberLike): boolean {
  const price = Number(priceYuan)
  const listPrice = Number(listPriceYuan)
  return Number.isFinite(price) && Number.isFinite(listPrice) && listPrice > 0 && listPrice > price
}

export const productHasStrikePrice = (
  product: { minPriceYuan?: NumberLike; originalMinPriceYuan?: NumberLike } | null | undefined,
): boolean => !!product && hasStrikePrice(product.minPriceYuan, product.originalMinPriceYuan)
