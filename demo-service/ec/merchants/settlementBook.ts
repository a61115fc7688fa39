/*
 * What shops earn. A sale is due once it was sent or used. Due sales are settled together on a sheet, less the
 * commission of that time, and their money may be withdrawn. While an order is asked back its money waits;
 * refunded, it is gone, from a settled sheet as well.
 */
import { moveDay } from '../../../src/core/lib/calendar'
import { formatDate } from '../../../src/core/lib/dates'
import { by } from '../../core/kept'
import { records, type Scope } from '../../core/world'
import { lastDayOf } from '../../orders/orderBook'
import { linesFor, stateOf } from '../orders/orderState'
import { SHOP_STATUS, shopOrders, type ShopLine } from '../orders/shopOrders'
import { keptCentOf, ticketsOf } from '../orders/shopSales'
import type { Merchant } from './merchantBook'

/** Who sells. The park's own shop has no number, and pays no commission. */
export type Shop = Pick<Merchant, 'settleType' | 'settleRate'> & { merchantId: number | null }
export const PARK_SHOP: Shop = { merchantId: null, settleType: 'T7', settleRate: 0 }

export interface Sheet {
  settleNo: string
  merchantId: number | null
  /** A later change of the shop's terms doesn't reach it. */
  settleRate: number
  /** The first and the last day of its sales. */
  periodStart: string
  periodEnd: string
  orderNos: string[]
  time: number
  /** The office looks into it, and pays nothing out. */
  isHeld?: boolean
}

/** A shop's part of an order that was paid and not refunded. */
interface Sale {
  orderNo: string
  paidCent: number
  state: 'open' | 'due' | 'frozen'
  /** When it was sent or used, or could be used no more. */
  time: number
}

/** Settling takes a moment here: nobody who tries it waits for a week. */
const SETTLE_MS = 8000
const HOUR_MS = 3_600_000

const STATES = new Map<number, Sale['state']>([
  [SHOP_STATUS.toUse, 'open'],
  [SHOP_STATUS.toShip, 'open'],
  [SHOP_STATUS.shipped, 'due'],
  [SHOP_STATUS.done, 'due'],
  [SHOP_STATUS.verified, 'due'],
  [SHOP_STATUS.refunding, 'frozen'],
])

/** When the last of some tickets was used; for those with whom nobody came, when their last day was over. */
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
        paidCent: keptCentOf(scope, lines),
        state,
        time: Math.max(...times, ticketTimeOf(scope, lines)),
      }
    })
}

/** Days that are settled together bear one name. */
const PERIODS = {
  T1: (day: string) => day,
  T7: (day: string) => `${day.slice(0, 7)} ${Math.ceil(Number(day.slice(8)) / 7)}`,
  MONTH: (day: string) => day.slice(0, 7),
}

const dayOf = ({ time }: Sale) => formatDate(new Date(time))

/** Sheets for the due sales that are on none so far: made in the night after their last day, today's at once. */
function newSheets(scope: Scope, shop: Shop, known: Sheet[]): Sheet[] {
  const { merchantId, settleType = 'T7', settleRate = 0 } = shop
  const settled = new Set(known.flatMap(({ orderNos }) => orderNos))
  const due = salesOf(scope, shop).filter(({ state, orderNo }) => state === 'due' && !settled.has(orderNo))
  const periods = new Map<string, Sale[]>()
  for (const sale of due.sort(by('time'))) {
    const period = PERIODS[settleType](dayOf(sale))
    periods.set(period, [...(periods.get(period) ?? []), sale])
  }
  return [...periods.values()].map((sales, at) => {
    const last = sales.at(-1)!
    const periodEnd = dayOf(last)
    const night = new Date(`${periodEnd}T00:00:00`).getTime() + 26 * HOUR_MS
    const number = String(known.length + at + 1).padStart(2, '0')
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
  newSheets(scope, PARK_SHOP, []).map((sheet, at) => ({ ...sheet, isHeld: at === 0 })),
)

/** A shop's sheets. Sales that are due come onto one on the way, under the terms of that moment. */
export function sheetsOf(scope: Scope, shop: Shop): Sheet[] {
  const own = () => sheetTable(scope).where(({ merchantId }) => merchantId === shop.merchantId)
  for (const sheet of newSheets(scope, shop, own())) sheetTable(scope).add(sheet)
  return own()
}

export const settledAt = ({ time }: Sheet): number => time + SETTLE_MS

export const isSettled = (scope: Scope, sheet: Sheet): boolean =>
  !sheet.isHeld && settledAt(sheet) <= scope.now()

/** What is left for the shop after the fee is open, frozen or settled. */
const noSums = () => ({ orderCent: 0, feeCent: 0, openCent: 0, frozenCent: 0, settledCent: 0 })

export type Sums = ReturnType<typeof noSums>

/** A share in percent of what was paid: to the cent, also where the rate has decimals. */
export const feeOf = (paidCent: number, rate: number): number =>
  Math.round((paidCent * Math.round(rate * 100)) / 10_000)

function sumsOf(scope: Scope, sales: Sale[], settleRate: number, sheet?: Sheet): Sums {
  const sums = noSums()
  for (const { paidCent, state } of sales) {
    const feeCent = feeOf(paidCent, settleRate)
    const isFrozen = state === 'frozen' || sheet?.isHeld
    const part = isFrozen ? 'frozenCent' : sheet && isSettled(scope, sheet) ? 'settledCent' : 'openCent'
    sums.orderCent += paidCent
    sums.feeCent += feeCent
    sums[part] += paidCent - feeCent
  }
  return sums
}

/** What a shop has earned so far, on its sheets and besides. */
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
