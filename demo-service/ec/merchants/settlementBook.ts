/*
 * Earnings of shops. A sale is due once it was shipped or used. Due sales are put on a settlement sheet, less the
 * commission of that time, and can then be withdrawn. A refund request freezes the money of its order; the refund
 * subtracts it, also from a settled sheet.
 */
import { moveDay } from '../../../src/core/lib/calendar'
import { formatDate } from '../../../src/core/lib/dates'
import { by } from '../../core/lists'
import { records, type Scope } from '../../core/world'
import { lastDayOf } from '../../orders/orderBook'
import { linesFor, stateOf } from '../orders/orderState'
import { EC_ORDER_STATUS_CODES, shopOrders, type ShopLine } from '../orders/shopOrders'
import { netCentOf, ticketsOf } from '../orders/shopSales'
import type { Merchant } from './merchantBook'

/** A seller. The park's own shop has no id, and pays no commission. */
export type Shop = Pick<Merchant, 'settleType' | 'settleRate'> & { merchantId: number | null }
export const PARK_SHOP: Shop = { merchantId: null, settleType: 'T7', settleRate: 0 }

export interface Sheet {
  settleNo: string
  merchantId: number | null
  /** In percent. A later change of the shop's terms doesn't apply to an existing sheet. */
  settleRate: number
  /** First and last day of its sales. */
  periodStart: string
  periodEnd: string
  orderNos: string[]
  time: number
  /** The office checks it; its money can't be withdrawn. */
  isHeld?: boolean
}

/** A shop's part of an order that was paid and not refunded. */
interface Sale {
  orderNo: string
  paidCent: number
  state: 'open' | 'due' | 'frozen'
  /** When it was shipped or used, or when its tickets expired. */
  time: number
}

/** Simulated time until a new sheet is settled. */
const SETTLE_MS = 8000
const HOUR_MS = 3_600_000

const STATES = new Map<number, Sale['state']>([
  [EC_ORDER_STATUS_CODES.toUse, 'open'],
  [EC_ORDER_STATUS_CODES.toShip, 'open'],
  [EC_ORDER_STATUS_CODES.shipped, 'due'],
  [EC_ORDER_STATUS_CODES.done, 'due'],
  [EC_ORDER_STATUS_CODES.verified, 'due'],
  [EC_ORDER_STATUS_CODES.refunding, 'frozen'],
])

/** When the last ticket was used. Unused tickets count at the end of their last day. */
const ticketTimeOf = (scope: Scope, lines: ShopLine[]): number =>
  ticketsOf(scope, lines)
    .flatMap((sold) => {
      const over = new Date(`${moveDay(lastDayOf(sold), 1)}T00:00:00`).getTime()
      return sold.tickets.filter(({ refunded }) => !refunded).map(({ checkTime = over }) => checkTime)
    })
    .reduce((last, time) => Math.max(last, time), 0)

function salesOf(scope: Scope, shop: Shop): Sale[] {
  return shopOrders(scope)
    .all()
    .flatMap((order) => {
      const lines = linesFor(order, 'read', [shop.merchantId]).filter(({ refundTime }) => !refundTime)
      const state = lines.length ? STATES.get(stateOf(scope, order, lines).status) : undefined
      if (!state) return []
      const times = lines.map(({ parcel, useTime }) => parcel?.time ?? useTime ?? order.payTime!)
      return {
        orderNo: order.orderNo,
        paidCent: netCentOf(scope, lines),
        state,
        time: Math.max(...times, ticketTimeOf(scope, lines)),
      }
    })
}

/** The period of a day. The sales of one period are settled together. */
const PERIODS = {
  T1: (day: string) => day,
  T7: (day: string) => `${day.slice(0, 7)} ${Math.ceil(Number(day.slice(8)) / 7)}`,
  MONTH: (day: string) => day.slice(0, 7),
}

const dayOf = ({ time }: Sale) => formatDate(new Date(time))

/**
 * Makes sheets for due sales that are on none yet. A sheet has the time of the night after its last sale, or of that
 * sale itself while the night is still to come.
 */
