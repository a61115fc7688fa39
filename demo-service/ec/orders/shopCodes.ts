import type { ProductType } from '../../../src/core/records/ec/products'

export { EC_ORDER_STATUS_CODES } from '../../../src/core/records/ec/orders'

/** States of a refund request. */
export const REFUND_STATUS = { waiting: 0, approved: 1, rejected: 2, refunded: 3 }

type Goods = { categoryCode: string }

const SHIPPED_CATEGORIES = ['FOOD', 'SOUVENIR']

const isTicket = ({ categoryCode }: Goods): boolean => categoryCode === 'TICKET'

/** Products of all other categories are used in the park. */
export const needsShipping = ({ categoryCode }: Goods): boolean => SHIPPED_CATEGORIES.includes(categoryCode)

export function productTypeOf(lines: Goods[]): ProductType {
  if (lines.some(isTicket)) return 'TICKET'
  return lines.some(needsShipping) ? 'PHYSICAL' : 'VIRTUAL'
}
