/*
 * Partners who sell the park's tickets for a commission. These tickets are ordinary orders; a commission stores who
 * sold one, and at which rate. Refunds before the settlement reduce it, later ones don't.
 */
import { createDice } from '../../core/dice'
import { records, type Scope } from '../../core/world'
import { orderBook, type Order } from '../../orders/orderBook'
import { feeOf } from '../merchants/settlementBook'

export const DISTRIBUTOR_STATUS = { pending: 0, approved: 1, rejected: 2 } as const

interface DistributorRecord {
  id: number
  name: string
  contact: string
  phone: string
  status: number
  /** In percent. */
  rate?: number
  createTime: number
}

/** Which distributor sold an order. */
interface Commission {
  orderNo: string
  distributorId: number
  /** In percent, at the time of the order. */
  rate: number
  /** The amount paid out; missing before the settlement. */
  settledCent?: number
}

const DAY_MS = 86_400_000
/** Seeded commissions of orders older than this are already paid out. */
const SETTLED_AFTER_MS = 12 * DAY_MS

const SEEDS: Array<
  [name: string, contact: string, phone: string, daysAgo: number, status: number, rate?: number]
> = [
  ['澄湾旅行生活馆', '秦若兰', '13800020101', 401, 1, 8],
  ['渔火民宿联盟', '邵一鸣', '13800020102', 387, 1, 6.5],
  ['周末去哪儿玩社群', '苗小雨', '13800020103', 370, 1, 10],
  ['城西亲子俱乐部', '康嘉树', '13800020104', 365, 1, 5],
  ['海岸线租车', '童远帆', '13800020105', 95, 2],
  ['老街伴手礼铺', '褚文君', '13800020106', 3, 0],
  ['蓝湾自驾营地', '尤景行', '13800020107', 1, 0],
]

export const distributors = records<DistributorRecord>(
  'id',
  (scope) =>
    SEEDS.map(([name, contact, phone, daysAgo, status, rate], index) => ({
      name,
      contact,
      phone,
      status,
      rate,
      createTime: new Date(`${scope.day(-daysAgo)}T1${index}:${27 + 3 * index}`).getTime(),
    })),
  '分销商不存在',
)

/** Travel agencies are left out: they have their own prices instead of a commission. */
const isByDistributor = ({ channel, agencyId, payTime }: Order) =>
  channel === 'dist' && !agencyId && !!payTime

const commissions = records<Commission>('orderNo', (scope) => {
  const dice = createDice(115)
  const partners = distributors(scope).where(({ status }) => status === DISTRIBUTOR_STATUS.approved)
  return orderBook(scope)
    .orders.filter(isByDistributor)
    .map((order) => {
      const { id: distributorId, rate = 0 } = dice.pick(partners)
      const isSettled = scope.now() - order.createTime > SETTLED_AFTER_MS
      const settledCent = isSettled ? feeOf(netCent(order), rate) : undefined
      return { orderNo: order.orderNo, distributorId, rate, settledCent }
    })
})

const netCent = ({ amountCent, refundedCent }: Order) => amountCent - refundedCent

/** The commissions of a distributor, or of all, the latest first. */
export const commissionsOf = (scope: Scope, distributorId?: number) =>
  commissions(scope)
    .where((one) => distributorId === undefined || one.distributorId === distributorId)
    .map((one) => {
      const order = orderBook(scope).find(one.orderNo)!
      const orderCent = netCent(order)
      const earnedCent = one.settledCent ?? feeOf(orderCent, one.rate)
      return { ...one, orderCent, earnedCent, createTime: order.createTime }
    })
    .filter(({ orderCent, settledCent }) => orderCent || settledCent)
    .sort((a, b) => b.createTime - a.createTime)

export type EarnedCommission = ReturnType<typeof commissionsOf>[number]

export const isSettled = ({ settledCent }: EarnedCommission): boolean => settledCent !== undefined

export function settleCommissions(scope: Scope, due: EarnedCommission[]): void {
  for (const { orderNo, earnedCent } of due) commissions(scope).change(orderNo, { settledCent: earnedCent })
}