function newSheets(scope: Scope, shop: Shop, existingSheets: Sheet[]): Sheet[] {
  const { merchantId, settleType = 'T7', settleRate = 0 } = shop
  const settled = new Set(existingSheets.flatMap(({ orderNos }) => orderNos))
  const due = salesOf(scope, shop).filter(({ state, orderNo }) => state === 'due' && !settled.has(orderNo))
  const periods = new Map<string, Sale[]>()
  for (const sale of due.sort(by('time'))) {
    const period = PERIODS[settleType](dayOf(sale))
    periods.set(period, [...(periods.get(period) ?? []), sale])
  }
  return [...periods.values()].map((sales, index) => {
    const last = sales.at(-1)!
    const periodEnd = dayOf(last)
    const night = new Date(`${periodEnd}T00:00:00`).getTime() + 26 * HOUR_MS
    const number = String(existingSheets.length + index + 1).padStart(2, '0')
    return {
      settleNo: `JS${periodEnd.slice(2).replace(/-/g, '')}${merchantId ?? 0}${number}`,
      merchantId,
      settleRate,
      periodStart: dayOf(sales[0]!),
      periodEnd,
      orderNos: sales.map(({ orderNo }) => orderNo),
      time: night <= scope.now() ? night : last.time,
    }
  })
}

const sheetTable = records<Sheet>('settleNo', (scope) =>
  newSheets(scope, PARK_SHOP, []).map((sheet, index) => ({ ...sheet, isHeld: index === 0 })),
)

/** A shop's sheets. Adds the sales that became due since the last call, under the current terms. */
export function sheetsOf(scope: Scope, shop: Shop): Sheet[] {
  const ownSheets = () => sheetTable(scope).where(({ merchantId }) => merchantId === shop.merchantId)
  for (const sheet of newSheets(scope, shop, ownSheets())) sheetTable(scope).add(sheet)
  return ownSheets()
}

export const settledAt = ({ time }: Sheet): number => time + SETTLE_MS

export const isSettled = (scope: Scope, sheet: Sheet): boolean =>
  !sheet.isHeld && settledAt(sheet) <= scope.now()

/** `openCent`, `frozenCent` and `settledCent` are the shop's money after the commission. */
const noSums = () => ({ orderCent: 0, feeCent: 0, openCent: 0, frozenCent: 0, settledCent: 0 })

export type Sums = ReturnType<typeof noSums>

/** `rate` is in percent, with up to two decimals. Counts in whole numbers, to be exact to the cent. */
export const feeOf = (paidCent: number, rate: number): number =>
  Math.round((paidCent * Math.round(rate * 100)) / 10_000)

function sumsOf(scope: Scope, sales: Sale[], settleRate: number, sheet?: Sheet): Sums {
  const sums = noSums()
  for (const { paidCent, state } of sales) {
    const feeCent = feeOf(paidCent, settleRate)
    const normalPart = sheet && isSettled(scope, sheet) ? 'settledCent' : 'openCent'
    const isFrozen = state === 'frozen' || sheet?.isHeld
    const part = isFrozen ? 'frozenCent' : normalPart
    sums.orderCent += paidCent
    sums.feeCent += feeCent
    sums[part] += paidCent - feeCent
  }
  return sums
}

/** A shop's earnings so far, with those that are on no sheet yet. */
export function settlementOf(scope: Scope, shop: Shop) {
  const all = sheetsOf(scope, shop)
  const sales = salesOf(scope, shop)
  const sheetOf = new Map(all.flatMap((sheet) => sheet.orderNos.map((orderNo) => [orderNo, sheet])))
  const sumsOn = (sheet: Sheet | undefined, settleRate: number) =>
    sumsOf(
      scope,
      sales.filter(({ orderNo }) => sheetOf.get(orderNo) === sheet),
      settleRate,
      sheet,
    )
  const sheets = all.map((sheet) => ({ sheet, sums: sumsOn(sheet, sheet.settleRate) }))
  const parts = [sumsOn(undefined, shop.settleRate ?? 0), ...sheets.map(({ sums }) => sums)]
  const total = (field: keyof Sums) => parts.reduce((sum, part) => sum + part[field], 0)
  return { sheets, total }
}
