/*
 * Turns requests for extra tickets into stored release plans and reports how released tickets sell
 * per channel. A create request is checked, split into channel lines and saved as a draft; putting
 * it into effect, at once or through its own route, adds its tickets to the quotas. The two sales
 * views change neither plans nor quotas: one sets the lines of released plans against tickets
 * counted from the order book, the other compares shop orders with a derived commerce side.
 * Pausing and voiding move a plan through its statuses without taking tickets back.
 */
import { yuanOf } from '../../src/core/lib/money'
import { SALE_SLOTS } from '../../src/core/records/orders'
import type {
  ChannelReconcile,
  ChannelSales,
  ReleaseCreated,
  ReleasePlan,
  ReleasePlanRequest,
  ReleaseStatus,
  SalesSide,
} from '../../src/core/records/stock'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import {
  clock,
  day,
  flag,
  objectOf,
  idIn,
  arrayOf,
  oneOf,
  optional,
  withMessage,
  text,
  integer,
  yesNo,
  type Fields,
} from '../core/input'
import { listOf, recordFrom, recordOf, setNextStatus } from '../core/lists'
import { refuse } from '../core/refusal'
import { perScope, type Scope } from '../core/world'
import { orderBook, STATUS, type Order } from '../orders/orderBook'
import { scenicAreas } from '../scenic/scenicAreas'
import { channelName, SALE_CHANNELS } from '../tickets/channels'
import { ticketTypes } from '../tickets/ticketTypes'
import { quotaOf } from './quotas'
import {
  channels,
  daysOf,
  linesOf,
  numberOf,
  plans,
  putIntoEffect,
  SHOP_CHANNEL,
  type PlanRecord,
} from './releasePlans'

const STATUS_DESC: Record<ReleaseStatus, string> = {
  DRAFT: '草稿',
  EFFECTIVE: '生效中',
  PAUSED: '已暂停',
  VOID: '已作废',
}

/**
 * The channel name is read from the request but not stored. linesOf keeps the code and the
 * quantity, and the views look the name up again by code.
 */
const request: Fields<ReleasePlanRequest> = {
  scenicId: idIn(scenicAreas),
  ticketTypeId: idIn(ticketTypes),
  dateFrom: withMessage('放票日期区间不正确', day),
  dateTo: withMessage('放票日期区间不正确', day),
  slots: withMessage('放票时段不正确', arrayOf(oneOf(SALE_SLOTS))),
  releaseTime: clock,
  qtyPerDay: withMessage('请输入每日放票量', integer()),
  autoFill: flag,
  remark: optional(text(200), ''),
  effective: yesNo,
  channels: arrayOf(
    objectOf({
      channelCode: withMessage('放票渠道不存在', oneOf(SALE_CHANNELS)),
      channelName: text(40),
      qty: withMessage('请输入每日放票量', integer()),
    }),
  ),
}

/**
 * Every check runs before the plan is added, so a refused request leaves neither a plan nor a
 * changed quota behind.
 */
function create({ scope, read }: Call): ReleaseCreated {
  const plan = read(request)
  const type = ticketTypes(scope).get(plan.ticketTypeId)
  if (type.scenicId !== plan.scenicId) refuse('该票型不属于所选景区')
  if (type.stockMode === 'UNLIMITED') refuse(`「${type.name}」不限量，无需放票`)
  if (!plan.slots.length) refuse('放票时段不正确')
  // A range without days is refused, and so is a start before today; today itself is allowed.
  // Dates are written year first, so comparing them as text follows the calendar.
  if (!daysOf(plan).length || plan.dateFrom < scope.day()) refuse('放票日期区间不正确')

  const lines = linesOf(scope, plan)
  // Channel lines win over the requested daily quantity. With lines of 400 and 350 and a request
  // for 1000, the plan stores 750 and the answer says `adjusted: true`, so the caller can show the
  // changed number.
  const qtyPerDay = lines.length ? lines.reduce((sum, { qty }) => sum + qty, 0) : plan.qtyPerDay
  if (!qtyPerDay) refuse('请输入每日放票量')

  const { scenicId, ticketTypeId, dateFrom, dateTo, slots, releaseTime, remark } = plan
  // The running number comes from the count of stored plans: with two in the table, the next one
  // ends in 003. It therefore relies on plans staying in the table, also when they are voided.
  const table = plans(scope)
  const saved = table.add({
    scenicId,
    ticketTypeId,
    dateFrom,
    dateTo,
    slots,
    releaseTime,
    remark,
    releaseNo: numberOf(scope, table.all().length + 1),
    qtyPerDay,
    status: 'DRAFT',
    released: false,
    lines,
  })
  // The plan must be stored first, because putIntoEffect changes the status and the released flag
  // on the saved record itself.
  if (plan.effective) putIntoEffect(scope, saved, type)
  return { releaseNo: saved.releaseNo, adjusted: qtyPerDay !== plan.qtyPerDay, qtyPerDay }
}

