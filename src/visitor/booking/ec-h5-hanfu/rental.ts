/*
 * Works out what the rental page shows of a style: the name of its category, its stock, and the
 * sums to pay.
 */
import { fromTable } from '@/core/records/common'
import { HANFU_CATEGORIES, type HanfuOrderWrite, type HanfuStyle } from '@/core/records/ec/costumes'

export type RentalForm = Omit<HanfuOrderWrite, 'hanfuId'>

export const categoryName = (category: string | undefined): string =>
  fromTable(HANFU_CATEGORIES, category) ?? (category || '其他')

export const stockOf = ({ stock }: HanfuStyle): number => Number(stock) || 0

/**
 * A missing or unreadable stock counts as 0, so it is low too.
 */
export const isLow = (style: HanfuStyle): boolean => stockOf(style) <= 3

/** The sums to pay, in yuan. A missing price or deposit counts as 0. */
export function sumsOf({ price, deposit }: HanfuStyle, { days, qty }: Pick<RentalForm, 'days' | 'qty'>) {
  // The rent grows with the days, the deposit doesn't. For 2 pieces over 2 days at 58 a day with a
  // deposit of 200, that is 232 + 400 = 632.
  const rent = (Number(price) || 0) * days * qty
  const depositSum = (Number(deposit) || 0) * qty
  return { rent, deposit: depositSum, total: rent + depositSum }
}
