import { yuanOf } from '../../src/core/lib/money'
import { SALE_SLOTS } from '../../src/core/records/orders'
import type {
  ChannelReconcile,
  ChannelSales,
  ReleaseChannel,
  ReleaseChannelLine,
  ReleaseCreated,
  ReleasePlan,
  ReleasePlanRequest,
  ReleaseStatus,
  SalesSide,
} from '../../src/core/records/stock'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { daysBetween } from '../core/days'
import {
  clock,
  day,
  flag,
  group,
  idIn,
  many,
  oneOf,
  optional,
  saying,
  text,
  whole,
  yesNo,
  type Fields,
} from '../core/input'
import { listOf, named, recordOf, stepIn } from '../core/kept'
import { refuse } from '../core/refusal'
import { records, type Scope } from '../core/world'
import { orderBook, STATUS, type Order } from '../orders/orderBook'
import { scenicAreas } from '../scenic/scenicAreas'
import { quotaOf, setQuota, slotQuota, slotsOf } from './stock'
import { ticketTypes, type TypeRecord } from '../tickets/ticketTypes'
import { channelName, openOtaChannels, SALE_CHANNELS } from '../tickets/channels'

/** The visitors' shop, whose sales the commerce platform counts as well. */
const SHOP_CHANNEL = 'self'

const STATUS_DESC: Record<ReleaseStatus, string> = {
  DRAFT: '草稿',
  EFFECTIVE: '生效中',
  PAUSED: '已暂停',
  VOID: '已作废',
}

interface PlanRecord extends Pick<
  ReleasePlanRequest,
  'scenicId' | 'ticketTypeId' | 'dateFrom' | 'dateTo' | 'slots' | 'releaseTime' | 'qtyPerDay' | 'remark'
> {
  id: number
  releaseNo: string
  status: ReleaseStatus
  /** Its tickets were added to the quotas, and stay there whatever becomes of the plan. */
  released: boolean
  lines: Array<Pick<ReleaseChannelLine, 'channelCode' | 'qty' | 'autoFilled'>>
}

const plans = records<PlanRecord>(
  'id',
  (scope) => {
    const usual = { scenicId: 1, slots: [...SALE_SLOTS], releaseTime: '08:00', remark: '' }
    const line = (channelCode: string, qty: number, autoFilled = false) => ({ channelCode, qty, autoFilled })
    return [
      {
        ...usual,
        id: 1,
        releaseNo: numberOf(scope, 1),
        ticketTypeId: 1,
        dateFrom: scope.day(-30),
        dateTo: scope.day(30),
        qtyPerDay: 1000,
        status: 'EFFECTIVE',
        released: true,
        lines: [line('window', 400), line('self', 350), line('self_kiosk', 150), line('ota_meituan', 100)],
      },
      {
        ...usual,
        id: 2,
        releaseNo: numberOf(scope, 2),
        ticketTypeId: 2,
        dateFrom: scope.day(7),
        dateTo: scope.day(13),
        qtyPerDay: 300,
        remark: '研学周加投',
        status: 'DRAFT',
        released: false,
        lines: [line('self', 100, true), line('ota_meituan', 100, true), line('ota_ctrip', 100, true)],
      },
    ]
  },
  '放票计划不存在',
)

const numberOf = (scope: Scope, running: number) =>
  `FP${scope.day().replace(/-/g, '')}${String(running).padStart(3, '0')}`

const isOta = (code: string) => code.startsWith('ota_')
const isDocked = (code: string) => isOta(code) || code === SHOP_CHANNEL

const channels = (scope: Scope): ReleaseChannel[] =>
  Object.entries(SALE_CHANNELS)
    .filter(([code]) => !isOta(code) || openOtaChannels(scope).has(code))
    .map(([channelCode, name]) => ({
      channelCode,
      channelName: name,
      docked: isDocked(channelCode),
      builtIn: !isOta(channelCode),
      settleMode: isDocked(channelCode) ? 'PREPAY' : channelCode === 'dist' ? 'CREDIT' : 'OFFLINE',
    }))

/** Splits tickets into equal parts; the first ones take what doesn't divide. */
const shares = (qty: number, parts: number) =>
  Array.from({ length: parts }, (_, index) => Math.floor(qty / parts) + (index < qty % parts ? 1 : 0))

const daysOf = ({ dateFrom, dateTo }: Pick<PlanRecord, 'dateFrom' | 'dateTo'>) =>
  daysBetween(dateFrom, dateTo)

function linesOf(scope: Scope, plan: ReleasePlanRequest): PlanRecord['lines'] {
  if (plan.channels.length || !plan.autoFill)
    return plan.channels.map(({ channelCode, qty }) => ({ channelCode, qty, autoFilled: false }))
  const docked = channels(scope).filter((channel) => channel.docked)
  const parts = shares(plan.qtyPerDay, docked.length)
  return docked.map(({ channelCode }, index) => ({ channelCode, qty: parts[index]!, autoFilled: true }))
}

const request: Fields<ReleasePlanRequest> = {
  scenicId: idIn(scenicAreas),
  ticketTypeId: idIn(ticketTypes),
  dateFrom: saying('放票日期区间不正确', day),
  dateTo: saying('放票日期区间不正确', day),
  slots: saying('放票时段不正确', many(oneOf(SALE_SLOTS))),
  releaseTime: clock,
  qtyPerDay: saying('请输入每日放票量', whole()),
  autoFill: flag,
  remark: optional(text(200), ''),
  effective: yesNo,
  channels: many(
    group({
      channelCode: saying('放票渠道不存在', oneOf(SALE_CHANNELS)),
      channelName: text(40),
      qty: saying('请输入每日放票量', whole()),
    }),
  ),
}

