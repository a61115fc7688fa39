/*
 * Gives platform staff their routes for merchants: list and figures, audit, accounts, profile,
 * recommendation, reviews and settlement terms. Handlers find the merchant with recordFrom and
 * change that record in place, so what they must refuse has to be refused before they assign. A
 * passed audit leads through issueAccount, which links the shop to an account; issue does the same
 * for approved merchants that still lack one.
 */
import {
  MERCHANT_AUDIT_RESULTS,
  MERCHANT_SETTLE_TYPES,
  type Merchant as MerchantView,
  type MerchantAccountIssue,
  type MerchantAuditResult,
} from '../../../src/core/records/ec/merchants'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { flag, matching, oneOf, optional, withMessage, text, integer, type Reader } from '../../core/input'
import { changeIn, countsOf, filtered, recordFrom, paged, pageOf } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { reviewForStaff } from '../reviewBook'
import { assess } from './assessment'
import { issueAccount } from './merchantAccounts'
import { APPROVED, categoryOf, merchantCategories, merchants, WAITING, type Merchant } from './merchantBook'
import { reviewsOf, scoreOf } from './merchantReviews'
import { sheetsOf } from './settlementBook'
import { latitude, longitude, shopFields } from './shopFields'

function view(merchant: Merchant, { scope }: Call): MerchantView {
  // Takes these three out of what the client gets; accountIssued below tells only whether there is
  // an account. A field added to Merchant is sent to staff unless it is removed here too.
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
  const merchant = recordFrom(merchants, call)
  // Any decision ends the waiting state, so status 2 or 3 can't be audited again here either.
  if (merchant.status !== WAITING) refuse('该申请已经审核过，请刷新列表')
  const passes = result === 'PASS'
  // A remark is required unless the application passes. On PASS a remark that was sent is ignored,
  // and the assignment below clears an earlier one.
  const remark = passes ? undefined : call.read({ remark: withMessage('请填写审核意见', text(300)) }).remark
  // Issued before the decision is saved: if the phone number can't have an account, the application stays undecided.
  const issued = passes ? issueAccount(call.scope, merchant) : undefined
  Object.assign(merchant, { status: STATUS_AFTER[result], auditRemark: remark })
  return issued
}

function issue(call: Call): MerchantAccountIssue {
  const merchant = recordFrom(merchants, call)
  // Meant for shops such as the second and third seed, which are approved without a userId.
  // Merchants that have an account are refused by issueAccount.
  if (merchant.status !== APPROVED) refuse('商家尚未通过入驻审核')
  return issueAccount(call.scope, merchant)
}

function comments(call: Call) {
  const ofMerchant = reviewsOf(call.scope, recordFrom(merchants, call).merchantId)
  return paged(filtered(ofMerchant, call, { filterBy: ['bizType'] }), call, (one) =>
    reviewForStaff(call.scope, one),
  )
}

/** Also closes the merchant's open application for the recommendation, whatever the decision. */
function setHot(call: Call): void {
  // The input is read while the arguments are built, before Object.assign runs, so a refused
  // weight such as 1000 leaves the application open.
  Object.assign(recordFrom(merchants, call), {
    ...call.read({ hotRecommend: flag, recommendWeight: integer(0, 999) }),
    hotApply: 0,
  })
}

/**
 * Rounding to two decimals must give the same number back: 8.25 becomes '8.25' and passes, 8.255
 * comes back changed and is refused. The string '8' is refused as well.
 */
const percent: Reader<number> = (value) =>
  typeof value === 'number' && value >= 0 && value <= 100 && Number(value.toFixed(2)) === value
    ? value
    : refuse('抽佣比例须为 0 到 100，最多两位小数')

const terms = {
  settleType: oneOf(Object.keys(MERCHANT_SETTLE_TYPES) as Array<keyof typeof MERCHANT_SETTLE_TYPES>),
  settleRate: percent,
  bankName: withMessage('请输入开户行', text(60)),
  bankAccount: withMessage('银行账号长度不小于 8 位', matching(/^.{8,40}$/)),
  accountHolder: withMessage('请输入开户人', text(40)),
}

/** Settles the due sales first, so that the old terms apply to them. */
function setTerms(call: Call): void {
  const merchant = recordFrom(merchants, call)
  // Runs before the new terms are read, so the due sales are settled even if those terms are then
  // refused.
  sheetsOf(call.scope, merchant)
  Object.assign(merchant, call.read(terms))
}

const isApproved = ({ status }: Merchant) => status === APPROVED

export const merchantAdminArea: Area = allow('ec:merchant:manage', {
  'GET /api/v1/ec/merchant/page': pageOf(merchants, {
    filterBy: ['status', 'categoryCode'],
    // Matches any part of the name: 海味 finds 阿婆海味铺.
    only: ({ merchantName }, { query }) => merchantName.includes(query.merchantName ?? ''),
    view,
  }),
  'GET /api/v1/ec/merchant/admin/overview': countsOf(merchants, {
    // The figures overlap and needn't add up, as statuses 2 and 3 have no figure of their own. The
    // four seeds give total 4, pending 1, approved 3, noAccount 2 and lackIntro 2.
    total: () => true,
    pending: ({ status }) => status === WAITING,
    approved: isApproved,
    noAccount: (one) => isApproved(one) && !one.userId,
    hotRecommend: (one) => !!one.hotRecommend,
    hotApplying: (one) => !!one.hotApply,
    lackCover: (one) => isApproved(one) && !one.coverImage,
    lackIntro: (one) => isApproved(one) && !one.intro,
    // Tests the type, not the truth of the value, so a longitude of 0 counts as a position. The
    // waiting seed has none but isn't counted, because it isn't approved.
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
  'GET /api/v1/ec/merchant/{merchantId}/assessment': (call) =>
    assess(call.scope, recordFrom(merchants, call)),
  'PUT /api/v1/ec/merchant/{merchantId}/settle-config': setTerms,
})
