/*
 * Holds the release plans and does the arithmetic that spreads their tickets over channels, days
 * and slots. A request first passes through linesOf, which takes the given channel lines or fills
 * them from the connected channels. Later putIntoEffect reads each day's current total from the
 * quotas and writes it back with the plan's share added. Both steps split evenly, so no ticket is
 * lost to rounding. The caller must make sure that a plan takes effect only once.
 */
import { SALE_SLOTS } from '../../src/core/records/orders'
import type {
  ReleaseChannel,
  ReleaseChannelLine,
  ReleasePlanRequest,
  ReleaseStatus,
} from '../../src/core/records/stock'
import { daysBetween } from '../core/days'
import { records, type Scope } from '../core/world'
import { openOtaCodes } from '../otaChannels/otaBook'
import { isOta, SALE_CHANNELS } from '../tickets/channels'
import type { TypeRecord } from '../tickets/ticketTypes'
import { setQuota, slotQuota, slotsOf } from './quotas'

/** The shop in the visitor app. The commerce platform counts its sales as well. */
export const SHOP_CHANNEL = 'self'

/**
 * When there are lines, their quantities add up to `qtyPerDay`: 400 + 350 + 150 + 100 = 1000 in
 * the first seeded plan. The lines are only a breakdown by channel; the quotas are raised by
 * `qtyPerDay`.
 */
export interface PlanRecord extends Pick<
  ReleasePlanRequest,
  'scenicId' | 'ticketTypeId' | 'dateFrom' | 'dateTo' | 'slots' | 'releaseTime' | 'qtyPerDay' | 'remark'
> {
  id: number
  releaseNo: string
  status: ReleaseStatus
  /** Whether its tickets were added to the quotas. They stay there when the plan is paused or voided. */
  released: boolean
  lines: Array<Pick<ReleaseChannelLine, 'channelCode' | 'qty' | 'autoFilled'>>
}

/**
 * The first plan is seeded as released without a call to putIntoEffect, so it leaves the quotas as
 * they are. The seed can use numberOf, which is declared further down, because it runs later, when
 * a scope's records are needed.
 */
export const plans = records<PlanRecord>(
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

/**
 * On 2027-03-09 the third plan gets FP20270309003. Numbers above 999 simply become longer.
 */
export const numberOf = (scope: Scope, running: number) =>
  `FP${scope.day().replace(/-/g, '')}${String(running).padStart(3, '0')}`

const isConnectedPlatform = (code: string) => isOta(code) || code === SHOP_CHANNEL

/**
 * Connected platforms are tested first, so the shop and every OTA are prepaid whatever comes
 * after.
 */
function settleModeOf(code: string): string {
  if (isConnectedPlatform(code)) return 'PREPAY'
  return code === 'dist' ? 'CREDIT' : 'OFFLINE'
}

/**
 * An OTA is listed only while its code is open for this scope; the other channels are always
 * there. The shop is the one channel that is both `docked` and `builtIn`.
 */
export const channels = (scope: Scope): ReleaseChannel[] =>
  Object.entries(SALE_CHANNELS)
    .filter(([code]) => !isOta(code) || openOtaCodes(scope).has(code))
    .map(([channelCode, name]) => ({
      channelCode,
      channelName: name,
      docked: isConnectedPlatform(channelCode),
      builtIn: !isOta(channelCode),
      settleMode: settleModeOf(channelCode),
    }))

/** Splits tickets into equal parts. When they can't be divided evenly, the first parts get one more. */
const splitEvenly = (qty: number, parts: number) =>
  Array.from({ length: parts }, (_, index) => Math.floor(qty / parts) + (index < qty % parts ? 1 : 0))

export const daysOf = ({ dateFrom, dateTo }: Pick<PlanRecord, 'dateFrom' | 'dateTo'>) =>
  daysBetween(dateFrom, dateTo)

/**
 * Given lines win even when `autoFill` is on. With neither, the result is empty and create falls
 * back to the requested daily quantity. Filling 100 tickets into three connected channels gives
 * 34, 33 and 33.
 */
export function linesOf(scope: Scope, plan: ReleasePlanRequest): PlanRecord['lines'] {
  if (plan.channels.length || !plan.autoFill)
    return plan.channels.map(({ channelCode, qty }) => ({ channelCode, qty, autoFilled: false }))
  const docked = channels(scope).filter((channel) => channel.docked)
  const parts = splitEvenly(plan.qtyPerDay, docked.length)
  return docked.map(({ channelCode }, index) => ({ channelCode, qty: parts[index]!, autoFilled: true }))
}

/** Adds a plan's tickets to the quotas of its days, in equal parts to each slot. */
export function putIntoEffect(scope: Scope, plan: PlanRecord, type: TypeRecord): void {
  // A type that counts by day ignores the slots of the plan and gets everything on its single
  // whole-day entry.
  const slots = type.stockMode === 'SLOT' ? plan.slots : slotsOf(type)
  const parts = splitEvenly(plan.qtyPerDay, slots.length)
  for (const day of daysOf(plan)) {
    slots.forEach((slot, index) => {
      // The current total includes the default quota of a seeded scope, so the plan comes on top
      // of it: 300 tickets over two slots raise a default of 400 to 550 in each. Writing the sum
      // without reading first would replace the stock instead.
      const { total } = slotQuota(scope, type, day, slot)
      setQuota(scope, type.ticketTypeId, day, slot, total + parts[index]!)
    })
  }
  Object.assign(plan, { status: 'EFFECTIVE', released: true })
}