/**
 * List rows carry only the number of channel lines. The lines themselves come with the detail
 * route, through linesView.
 */
const planView = (plan: PlanRecord): ReleasePlan => ({
  id: plan.id,
  releaseNo: plan.releaseNo,
  ticketTypeId: plan.ticketTypeId,
  dateFrom: plan.dateFrom,
  dateTo: plan.dateTo,
  slots: plan.slots,
  qtyPerDay: plan.qtyPerDay,
  channelCount: plan.lines.length,
  status: plan.status,
  statusDesc: STATUS_DESC[plan.status],
})

/**
 * Counts per ticket, not per order: an order of three tickets with one refunded adds two.
 */
const ticketsIn = (orders: Order[]) =>
  orders.reduce((sum, { tickets }) => sum + tickets.filter(({ refunded }) => !refunded).length, 0)

/**
 * Open and cancelled orders don't count as sales. Refunds are left to ticketsIn and yuanIn, which
 * take them off by ticket and by amount.
 */
const soldOn = (scope: Scope, date: string) =>
  orderBook(scope)
    .ofDay(date)
    .filter(({ status }) => status !== STATUS.open && status !== STATUS.cancelled)

/**
 * A `ticketTypeId` of 0 stands for all types of the area. The same test then picks both orders and
 * plans, so the two sides of each row cover the same types.
 */
function channelSales(scope: Scope, scenicId: number, ticketTypeId: number, date: string): ChannelSales {
  const isWanted = (one: { scenicId: number; ticketTypeId: number }) =>
    one.scenicId === scenicId && (!ticketTypeId || one.ticketTypeId === ticketTypeId)
  const orders = soldOn(scope, date).filter(isWanted)

  // Plans that overlap on the date add up per channel. A channel without a line in such a plan
  // gets no row, so its sales are missing from `channelSold` too.
  const released = new Map<string, number>()
  for (const plan of plans(scope).where(isWanted)) {
    // Looks at the released flag and not at the status, because the tickets of a paused or voided
    // plan stay in the quotas. Both end dates belong to the plan.
    if (!plan.released || date < plan.dateFrom || date > plan.dateTo) continue
    for (const { channelCode, qty } of plan.lines)
      released.set(channelCode, (released.get(channelCode) ?? 0) + qty)
  }
  // `left` isn't cut off at zero: a channel with 100 released and 120 sold tickets shows -20.
  const rows = [...released].map(([code, total]) => {
    const sold = ticketsIn(orders.filter(({ channel }) => channel === code))
    return { channelName: channelName(code), total, sold, left: total - sold }
  })

  const channelTotal = rows.reduce((sum, { total }) => sum + total, 0)
  // Without a slot, quotaOf adds up all slots of the day. A stock of 1600 with 1000 tickets in
  // channel lines leaves 600 unallocated; if the lines exceed the stock, the result is 0.
  const stockTotal = quotaOf(scope, { scenicId, ticketTypeId: ticketTypeId || undefined, date }).total
  return {
    channels: rows,
    channelTotal,
    channelSold: rows.reduce((sum, { sold }) => sum + sold, 0),
    stockTotal,
    unallocated: Math.max(0, stockTotal - channelTotal),
  }
}

const soldInShop = (scope: Scope, date: string) =>
  soldOn(scope, date).filter(({ channel }) => channel === SHOP_CHANNEL)

