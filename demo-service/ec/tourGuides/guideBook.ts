/*
 * Keeps the tour guides and their bookings, and the rules that tie the two together. `bookGuide`
 * checks the guide, the time and overlapping bookings before it adds anything, and `removeGuide`
 * refuses while a booking is still open. Whether a booking is over isn't stored: `isOver` works it
 * out from the date and hours at each reading, for deletion and for the visitor's list alike.
 * Prices and names are copied into a booking when it is made.
 */
import { BOOKED_AHEAD_DAYS } from '../../../src/core/records/ec/bookings'
import { EC_ORDER_STATUS_CODES, type MyOrderRow } from '../../../src/core/records/ec/orders'
import {
  guideHours,
  type GuideOrder,
  type GuideOrderWrite,
  type TourGuideProfile,
  type TourGuideWrite,
} from '../../../src/core/records/ec/tourGuides'
import type { Call, Caller } from '../../core/call'
import { daysUntil } from '../../core/days'
import { recordFrom } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { sceneryOf } from '../../core/scenery'
import { records, type Scope } from '../../core/world'
import { orderBook } from '../../orders/orderBook'

export interface Guide extends TourGuideWrite {
  guideId: number
}

export interface Booking extends GuideOrder {
  userId: number
}

/**
 * The rows carry no `guideId`. The booking seeded below refers to the third one as 1003, so their
 * order should be kept.
 */
export const guides = records<Guide>(
  'guideId',
  () => [
    {
      name: '林一舟',
      staffNo: 'GD0001',
      certType: '导游证',
      certNo: 'D-3302-100217',
      languages: '普通话,英语,闽南语',
      phone: '13900010101',
      price: 200,
      rating: 4.9,
      serviceCount: 386,
      status: 1,
      certImage: sceneryOf('林一舟的导游证'),
      intro: '在海边长大，地质专业出身，擅长把千层岩崖讲给孩子听。',
    },
    {
      name: '苏晚晴',
      staffNo: 'GD0002',
      certType: '导游证',
      certNo: 'D-3302-100342',
      languages: '普通话,日语',
      phone: '13900010102',
      price: 260,
      rating: 4.8,
      serviceCount: 214,
      status: 1,
      intro: '古渔村与渔鼓戏路线的讲解者，可带小型摄影团。',
    },
    {
      name: '陈望海',
      staffNo: 'GD0003',
      certType: '讲解员证',
      certNo: 'J-3302-200018',
      languages: '普通话',
      phone: '13900010103',
      price: 120,
      rating: 4.6,
      serviceCount: 97,
      status: 1,
      intro: '地质博物馆驻馆讲解员，熟悉潮间带生物。',
    },
    {
      name: '何若溪',
      staffNo: 'GD0004',
      certType: '导游证',
      certNo: 'D-3302-100518',
      languages: '普通话,韩语,粤语',
      phone: '13900010104',
      price: 220,
      rating: 4.7,
      serviceCount: 152,
      status: 0,
    },
  ],
  '导游不存在或已删除',
)

/**
 * A finished booking to start with: made 20 days ago for a day 18 days ago, at 2 × 120 = 240 yuan.
 * If today is 2027-03-09, its number is DY27021700001.
 */
export const guideOrders = records<Booking>(
  'orderNo',
  (scope) => [
    {
      orderNo: `DY${scope.day(-20).slice(2).replaceAll('-', '')}00001`,
      userId: 9,
      guideId: 1003,
      guideName: '陈望海',
      contactName: '叶初晴',
      phone: '13900010009',
      serviceDate: scope.day(-18),
      serviceTime: '上午 08:00 - 12:00',
      qty: 2,
      remark: '',
      amountYuan: 240,
      createTime: scope.time(-20 * 86_400_000),
    },
  ],
  '预约不存在',
)

/**
 * Splitting an empty string gives one empty entry, so the filter is what makes a guide without
 * languages get an empty list.
 */
const languagesOf = ({ languages = '' }: Guide) => languages.split(',').filter(Boolean)

