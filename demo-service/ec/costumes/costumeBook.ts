/*
 * Holds the costume styles and their rentals per scope and decides whether a rental may be made.
 * Availability isn't stored: it is worked out from the rentals on each request, so adding a rental
 * is all it takes to reserve pieces, and nothing has to release them later. The visitors' list and
 * the booking use the same calculation and therefore agree. A rental copies the name and the
 * amount at the time of booking, so it stays readable after its style is edited or removed.
 */
import { moveDay } from '../../../src/core/lib/calendar'
import { fromTable } from '../../../src/core/records/common'
import {
  HANFU_CATEGORIES,
  type HanfuCategoryCount,
  type HanfuOrder,
  type HanfuOrderWrite,
  type HanfuStyle,
  type HanfuStyleWrite,
} from '../../../src/core/records/ec/costumes'
import { BOOKED_AHEAD_DAYS } from '../../../src/core/records/ec/bookings'
import { EC_ORDER_STATUS_CODES, type MyOrderRow } from '../../../src/core/records/ec/orders'
import type { Call, Caller } from '../../core/call'
import { daysBetween, daysUntil } from '../../core/days'
import { recordFrom } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { sceneryOf } from '../../core/scenery'
import { records, type Scope } from '../../core/world'
import { orderBook } from '../../orders/orderBook'

/** `stock` counts all pieces, also those that are rented out. */
export interface Style extends HanfuStyleWrite {
  hanfuId: number
}

export interface Rental extends HanfuOrder {
  userId: number
}

type Seed = [
  name: string,
  category: keyof typeof HANFU_CATEGORIES,
  price: number,
  deposit: number,
  stock: number,
  hotLevel: string,
  intro: string,
]

/**
 * The order counts: the seeded rental refers to the second entry as 1002, so new entries belong at
 * the end.
 */
const SEEDS: Seed[] = [
  ['齐胸襦裙·云霓', 'FEMALE', 68, 200, 12, '火爆', '轻纱大袖，适合栈道与灯塔取景，含披帛与腰封。'],
  ['明制马面裙·潮汐', 'FEMALE', 88, 300, 6, '热门', '织金马面配立领长衫，春秋两季均可穿着。'],
  ['宋制褙子·素汐', 'FEMALE', 58, 200, 3, '', '素雅轻便，行动方便，适合全天游览。'],
  ['圆领袍·听涛', 'MALE', 68, 200, 8, '热门', '唐制圆领袍，含幞头与革带。'],
  ['道袍·远山', 'MALE', 58, 200, 5, '', '明制道袍，宽袖直身，可与素汐成对。'],
  ['童装短褐·小渔郎', 'KID', 38, 100, 9, '新品', '适合身高 100 至 140 厘米的孩子。'],
  ['珍珠步摇发饰', 'ACCESSORY', 15, 50, 20, '', '含发簪与步摇一对，造型师可代为佩戴。'],
  ['油纸伞·青岚', 'ACCESSORY', 10, 40, 0, '', '手绘山海纹，晴雨皆可入镜。'],
]

export const costumes = records<Style>(
  'hanfuId',
  () =>
    SEEDS.map(([name, category, price, deposit, stock, hotLevel, intro]) => ({
      name,
      category,
      price,
      deposit,
      stock,
      hotLevel,
      intro,
      coverImage: sceneryOf(name),
      status: 1,
    })),
  '款式不存在或已删除',
)

/**
 * The amount is 88 for one day plus the deposit of 300. The only rental day was nine days ago, so
 * the rental shows up as done and doesn't stop anyone from deleting its style.
 */
export const rentals = records<Rental>(
  'orderNo',
  (scope) => [
    {
      orderNo: `HF${scope.day(-10).slice(2).replaceAll('-', '')}00001`,
      userId: 9,
      hanfuId: 1002,
      hanfuName: '明制马面裙·潮汐',
      startDate: scope.day(-9),
      days: 1,
      qty: 1,
      contactName: '叶初晴',
      phone: '13900010009',
      amountYuan: 388,
      createTime: scope.time(-10 * 86_400_000),
    },
  ],
  '租赁单不存在',
)

export const isOffered = ({ status }: Style): boolean => status === 1

/**
 * A category that isn't in the table is shown by its code.
 */
export const styleView = (style: Style): HanfuStyle => ({
  ...style,
  categoryDesc: fromTable(HANFU_CATEGORIES, style.category) ?? style.category,
})