/** An order of yesterday that the commerce platform lacks, so that the reconciliation has a difference to show. */
const missingOrderNo = perScope(
  (scope) => soldInShop(scope, scope.day(-1)).find((order) => ticketsIn([order]) > 0)?.orderNo,
)

/**
 * Subtracts refunds while the amounts are still whole cents and converts the sum once, so no
 * rounding can build up between orders.
 */
const yuanIn = (orders: Order[]) =>
  yuanOf(orders.reduce((sum, { amountCent, refundedCent }) => sum + amountCent - refundedCent, 0))

const sideOf = (orders: Order[]): SalesSide => ({
  orderCount: orders.length,
  qty: ticketsIn(orders),
  amountYuan: yuanIn(orders),
})

/**
 * The commerce side isn't a second data source: it is the same list of shop orders without the one
 * order in `missingOrderNo`. There is thus at most one difference, and a day that doesn't contain
 * this order matches. If no order was found for it, nothing is lost on any day.
 */
function reconcile(scope: Scope, date: string): ChannelReconcile {
  const orders = soldInShop(scope, date)
  const lost = orders.filter(({ orderNo }) => orderNo === missingOrderNo(scope))
  const outcome = lost.length
    ? `有 ${lost.length} 笔订单两侧不一致，请核对`
    : '电商平台门票销售与管理后台一致'
  return {
    matched: !lost.length,
    tip: `${date} ${outcome}`,
    ticketSide: sideOf(orders),
    ecSide: sideOf(orders.filter((order) => !lost.includes(order))),
    diffs: lost.map(
      (order) => `订单 ${order.orderNo}（${ticketsIn([order])} 张，¥${yuanIn([order])}）在电商平台没有记录`,
    ),
  }
}

/**
 * The draft check keeps a plan from adding its tickets twice, since putIntoEffect adds to the
 * current totals on each call. It also means that a paused plan can't be resumed here.
 */
function putDraftIntoEffect(call: Call): void {
  const plan = recordFrom(plans, call)
  if (plan.status !== 'DRAFT') refuse('只有草稿可以生效')
  putIntoEffect(call.scope, plan, ticketTypes(call).get(plan.ticketTypeId))
}

const linesView = (plan: PlanRecord) => ({
  channels: plan.lines.map((line) => ({
    ...line,
    channelName: channelName(line.channelCode),
    autoFilledDesc: line.autoFilled ? '系统补录' : '手工填写',
  })),
})

/**
 * Each status map lists the allowed steps from the current to the next status. VOID has no step
 * out of it. For channel sales, a missing or non-numeric `ticketTypeId` becomes 0, meaning all
 * types, and a missing date becomes today.
 */
export const releaseArea: Area = {
  ...allow(['menu:ticket:stock', 'menu:ticket'], {
    'GET /api/v1/stock/release/channels': ({ scope }) => channels(scope),
    'GET /api/v1/stock/release/slots': () => SALE_SLOTS,
    'GET /api/v1/stock/release/list': listOf(plans, { filterBy: ['scenicId'], view: planView }),
    'GET /api/v1/stock/release/detail': recordOf(plans, linesView),
    'GET /api/v1/stock/channel-sales': ({ scope, query }) =>
      channelSales(scope, Number(query.scenicId), Number(query.ticketTypeId) || 0, query.date ?? scope.day()),
    'GET /api/v1/stock/channel-reconcile': ({ scope, query }) => reconcile(scope, query.date ?? scope.day()),
  }),
  ...allow(['stock:quota:edit', 'ticket:type:edit'], {
    'POST /api/v1/stock/release/create': create,
    'POST /api/v1/stock/release/effect': putDraftIntoEffect,
    'POST /api/v1/stock/release/pause': setNextStatus(
      plans,
      { EFFECTIVE: 'PAUSED' },
      '只有生效中的计划可以暂停',
    ),
    'POST /api/v1/stock/release/void': setNextStatus(plans, {
      DRAFT: 'VOID',
      EFFECTIVE: 'VOID',
      PAUSED: 'VOID',
    }),
  }),
}
