import {
  MERCHANT_AUDIT_RESULTS,
  MERCHANT_SETTLE_TYPES,
  type Merchant as MerchantView,
  type MerchantAccountIssue,
  type MerchantAuditResult,
} from '../../../src/core/records/ec/merchants'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { flag, matching, oneOf, optional, saying, text, whole, type Reader } from '../../core/input'
import { changeIn, countsOf, filtered, named, paged, pageOf } from '../../core/kept'
import { refuse } from '../../core/refusal'
import { answerable } from '../reviewBook'
import { assess } from './assessment'
import { issueAccount } from './merchantAccounts'
import { categoryOf, merchantCategories, merchants, type Merchant } from './merchantBook'
import { reviewsOf, scoreOf } from './merchantReviews'
import { sheetsOf } from './settlementBook'
import { latitude, longitude, shopFields } from './shopFields'

function view(merchant: Merchant, { scope }: Call): MerchantView {
  const { userId, applicantId: _applicant, grant: _grant, ...shown } = merchant
  const category = categoryOf(merchant)
  return {
    ...shown,
    categoryDesc: category?.name,
    categoryColor: category?.color,
    goodsScore: scoreOf(scope, merchant.merchantId),
    commentCount: reviewsOf(scope, merchant.merchantId).length,
    accountIssued: userId ? 1 : 0,
  }
}

const STATUS_AFTER: Record<MerchantAuditResult, number> = { PASS: 1, REJECT: 2, SUPPLEMENT: 3 }

function audit(call: Call): MerchantAccountIssue | undefined {
  const { result } = call.read({ result: oneOf(MERCHANT_AUDIT_RESULTS) })
  const merchant = named(merchants, call)
  if (merchant.status !== 0) refuse('该申请已经审核过，请刷新列表')
  const passes = result === 'PASS'
  const remark = passes ? undefined : call.read({ remark: saying('请填写审核意见', text(300)) }).remark
  // Refused when the phone can't have an account; then nothing is decided either.
  const issued = passes ? issueAccount(call.scope, merchant) : undefined
  Object.assign(merchant, { status: STATUS_AFTER[result], auditRemark: remark })
  return issued
}

function issue(call: Call): MerchantAccountIssue {
  const merchant = named(merchants, call)
  if (merchant.status !== 1) refuse('商家尚未通过入驻审核')
  return issueAccount(call.scope, merchant)
}

function comments(call: Call) {
  const ofMerchant = reviewsOf(call.scope, named(merchants, call).merchantId)
  return paged(filtered(ofMerchant, call, { same: ['bizType'] }), call, (one) => answerable(call.scope, one))
}

/** With the decision a waiting application is dealt with, whichever way. */
const setHot = (call: Call) =>
  void Object.assign(named(merchants, call), {
    ...call.read({ hotRecommend: flag, recommendWeight: whole(0, 999) }),
    hotApply: 0,
  })

const percent: Reader<number> = (value) =>
  typeof value === 'number' && value >= 0 && value <= 100 && Number(value.toFixed(2)) === value
    ? value
    : refuse('抽佣比例须为 0 到 100，最多两位小数')

const terms = {
  settleType: oneOf(Object.keys(MERCHANT_SETTLE_TYPES) as Array<keyof typeof MERCHANT_SETTLE_TYPES>),
  settleRate: percent,
  bankName: saying('请输入开户行', text(60)),
  bankAccount: saying('银行账号长度不小于 8 位', matching(/^.{8,40}$/)),
  accountHolder: saying('请输入开户人', text(40)),
}

/** What was sent before the change is settled under the old terms. */
function setTerms(call: Call): void {
  const merchant = named(merchants, call)
  sheetsOf(call.scope, merchant)
  Object.assign(merchant, call.read(terms))
}

const isApproved = ({ status }: Merchant) => status === 1

export const merchantAdminArea: Area = allow('ec:merchant:manage', {
  'GET /api/v1/ec/merchant/page': pageOf(merchants, {
    same: ['status', 'categoryCode'],
    only: ({ merchantName }, { query }) => merchantName.includes(query.merchantName ?? ''),
    view,
  }),
  'GET /api/v1/ec/merchant/admin/overview': countsOf(merchants, {
    total: () => true,
    pending: ({ status }) => status === 0,
    approved: isApproved,
    noAccount: (one) => isApproved(one) && !one.userId,
    hotRecommend: (one) => !!one.hotRecommend,
    hotApplying: (one) => !!one.hotApply,
    lackCover: (one) => isApproved(one) && !one.coverImage,
    lackIntro: (one) => isApproved(one) && !one.intro,
    lackNav: (one) => isApproved(one) && typeof one.longitude !== 'number',
  }),
  'GET /api/v1/ec/merchant/category/list': () => merchantCategories,
  'PUT /api/v1/ec/merchant/{merchantId}/audit': audit,
  'POST /api/v1/ec/merchant/{merchantId}/issue-account': issue,
  'PUT /api/v1/ec/merchant/{merchantId}/profile': changeIn(merchants, {
    ...shopFields,
    categoryCode: oneOf(merchantCategories.map(({ code }) => code)),
    longitude: optional(longitude),
    latitude: optional(latitude),
  }),
  'GET /api/v1/ec/merchant/{merchantId}/comments': comments,
  'POST /api/v1/ec/merchant/{merchantId}/hot': setHot,
  'GET /api/v1/ec/merchant/{merchantId}/assessment': (call) => assess(call.scope, named(merchants, call)),
  'PUT /api/v1/ec/merchant/{merchantId}/settle-config': setTerms,
})