/** How many styles are on offer in each category. Empty categories are left out. */
export const categoryCounts = (scope: Scope): HanfuCategoryCount[] =>
  Object.keys(HANFU_CATEGORIES)
    .map((category) => ({
      category,
      count: costumes(scope).where((style) => isOffered(style) && style.category === category).length,
    }))
    .filter(({ count }) => count > 0)

type Days = Pick<Rental, 'startDate' | 'days'>

/**
 * The first day counts as a rental day, so 2 days from 2027-03-09 end on 2027-03-10.
 */
const lastDayOf = ({ startDate, days }: Days): string => moveDay(startDate, days - 1)

/** Pieces that are free on every day of a period. A piece is free again after its last rental day. */
function piecesLeft(scope: Scope, { hanfuId, stock }: Style, period: Days): number {
  const ofStyle = rentals(scope).where((one) => one.hanfuId === hanfuId)
  // Dates are compared as text, which works because year, month and day come in this order with
  // leading zeros.
  const takenOn = (day: string) =>
    ofStyle
      .filter((one) => one.startDate <= day && day <= lastDayOf(one))
      .reduce((sum, { qty }) => sum + qty, 0)
  // The busiest day decides. With 3 pieces, 2 of them rented until 03-13, a rental from 03-13 to
  // 03-14 finds 2 and 0 taken, so 1 is left. The outer maximum keeps the result at 0 if the stock
  // was lowered below the number of rented pieces.
  return Math.max(0, stock - Math.max(...daysBetween(period.startDate, lastDayOf(period)).map(takenOn)))
}

/** For visitors, `stock` is the number of pieces that are free today. */
export const offeredStyle = (style: Style, { scope }: Call): HanfuStyle => ({
  ...styleView(style),
  stock: piecesLeft(scope, style, { startDate: scope.day(), days: 1 }),
})

export function removeStyle(call: Call): void {
  const { hanfuId, name } = recordFrom(costumes, call)
  // A rental is still open on its last day, and so is one that hasn't begun.
  const isOpen = (one: Rental) => one.hanfuId === hanfuId && lastDayOf(one) >= call.scope.day()
  if (rentals(call).where(isOpen).length) refuse(`「${name}」还有未完成的租赁，不能删除，可以先停用`)
  costumes(call).remove(hanfuId)
}

export function rentCostume(scope: Scope, { userId }: Caller, request: HanfuOrderWrite): Rental {
  const { hanfuId, startDate, days, qty } = request
  const style = costumes(scope).get(hanfuId)
  if (!isOffered(style)) refuse(`「${style.name}」已停止出租，请选择其他款式`)
  if (startDate < scope.day()) refuse('取衣日期已过，请重新选择')
  if (daysUntil(scope, startDate) > BOOKED_AHEAD_DAYS) refuse('请选择一年以内的取衣日期')
  // Must run before the new rental is added, which would otherwise count against itself.
  const left = piecesLeft(scope, style, request)
  if (!left) refuse(`「${style.name}」在所选日期已租完，请选择其他日期或款式`)
  if (qty > left) refuse(`「${style.name}」在所选日期仅剩 ${left} 件，请减少数量`)

  // The price is per day, the deposit once per piece: 3 pieces for 2 days at 58 with a deposit of
  // 200 make (116 + 200) × 3 = 948. Rounding to cents removes floating-point residue.
  return rentals(scope).add({
    ...request,
    userId,
    orderNo: orderBook(scope).nextNumber('HF'),
    hanfuName: style.name,
    amountYuan: Math.round((style.price * days + style.deposit) * qty * 100) / 100,
    createTime: scope.time(),
  })
}

/** A visitor's rentals, as rows of the list with all their orders. */
export const rentalRows = (scope: Scope, userId: number): MyOrderRow[] =>
  rentals(scope)
    .where((one) => one.userId === userId)
    .map((one) => {
      const isOver = lastDayOf(one) < scope.day()
      return {
        bizType: 'HANFU',
        bizTypeName: '汉服',
        orderNo: one.orderNo,
        status: isOver ? EC_ORDER_STATUS_CODES.done : EC_ORDER_STATUS_CODES.toUse,
        statusText: isOver ? '已完成' : '已预约',
        title: one.hanfuName,
        subtitle: `${one.startDate} 取衣，租 ${one.days} 天，${one.qty} 件`,
        coverImage: costumes(scope).find(one.hanfuId)?.coverImage,
        createTime: one.createTime,
        amountYuan: one.amountYuan,
        detailUrl: '/ec/h5/hanfu',
      }
    })
