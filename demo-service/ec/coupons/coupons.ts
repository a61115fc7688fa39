import { formatDateTime } from '../../../src/core/lib/dates'
import { fromTable } from '../../../src/core/records/common'
import {
  COUPON_STATUS,
  type Coupon,
  type CouponItemLine,
  type CouponPopupReply,
  type UserCoupon,
} from '../../../src/core/records/ec/coupons'
import type { Area, Call } from '../../core/call'
import { refuse } from '../../core/refusal'
import { records, type Scope } from '../../core/world'
import { categories } from '../products/products'
import { merchants } from '../merchants/merchants'

const UNUSED = 0
const USED = 1
const EXPIRED = 2
const DAY_MS = 24 * 3600_000

interface CouponTemplate {
  id: number
  templateName: string
  /** "DISCOUNT" takes a share, "CASH" an amount. */
  couponType: string
  discountRate?: number
  faceCent?: number
  thresholdCent: number
  categoryCode?: string
  merchantId?: number
  totalQty: number
  receivedQty: number
  limitPerUser: number
  /** A held coupon ends this many days after it was received. */
  validDays: number
  popup: boolean
  status: number
}

export interface HeldCoupon {
  id: number
  templateId: number
  userId: number
  code: string
  until: number
  orderNo?: string
  deductCent?: number
}

const usual = {
  thresholdCent: 0,
  totalQty: 500,
  receivedQty: 40,
  limitPerUser: 1,
  validDays: 30,
  popup: true,
  status: 1,
}

const couponTemplates = records<CouponTemplate>(
  'id',
  () => [
    { ...usual, id: 1, templateName: '新客立减', couponType: 'CASH', faceCent: 1000, thresholdCent: 5000 },
    {
      ...usual,
      id: 2,
      templateName: '门票九折',
      couponType: 'DISCOUNT',
      discountRate: 9,
      categoryCode: 'TICKET',
    },
    {
      ...usual,
      id: 3,
      templateName: '海味满减',
      couponType: 'CASH',
      faceCent: 2000,
      thresholdCent: 10_000,
      merchantId: 1,
      limitPerUser: 2,
    },
    {
      ...usual,
      id: 4,
      templateName: '文创小礼',
      couponType: 'CASH',
      faceCent: 500,
      categoryCode: 'SOUVENIR',
      popup: false,
    },
  ],
  '优惠券不存在',
)

export const heldCoupons = records<HeldCoupon>(
  'id',
  (scope) => [
    { templateId: 1, userId: 9, code: 'QK8823410', until: scope.now() + 12 * DAY_MS },
    { templateId: 3, userId: 9, code: 'QK8823977', until: scope.now() - 3 * DAY_MS },
  ],
  '优惠券不存在',
)

const yuan = (cents: number | undefined) => (cents === undefined ? undefined : cents / 100)

const faceOf = (scope: Scope, template: CouponTemplate) => ({
  templateName: template.templateName,
  couponType: template.couponType,
  couponTypeText: template.couponType === 'DISCOUNT' ? '折扣券' : '满减券',
  discountRate: template.discountRate,
  faceValueYuan: yuan(template.faceCent),
  thresholdCent: template.thresholdCent,
  categoryName: categories(scope).find(template.categoryCode)?.categoryName,
  merchantName: merchants(scope).find(template.merchantId)?.merchantName,
})

const statusOf = (scope: Scope, held: HeldCoupon) =>
  held.orderNo ? USED : held.until < scope.now() ? EXPIRED : UNUSED

function heldView(scope: Scope, held: HeldCoupon): UserCoupon {
  const status = statusOf(scope, held)
  return {
    ...faceOf(scope, couponTemplates(scope).get(held.templateId)),
    id: held.id,
    status,
    statusText: fromTable(COUPON_STATUS, status),
    couponCode: held.code,
    expireTime: formatDateTime(held.until),
    orderNo: held.orderNo,
    deductYuan: yuan(held.deductCent),
  }
}

function offerView({ scope, caller }: Call, template: CouponTemplate): Coupon {
  const received = heldCoupons(scope).where(
    (held) => held.templateId === template.id && held.userId === caller?.userId,
  ).length
  const remainQty = template.totalQty - template.receivedQty
  return {
    ...faceOf(scope, template),
    id: template.id,
    validityText: `领取后 ${template.validDays} 天内有效`,
    canReceive: remainQty > 0 && received < template.limitPerUser,
    receivedByMe: received,
    limitPerUser: template.limitPerUser,
    remainQty,
  }
}

