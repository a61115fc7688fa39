import type { ProductType } from '../../../src/core/records/ec/products'

export const SHOP_STATUS = {
  open: 0,
  toUse: 1,
  toShip: 2,
  shipped: 3,
  done: 4,
  verified: 5,
  refunding: 6,
  refunded: 7,
  cancelled: 8,
} as const

type Goods = { categoryCode: string }

const SENT = ['FOOD', 'SOUVENIR']

const isTicket = ({ categoryCode }: Goods): boolean => categoryCode === 'TICKET'

/** Everything else is used in the park. */
export const isSent = ({ categoryCode }: Goods): boolean => SENT.includes(categoryCode)

export const productTypeOf = (lines: Goods[]): ProductType =>
  lines.some(isTicket) ? 'TICKET' : lines.some(isSent) ? 'PHYSICAL' : 'VIRTUAL'