export const guideView = (guide: Guide): TourGuideProfile => ({ ...guide, languageList: languagesOf(guide) })

/**
 * Compares text such as "2027-03-09 12:00" with the current time cut to the minute, which works
 * because both have the same layout. At exactly 12:00 a morning that ends then is over.
 */
const isOver = (scope: Scope, { serviceDate, serviceTime }: GuideOrderWrite) =>
  `${serviceDate} ${guideHours(serviceTime).to}` <= scope.time().slice(0, 16)

/**
 * Also true for any earlier day. A slot from 08:00 counts as begun at 08:00 sharp.
 */
const hasBegun = (scope: Scope, { serviceDate, serviceTime }: GuideOrderWrite) =>
  `${serviceDate} ${guideHours(serviceTime).from}` <= scope.time().slice(0, 16)

export function removeGuide(call: Call): void {
  const { guideId, name } = recordFrom(guides, call)
  // A booking under way still blocks the deletion; one whose hours have ended doesn't.
  const isOpen = (one: Booking) => one.guideId === guideId && !isOver(call.scope, one)
  // `refuse` throws, so the guide is removed only if no open booking was found.
  if (guideOrders(call).where(isOpen).length) refuse(`「${name}」还有未完成的预约，不能删除，可以先停用`)
  guides(call).remove(guideId)
}

/** A guide serves one group at a time. */
export function bookGuide(scope: Scope, { userId }: Caller, request: GuideOrderWrite): Booking {
  const { guideId, serviceDate, serviceTime, qty } = request
  // The checks run from the guide to the time to the other bookings, and the first that fails
  // decides the message. Nothing is stored until all have passed.
  const guide = guides(scope).get(guideId)
  if (guide.status !== 1) refuse(`「${guide.name}」暂不接受预约，请选择其他导游`)
  // Covers past dates too, so the limit below only has to look ahead.
  if (hasBegun(scope, request)) refuse('所选服务时段已开始，请选择其他日期或时段')
  if (daysUntil(scope, serviceDate) > BOOKED_AHEAD_DAYS) refuse('请选择一年以内的服务日期')

  // Two slots clash if each begins before the other ends. With 08:00 to 12:00 taken, 13:00 to
  // 17:00 is free, and so would be a slot from 12:00, since touching ends don't overlap.
  const requestedHours = guideHours(serviceTime)
  const isTaken = guideOrders(scope)
    .where((one) => one.guideId === guideId && one.serviceDate === serviceDate)
    .map(({ serviceTime }) => guideHours(serviceTime))
    .some(({ from, to }) => from < requestedHours.to && requestedHours.from < to)
  if (isTaken) refuse(`「${guide.name}」在 ${serviceDate} 的该时段已被预约，请更换时段或导游`)

  // The request is spread first, so the fields set here win over any of the same name in it. The
  // amount is rounded to whole cents and, like the guide's name, stays as it is if the guide's
  // record changes later.
  return guideOrders(scope).add({
    ...request,
    userId,
    orderNo: orderBook(scope).nextNumber('DY'),
    guideName: guide.name,
    amountYuan: Math.round(guide.price * qty * 100) / 100,
    createTime: scope.time(),
  })
}

/** A visitor's bookings, as rows of the list with all their orders. */
export const guideOrderRows = (scope: Scope, userId: number): MyOrderRow[] =>
  guideOrders(scope)
    .where((one) => one.userId === userId)
    .map((one) => ({
      bizType: 'GUIDE',
      bizTypeName: '导游',
      orderNo: one.orderNo,
      status: isOver(scope, one) ? EC_ORDER_STATUS_CODES.done : EC_ORDER_STATUS_CODES.toUse,
      statusText: isOver(scope, one) ? '已完成' : '已预约',
      title: `导游 ${one.guideName}`,
      subtitle: `${one.serviceDate} ${one.serviceTime}，${one.qty} 人`,
      createTime: one.createTime,
      amountYuan: one.amountYuan,
      detailUrl: '/ec/h5/tour-guide',
    }))