/** What a coupon takes off these lines, or why it doesn't apply. */
export function judge(
  scope: Scope,
  held: HeldCoupon,
  items: CouponItemLine[],
): { deductCent: number; reason?: string } {
  const template = couponTemplates(scope).get(held.templateId)
  const no = (reason: string) => ({ deductCent: 0, reason })
  const status = statusOf(scope, held)
  if (status === USED) return no('该券已使用')
  if (status === EXPIRED) return no('该券已过期')
  const fitting = items.filter(
    (item) =>
      (!template.categoryCode || item.categoryCode === template.categoryCode) &&
      (!template.merchantId || Number(item.merchantId) === template.merchantId),
  )
  const amount = fitting.reduce((sum, item) => sum + item.amountCent, 0)
  if (!fitting.length) return no('没有适用的商品')
  if (amount < template.thresholdCent) return no(`未满 ${template.thresholdCent / 100} 元`)
  const deductCent =
    template.couponType === 'DISCOUNT'
      ? Math.round(amount * (1 - (template.discountRate ?? 10) / 10))
      : Math.min(amount, template.faceCent ?? 0)
  return { deductCent }
}

/** The caller's own coupon; another visitor's counts as missing. */
export function ownCoupon({ scope, user }: Call, id: unknown): HeldCoupon {
  const held = heldCoupons(scope).get(id)
  return held.userId === user.userId ? held : refuse('优惠券不存在')
}

const mine = ({ scope, user }: Call) => heldCoupons(scope).where((held) => held.userId === user.userId)

function receive(call: Call, template: CouponTemplate): void {
  const { scope, user } = call
  if (!offerView(call, template).canReceive) refuse('该券已领完或已达到领取上限')
  template.receivedQty += 1
  const held = heldCoupons(scope).add({
    templateId: template.id,
    userId: user.userId,
    until: scope.now() + template.validDays * DAY_MS,
  })
  held.code = `QK${String(8_900_000 + held.id)}`
}

const offered = (call: Call, only: (template: CouponTemplate) => boolean = () => true) =>
  couponTemplates(call.scope)
    .where((template) => template.status === 1 && only(template))
    .map((template) => offerView(call, template))

function popupOf(call: Call): CouponPopupReply {
  const popupCoupons = offered(call, (template) => template.popup)
  const pendingCount = popupCoupons.filter((coupon) => coupon.canReceive).length
  return { pendingCount, popupVisible: pendingCount > 0, popupCoupons }
}

export const couponArea: Area = {
  'GET /api/v1/ec/coupon/receivable': (call) => offered(call),
  'GET /api/v1/ec/coupon/popup': popupOf,

  'POST /api/v1/ec/coupon/receive': (call) =>
    receive(call, couponTemplates(call.scope).get(call.body<{ templateId: number }>().templateId)),

  'POST /api/v1/ec/coupon/receive-all': (call) => {
    const open = popupOf(call).popupCoupons.filter((coupon) => coupon.canReceive)
    for (const { id } of open) receive(call, couponTemplates(call.scope).get(id))
    return { received: open.length, skipped: 0, summary: popupOf(call) }
  },

  'GET /api/v1/ec/coupon/mine': (call) =>
    mine(call)
      .map((held) => heldView(call.scope, held))
      .filter(({ status }) => !call.query.status || String(status) === call.query.status)
      .reverse(),

  'GET /api/v1/ec/coupon/mine/summary': (call) => {
    const states = mine(call).map((held) => statusOf(call.scope, held))
    const count = (status: number) => states.filter((one) => one === status).length
    return { unused: count(UNUSED), used: count(USED), expired: count(EXPIRED), total: states.length }
  },

  'POST /api/v1/ec/coupon/usable': (call) => {
    const { scope, body } = call
    const { items = [] } = body<{ items?: CouponItemLine[] }>()
    const judged = mine(call)
      .filter((held) => statusOf(scope, held) === UNUSED)
      .map((held) => {
        const { deductCent, reason } = judge(scope, held, items)
        return { ...heldView(scope, held), deductYuan: deductCent / 100, reason }
      })
    return {
      usable: judged.filter(({ reason }) => !reason).sort((a, b) => b.deductYuan - a.deductYuan),
      unusable: judged.filter(({ reason }) => reason),
      orderAmountYuan: items.reduce((sum, item) => sum + item.amountCent, 0) / 100,
    }
  },

  'POST /api/v1/ec/coupon/{couponId}/preview': (call) => {
    const { items = [] } = call.body<{ items?: CouponItemLine[] }>()
    const { deductCent, reason } = judge(call.scope, ownCoupon(call, call.params.couponId), items)
    return { usable: !reason, deductYuan: deductCent / 100, reason }
  },
}