function create({ scope, read }: Call): ReleaseCreated {
  const plan = read(request)
  const type = ticketTypes(scope).get(plan.ticketTypeId)
  if (type.scenicId !== plan.scenicId) refuse('该票型不属于所选景区')
  if (type.stockMode === 'UNLIMITED') refuse(`「${type.name}」不限量，无需放票`)
  if (!plan.slots.length) refuse('放票时段不正确')
  if (!daysOf(plan).length || plan.dateFrom < scope.day()) refuse('放票日期区间不正确')

  const lines = linesOf(scope, plan)
  const qtyPerDay = lines.length ? lines.reduce((sum, { qty }) => sum + qty, 0) : plan.qtyPerDay
  if (!qtyPerDay) refuse('请输入每日放票量')

  const { scenicId, ticketTypeId, dateFrom, dateTo, slots, releaseTime, remark } = plan
  const table = plans(scope)
  const kept = table.add({
    ...{ scenicId, ticketTypeId, dateFrom, dateTo, slots, releaseTime, remark },
    releaseNo: numberOf(scope, table.all().length + 1),
    qtyPerDay,
    status: 'DRAFT',
    released: false,
    lines,
  })
  if (plan.effective) putIntoEffect(scope, kept, type)
  return { releaseNo: kept.releaseNo, adjusted: qtyPerDay !== plan.qtyPerDay, qtyPerDay }
}

/** Adds a plan's tickets to the quotas of its days, in equal parts to each slot. */
function putIntoEffect(scope: Scope, plan: PlanRecord, type: TypeRecord): void {
  const slots = type.stockMode === 'SLOT' ? plan.slots : slotsOf(type)
  const parts = shares(plan.qtyPerDay, slots.length)
  for (const day of daysOf(plan)) {
    slots.forEach((slot, index) => {
      const { total } = slotQuota(scope, type, day, slot)
      setQuota(scope, type.ticketTypeId, day, slot, total + parts[index]!)
    })
  }
  Object.assign(plan, { status: 'EFFECTIVE', released: true })
}

const forList = (plan: PlanRecord): ReleasePlan => ({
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

const ticketsIn = (orders: Order[]) =>
  orders.reduce((sum, { tickets }) => sum + tickets.filter(({ refunded }) => !refunded).length, 0)

const soldOn = (scope: Scope, date: string) =>
  orderBook(scope)
    .ofDay(date)
    .filter(({ status }) => status !== STATUS.open && status !== STATUS.cancelled)

function channelSales(scope: Scope, scenicId: number, ticketTypeId: number, date: string): ChannelSales {
  const isWanted = (one: { scenicId: number; ticketTypeId: number }) =>
    one.scenicId === scenicId && (!ticketTypeId || one.ticketTypeId === ticketTypeId)
  const orders = soldOn(scope, date).filter(isWanted)

  const released = new Map<string, number>()
  for (const plan of plans(scope).where(isWanted)) {
    if (!plan.released || date < plan.dateFrom || date > plan.dateTo) continue
    for (const { channelCode, qty } of plan.lines)
      released.set(channelCode, (released.get(channelCode) ?? 0) + qty)
  }
  const rows = [...released].map(([code, total]) => {
    const sold = ticketsIn(orders.filter(({ channel }) => channel === code))
    return { channelName: channelName(code), total, sold, left: total - sold }
  })

  const channelTotal = rows.reduce((sum, { total }) => sum + total, 0)
  const stockTotal = quotaOf(scope, { scenicId, ticketTypeId: ticketTypeId || undefined, date }).total
  return {
    channels: rows,
    channelTotal,
    channelSold: rows.reduce((sum, { sold }) => sum + sold, 0),
    stockTotal,
    unallocated: Math.max(0, stockTotal - channelTotal),
  }
}

/** Here both sides read the same orders, so they always agree. */
function reconcile(scope: Scope, date: string): ChannelReconcile {
  const orders = soldOn(scope, date).filter(({ channel }) => channel === SHOP_CHANNEL)
  const cents = orders.reduce((sum, { amountCent, refundedCent }) => sum + amountCent - refundedCent, 0)
  const side: SalesSide = {
    orderCount: orders.length,
    qty: ticketsIn(orders),
    amountYuan: yuanOf(cents),
  }
  const tip = `${date} 电商平台门票销售与管理后台一致`
  return { matched: true, tip, ticketSide: side, ecSide: side, diffs: [] }
}

function putDraftIntoEffect(call: Call): void {
  const plan = named(plans, call)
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

export const releaseArea: Area = {
  ...allow(['menu:ticket:stock', 'menu:ticket'], {
    'GET /api/v1/stock/release/channels': ({ scope }) => channels(scope),
    'GET /api/v1/stock/release/slots': () => SALE_SLOTS,
    'GET /api/v1/stock/release/list': listOf(plans, { same: ['scenicId'], view: forList }),
    'GET /api/v1/stock/release/detail': recordOf(plans, linesView),
    'GET /api/v1/stock/channel-sales': ({ scope, query }) =>
      channelSales(scope, Number(query.scenicId), Number(query.ticketTypeId) || 0, query.date ?? scope.day()),
    'GET /api/v1/stock/channel-reconcile': ({ scope, query }) => reconcile(scope, query.date ?? scope.day()),
  }),
  ...allow(['stock:quota:edit', 'ticket:type:edit'], {
    'POST /api/v1/stock/release/create': create,
    'POST /api/v1/stock/release/effect': putDraftIntoEffect,
    'POST /api/v1/stock/release/pause': stepIn(plans, { EFFECTIVE: 'PAUSED' }, '只有生效中的计划可以暂停'),
    'POST /api/v1/stock/release/void': stepIn(plans, { DRAFT: 'VOID', EFFECTIVE: 'VOID', PAUSED: 'VOID' }),
  }),
}
