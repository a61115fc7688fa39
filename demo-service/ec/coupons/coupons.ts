/*
 * Serves the coupon routes: what is on offer, receiving coupons, a user's own coupons, and what
 * they would save on an order. Templates and held coupons are turned into views with amounts in
 * yuan, while the calculations stay in cents. One rule, canReceive, decides what the popup counts,
 * what receiving everything takes, and whether a single receipt is refused. Nothing here marks a
 * coupon as used; the order routines for usable coupons and previews only calculate.
 */
import { formatDateTime } from '../../../src/core/lib/dates'
import { fromTable } from '../../../src/core/records/common'
import {
  COUPON_STATUS,
  type Coupon,
  type CouponItemLine,
  type CouponPopupReply,
  type UserCoupon,
} from '../../../src/core/records/ec/coupons'
import { guests, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { cents, objectOf, id, arrayOf, optional, text, type Fields } from '../../core/input'
import { recordFrom } from '../../core/lists'
import { refuse } from '../../core/refusal'
import type { Scope } from '../../core/world'
import { merchants } from '../merchants/merchantBook'
import { categories } from '../products/productBook'
import {
  couponTemplates,
  DAY_MS,
  EXPIRED,
  heldCoupons,
  evaluateCoupon,
  myCoupons,
  statusOf,
  UNUSED,
  USED,
  type CouponTemplate,
  type HeldCoupon,
} from './couponBook'

/**
 * Keeps a missing amount missing, so that a discount coupon shows no face value instead of NaN.
 */
const yuan = (cents: number | undefined) => (cents === undefined ? undefined : cents / 100)

const templateView = (scope: Scope, template: CouponTemplate) => ({
  templateName: template.templateName,
  couponType: template.couponType,
  couponTypeText: template.couponType === 'DISCOUNT' ? '折扣券' : '满减券',
  discountRate: template.discountRate,
  faceValueYuan: yuan(template.faceCent),
  thresholdCent: template.thresholdCent,
  categoryName: categories(scope).find(template.categoryCode)?.categoryName,
  merchantName: merchants(scope).find(template.merchantId)?.merchantName,
})

function heldView(scope: Scope, held: HeldCoupon): UserCoupon {
  const status = statusOf(scope, held)
  return {
    ...templateView(scope, couponTemplates(scope).get(held.templateId)),
    id: held.id,
    status,
    statusText: fromTable(COUPON_STATUS, status),
    couponCode: held.code,
    expireTime: formatDateTime(held.expiresAt),
    orderNo: held.orderNo,
    deductYuan: yuan(held.deductCent),
  }
}

/**
 * A guest has no user id, so no held coupon matches and the offer looks as if nothing was received
 * yet. Expired and used coupons count towards the limit too.
 */
function offerView({ scope, caller }: Call, template: CouponTemplate): Coupon {
  const received = heldCoupons(scope).where(
    (held) => held.templateId === template.id && held.userId === caller?.userId,
  ).length
  const remainQty = template.totalQty - template.receivedQty
  return {
    ...templateView(scope, template),
    id: template.id,
    validityText: `领取后 ${template.validDays} 天内有效`,
    canReceive: remainQty > 0 && received < template.limitPerUser,
    receivedByMe: received,
    limitPerUser: template.limitPerUser,
    remainQty,
  }
}

function receive(call: Call, template: CouponTemplate): void {
  if (!offerView(call, template).canReceive) refuse('该券已领完或已达到领取上限')
  // Counts on the template object itself, so this needs the stored record, not a copy.
  template.receivedQty += 1
  const held = myCoupons(call).add({
    templateId: template.id,
    expiresAt: call.scope.now() + template.validDays * DAY_MS,
  })
  // The code is built from the id, which exists only once the coupon has been added. Id 7 gives
  // QK8900007.
  held.code = `QK${String(8_900_000 + held.id)}`
}

const offeredCoupons = (call: Call, only: (template: CouponTemplate) => boolean = () => true) =>
  couponTemplates(call.scope)
    .where((template) => template.status === 1 && only(template))
    .map((template) => offerView(call, template))

/**
 * The list also holds popup coupons that can't be received any more; only the receivable ones make
 * the popup visible.
 */
function popupOf(call: Call): CouponPopupReply {
  const popupCoupons = offeredCoupons(call, (template) => template.popup)
  const pendingCount = popupCoupons.filter((coupon) => coupon.canReceive).length
  return { pendingCount, popupVisible: pendingCount > 0, popupCoupons }
}

/**
 * Takes one coupon per template, even where the limit allows more. With the seeds, user 9 gets
 * templates 2 and 3: the limit of template 1 is reached, and template 4 isn't a popup. The summary
 * is built after the loop and shows the new state.
 */
function receiveAll(call: Call) {
  const open = popupOf(call).popupCoupons.filter((coupon) => coupon.canReceive)
  for (const coupon of open) receive(call, couponTemplates(call).get(coupon.id))
  return { received: open.length, skipped: 0, summary: popupOf(call) }
}

/**
 * The filter runs after the view because the status is derived, not stored. The query value is
 * text, so "0" is truthy and does filter for unused coupons. Reversing puts the latest added
 * first.
 */
const mine = (call: Call) =>
  myCoupons(call)
    .all()
    .map((held) => heldView(call.scope, held))
    .filter(({ status }) => !call.query.status || String(status) === call.query.status)
    .reverse()

function summary(call: Call) {
  const states = myCoupons(call)
    .all()
    .map((held) => statusOf(call.scope, held))
  const count = (status: number) => states.filter((one) => one === status).length
  return { unused: count(UNUSED), used: count(USED), expired: count(EXPIRED), total: states.length }
}

/**
 * A line without a merchant doesn't match a coupon bound to one, since Number(null) is 0.
 */
const line: Fields<CouponItemLine> = {
  merchantId: optional(id, null),
  categoryCode: optional(text(40), null),
  productName: optional(text(120), ''),
  amountCent: cents,
}
const lines = { items: optional(arrayOf(objectOf(line)), []) }

/**
 * Used and expired coupons are dropped first, so "unusable" holds just those that don't fit these
 * lines. The best saving comes first.
 */
function usableCoupons(call: Call) {
  const { scope } = call
  const { items } = call.read(lines)
  const evaluated = myCoupons(call)
    .where((held) => statusOf(scope, held) === UNUSED)
    .map((held) => {
      const { deductCent, reason } = evaluateCoupon(scope, held, items)
      return { ...heldView(scope, held), deductYuan: deductCent / 100, reason }
    })
  return {
    usable: evaluated.filter(({ reason }) => !reason).sort((a, b) => b.deductYuan - a.deductYuan),
    unusable: evaluated.filter(({ reason }) => reason),
    orderAmountYuan: items.reduce((sum, item) => sum + item.amountCent, 0) / 100,
  }
}

/**
 * Unlike the list of usable coupons, a used or expired one gets an answer here, with the reason.
 */
function preview(call: Call) {
  const { deductCent, reason } = evaluateCoupon(
    call.scope,
    recordFrom(myCoupons, call),
    call.read(lines).items,
  )
  return { usable: !reason, deductYuan: deductCent / 100, reason }
}

export const couponArea: Area = {
  ...guests({
    'GET /api/v1/ec/coupon/receivable': (call) => offeredCoupons(call),
    'GET /api/v1/ec/coupon/popup': popupOf,
  }),
  ...signedIn({
    'POST /api/v1/ec/coupon/receive': (call) =>
      receive(call, couponTemplates(call).get(call.input.templateId)),
    'POST /api/v1/ec/coupon/receive-all': receiveAll,
    'GET /api/v1/ec/coupon/mine': mine,
    'GET /api/v1/ec/coupon/mine/summary': summary,
    'POST /api/v1/ec/coupon/usable': usableCoupons,
    'POST /api/v1/ec/coupon/{couponId}/preview': preview,
  }),
}
