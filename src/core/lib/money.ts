/** Stands wherever a value is missing. */
export const NO_VALUE = '—'

/** Sums of different units are told apart by the compiler; a plain number passes as either. */
export type Cents = number & { unit?: 'cents' }
export type Yuan = number & { unit?: 'yuan' }
type Sum<Unit> = Unit | string | null | undefined

/** A figure as the services send it: some come as text, some are missing. */
export type Figure = number | string | null | undefined

const isMissing = (figure: Figure) => figure === null || figure === undefined || String(figure).trim() === ''

/** "¥" and two decimals: 123.4 gives ¥123.40. */
export const formatYuan = (yuan: Sum<Yuan>): string =>
  isMissing(yuan) || !Number.isFinite(Number(yuan)) ? NO_VALUE : `¥${Number(yuan).toFixed(2)}`

/** The same where a missing sum counts as 0. */
export const yuanOrZero = (yuan: Sum<Yuan>): string => formatYuan(Number(yuan) || 0)

/** "¥" and the yuan amount of whole cents: 12345 gives ¥123.45. */
export const formatMoney = (cents: Sum<Cents>): string =>
  formatYuan(isMissing(cents) ? cents : Number(cents) / 100)

/** Whole cents as yuan with two decimals; a missing sum counts as 0. */
export const yuanOf = (cents: Cents | null | undefined): string => ((cents ?? 0) / 100).toFixed(2)

/** Yuan as typed; binary fractions miss most amounts by a hair. */
export const centsOf = (yuan: Yuan | null | undefined): Cents => Math.round((yuan ?? 0) * 100)

/** Cents in units of ten thousand yuan; a missing sum counts as 0. */
export function formatMoneyWan(cents: Sum<Cents>): string {
  const wan = Number(cents ?? 0) / 100 / 10_000
  return Number.isFinite(wan) ? `${wan.toFixed(2)} 万` : NO_VALUE
}

const grouped = new Intl.NumberFormat('zh-CN', { maximumFractionDigits: 3 })

/** 12345.5 gives 12,345.5. */
export const formatThousands = (figure: Figure): string =>
  isMissing(figure) || Number.isNaN(Number(figure)) ? NO_VALUE : grouped.format(Number(figure))

/** Whether a list price is shown crossed out beside the price. Both in yuan. */
export function hasStrikePrice(priceYuan: Figure, listPriceYuan: Figure): boolean {
  const price = Number(priceYuan)
  const listPrice = Number(listPriceYuan)
  return Number.isFinite(price) && Number.isFinite(listPrice) && listPrice > 0 && listPrice > price
}

export const productHasStrikePrice = (
  product: { minPriceYuan?: Figure; originalMinPriceYuan?: Figure } | null | undefined,
): boolean => !!product && hasStrikePrice(product.minPriceYuan, product.originalMinPriceYuan)
