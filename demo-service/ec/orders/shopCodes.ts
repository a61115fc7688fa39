import type { ProductType } from '../../../src/core/records/ec/products'

export { SHOP_STATUS } from '../../../src/core/records/ec/orders'

type Goods = { categoryCode: string }

const SENT = ['FOOD', 'SOUVENIR']

const isTicket = ({ categoryCode }: Goods): boolean => categoryCode === 'TICKET'

/** Everything else is used in the park. */
export const isSent = ({ categoryCode }: Goods): boolean => SENT.includes(categoryCode)

export const productTypeOf = (lines: Goods[]): ProductType =>
  lines.some(isTicket) ? 'TICKET' : lines.some(isSent) ? 'PHYSICAL' : 'VIRTUAL'
