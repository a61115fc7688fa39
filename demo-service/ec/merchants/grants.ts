/*
 * Lets the platform open or close a merchant's back office and choose its panels and its rights
 * over prices and shelf status. The decision is stored as the grant object on the merchant's
 * record, where canShip and the access check in merchantBook read it. The list offers approved
 * merchants only, and grant refuses others as well.
 */
import {
  MERCHANT_OPS_PANELS,
  type MerchantGrant,
  type MerchantOpsGrant,
  type MerchantPanel,
  type MerchantPanelOffer,
} from '../../../src/core/records/ec/merchants'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { flag, idIn, arrayOf, oneOf, optional, text } from '../../core/input'
import { asAdded, pageOf } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { products } from '../products/productBook'
import { APPROVED, merchants, type Merchant } from './merchantBook'

const DESCRIPTIONS: Record<MerchantPanel, string> = {
  product: '维护本店商品的图文；改价与上下架另行授权',
  order: '查看本店订单，发货与跟踪物流',
  comment: '查看并回复游客对本店的评价',
  settle: '查看结算单，申请提现',
  setting: '维护店铺资料，申请热度推荐',
}

/**
 * Object.entries types its keys as plain strings, hence the cast below.
 */
const panels = Object.entries(MERCHANT_OPS_PANELS).map(([code, name]): MerchantPanelOffer => ({
  code,
  name,
  desc: DESCRIPTIONS[code as MerchantPanel],
}))

const RIGHTS = ['PLATFORM', 'MERCHANT'] as const

const rights = {
  panels: arrayOf(oneOf(MERCHANT_OPS_PANELS)),
  priceControl: oneOf(RIGHTS),
  onlineControl: oneOf(RIGHTS),
  opsRemark: optional(text(120)),
}

function view({ merchantId, merchantName, contactName, contactPhone, grant }: Merchant, { scope }: Call) {
  const productCount = products(scope).where((product) => product.merchantId === merchantId).length
  const row: MerchantOpsGrant = { id: merchantId, merchantName, contactName, contactPhone, productCount }
  return { ...row, ...grant }
}

function grant(call: Call) {
  const { merchantId, opsEnabled } = call.read({ merchantId: idIn(merchants), opsEnabled: flag })
  const merchant = merchants(call).get(merchantId)
  // The panels key decides for the whole group: with it, both control rights are read as well, and
  // without it, rights that were sent are ignored.
  if (merchant.status !== APPROVED) refuse('商家尚未通过入驻审核')
  // Opening or closing the back office without other fields leaves the rest unchanged.
  const changes: Partial<MerchantGrant> = 'panels' in call.input ? call.read(rights) : {}
  // Must be worked out before the grant is replaced, as it compares with the old state. Reopening
  // a closed back office sets a new opening time; sending 1 again while it is open keeps the old
  // one.
  const isNew = opsEnabled === 1 && !merchant.grant.opsEnabled
  merchant.grant = {
    ...merchant.grant,
    ...changes,
    opsEnabled,
    ...(isNew && { opsOpenTime: call.scope.time() }),
  }
  return { tip: opsEnabled ? undefined : '已关闭该商家的运营后台，面板与权限保留' }
}

/** Which pages and rights merchants have in their back office. */
export const grantArea: Area = allow('ec:merchant:grant', {
  'GET /api/v1/ec/merchant/ops/admin/list': pageOf(merchants, {
    search: ['merchantName'],
    // Query values are strings, so the flag is compared as one: '0' is a non-empty string and
    // finds the closed back offices, while a request without the filter lists both kinds.
    only: ({ status, grant: { opsEnabled } }, { query }) =>
      status === APPROVED && (!query.opsEnabled || String(opsEnabled) === query.opsEnabled),
    order: asAdded,
    view,
  }),
  'GET /api/v1/ec/merchant/ops/admin/panels': () => panels,
  'POST /api/v1/ec/merchant/ops/admin/grant': grant,
})
