import { randomInt } from 'node:crypto'
import {
  MERCHANT_STATUS,
  type MerchantApplication,
  type MerchantApplicationWrite,
} from '../../../src/core/records/ec/merchants'
import { guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { mobile, oneOf, optional, saying, text } from '../../core/input'
import type { Scope } from '../../core/world'
import { keepPicture, pictureAddress } from '../pictures'
import { holderOf } from './merchantAccounts'
import { categoryOf, merchantCategories, merchants, NO_GRANT, type Merchant } from './merchantBook'
import { latitude, longitude } from './shopFields'

const application = {
  categoryCode: saying('请选择经营业态', oneOf(merchantCategories.map(({ code }) => code))),
  merchantName: saying('请填写商家名称', text(40)),
  contactName: saying('请填写联系人姓名', text(20)),
  contactPhone: saying('请填写正确的 11 位手机号', mobile),
  featuredProducts: saying('请填写特色产品', text(120)),
  businessScope: optional(text(80)),
  openTime: optional(text(30)),
  address: saying('请填写店铺地址', text(80)),
  navAddress: optional(text(80)),
  longitude: optional(longitude),
  latitude: optional(latitude),
  licenseUrl: optional(pictureAddress),
  coverImage: optional(pictureAddress),
  intro: optional(text(200)),
} satisfies Partial<Record<keyof MerchantApplicationWrite, unknown>>

/** "SQ2027013140718253": whoever has one can't count on to those of others. */
const newNumber = (scope: Scope): string =>
  `SQ${scope.day().replaceAll('-', '')}${String(randomInt(10 ** 8)).padStart(8, '0')}`

function apply(call: Call) {
  const { scope, caller } = call
  const given = call.read(application)
  // Sent again because no answer came: only who knows every word of it gets its number.
  const [before] = merchants(scope).where(
    (one) =>
      one.status === 0 &&
      Object.entries(given).every(([field, value]) => one[field as keyof Merchant] === value),
  )
  if (before) return { applyNo: before.applyNo }
  holderOf(scope, given.contactPhone)
  const { applyNo } = merchants(scope).add({
    ...given,
    applyNo: newNumber(scope),
    applicantId: caller?.userId,
    status: 0,
    images: [],
    hotRecommend: 0,
    recommendWeight: 0,
    hotApply: 0,
    // Until the office agrees on others.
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

function nextStepOf({ status, userId, grant }: Merchant): string | undefined {
  if (status === 1 && !userId) return '平台会尽快为你开通账号'
  if (status === 1 && !grant.opsEnabled) return '账号已开通，平台授权后即可打理店铺'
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

/** Numbers are passed on and left on shared phones: contact and account show only to who applied. */
function byNumber(call: Call): MerchantApplication {
  const wanted = call.query.applyNo?.trim()
  const [found] = merchants(call).where(({ applyNo }) => !!applyNo && applyNo === wanted)
  return found ? stateOf(found) : { applied: 0, tip: '单号不存在，请检查后重试' }
}

function mine({ scope, caller }: Call): MerchantApplication {
  const found = merchants(scope)
    .where(({ applicantId, userId }) => !!caller && [applicantId, userId].includes(caller.userId))
    .at(-1)
  if (!found) return { applied: 0, tip: '还没有查询到入驻申请' }
  const { contactName, contactPhone, merchantAccount } = found
  return { ...stateOf(found), contactName, contactPhone, merchantAccount }
}

/** Shops of the neighbourhood ask to join; most have no account yet. */
export const applicationArea: Area = guests({
  'GET /api/v1/ec/merchant/categories': () => merchantCategories,
  'POST /api/v1/ec/merchant/apply': apply,
  'POST /api/v1/ec/merchant/apply/upload': keepPicture,
  'GET /api/v1/ec/merchant/application': byNumber,
  'GET /api/v1/ec/merchant/my-application': mine,
})
