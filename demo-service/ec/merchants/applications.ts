/*
 * Takes applications from merchants and tells applicants how far theirs has got. An application is
 * itself a record in merchants, added with status WAITING and NO_GRANT, so stateOf later reads
 * approval and account from the same record. The state can be asked for by number or by the
 * signed-in account; both ways go through stateOf, and only the second adds contact and account
 * name.
 */
import { randomInt } from 'node:crypto'
import {
  MERCHANT_STATUS,
  type MerchantApplication,
  type MerchantApplicationWrite,
} from '../../../src/core/records/ec/merchants'
import { guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { mobile, oneOf, optional, withMessage, text } from '../../core/input'
import type { Scope } from '../../core/world'
import { savePicture, pictureAddress } from '../pictures'
import { accountForShop } from './merchantAccounts'
import {
  APPROVED,
  categoryOf,
  merchantCategories,
  merchants,
  NO_GRANT,
  WAITING,
  type Merchant,
} from './merchantBook'
import { latitude, longitude } from './shopFields'

const application = {
  categoryCode: withMessage('请选择经营业态', oneOf(merchantCategories.map(({ code }) => code))),
  merchantName: withMessage('请填写商家名称', text(40)),
  contactName: withMessage('请填写联系人姓名', text(20)),
  contactPhone: withMessage('请填写正确的 11 位手机号', mobile),
  featuredProducts: withMessage('请填写特色产品', text(120)),
  businessScope: optional(text(80)),
  openTime: optional(text(30)),
  address: withMessage('请填写店铺地址', text(80)),
  navAddress: optional(text(80)),
  longitude: optional(longitude),
  latitude: optional(latitude),
  licenseUrl: optional(pictureAddress),
  coverImage: optional(pictureAddress),
  intro: optional(text(200)),
} satisfies Partial<Record<keyof MerchantApplicationWrite, unknown>>

/** "SQ2027013140718253". The last digits are random, so that the numbers of others can't be guessed. */
const newNumber = (scope: Scope): string =>
  `SQ${scope.day().replaceAll('-', '')}${String(randomInt(10 ** 8)).padStart(8, '0')}`

/**
 * The search for an equal application comes first, so a repeated call ends there and adds nothing.
 * Comparison is by ===, which suits texts and numbers; a list among the fields would never count
 * as equal, and each retry would add a record. Once the status is no longer WAITING, the same
 * fields don't match any more.
 */
function apply(call: Call) {
  const { scope, caller } = call
  const fields = call.read(application)
  // The client may send an application again after a timeout. It gets the first number if all fields are the same.
  const [existing] = merchants(scope).where(
    (one) =>
      one.status === WAITING &&
      Object.entries(fields).every(([field, value]) => one[field as keyof Merchant] === value),
  )
  if (existing) return { applyNo: existing.applyNo }
  accountForShop(scope, fields.contactPhone) // Refuses the phone number of staff or of another merchant.
  const { applyNo } = merchants(scope).add({
    ...fields,
    applyNo: newNumber(scope),
    applicantId: caller?.userId,
    status: WAITING,
    images: [],
    hotRecommend: 0,
    recommendWeight: 0,
    hotApply: 0,
    // Until the office agrees on other terms.
    settleType: 'T1',
    settleRate: 5,
    grant: NO_GRANT,
  })
  return { applyNo }
}

const NEXT_STEPS: Record<number, string> = {
  0: '平台会在 1 个工作日内完成审核，请留意这里的进度',
  1: '用商家管理账号登录商家工作台，就可以打理店铺了',
  2: '请按平台意见修改材料，再重新提交',
  3: '请按平台意见补充材料，再重新提交',
  4: '店铺已停用，请联系景区工作人员',
}

/**
 * The two special cases come before the table because status alone doesn't tell them apart: an
 * approved merchant first needs an account, then the platform's permission, and only with both
 * gets the text for its status. A status that isn't in the table gives undefined.
 */
function nextStepOf({ status, userId, grant }: Merchant): string | undefined {
  if (status === APPROVED && !userId) return '平台会尽快为你开通账号'
  if (status === APPROVED && !grant.opsEnabled) return '账号已开通，平台授权后即可打理店铺'
  return NEXT_STEPS[status]
}

const stateOf = (merchant: Merchant): MerchantApplication => ({
  applied: 1,
  applyNo: merchant.applyNo,
  merchantName: merchant.merchantName,
  status: merchant.status,
  statusDesc: MERCHANT_STATUS[merchant.status as keyof typeof MERCHANT_STATUS],
  nextStep: nextStepOf(merchant),
  auditRemark: merchant.auditRemark,
  categoryCode: merchant.categoryCode,
  categoryDesc: categoryOf(merchant)?.name,
  featuredProducts: merchant.featuredProducts,
  address: merchant.address,
  accountIssued: merchant.userId ? 1 : 0,
})

/** Leaves out contact and account: application numbers are passed on, and stay on shared phones. */
function byNumber(call: Call): MerchantApplication {
  const requestedNo = call.query.applyNo?.trim()
  // The test for an empty applyNo matters: without it, a call that sends no number would match a
  // merchant that has none, since undefined equals undefined.
  const [merchant] = merchants(call).where(({ applyNo }) => !!applyNo && applyNo === requestedNo)
  return merchant ? stateOf(merchant) : { applied: 0, tip: '单号不存在，请检查后重试' }
}

function mine({ scope, caller }: Call): MerchantApplication {
  // Matches the one who applied as well as the holder of the issued account. With several matches
  // the last one counts; without a caller nothing matches.
  const merchant = merchants(scope)
    .where(({ applicantId, userId }) => !!caller && [applicantId, userId].includes(caller.userId))
    .at(-1)
  if (!merchant) return { applied: 0, tip: '还没有查询到入驻申请' }
  const { contactName, contactPhone, merchantAccount } = merchant
  return { ...stateOf(merchant), contactName, contactPhone, merchantAccount }
}

/** Open to guests, because most applicants have no account yet. */
export const applicationArea: Area = guests({
  'GET /api/v1/ec/merchant/categories': () => merchantCategories,
  'POST /api/v1/ec/merchant/apply': apply,
  'POST /api/v1/ec/merchant/apply/upload': savePicture,
  'GET /api/v1/ec/merchant/application': byNumber,
  'GET /api/v1/ec/merchant/my-application': mine,
})
