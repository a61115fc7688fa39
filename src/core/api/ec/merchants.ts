/*
 * Sends the requests around merchants, in two objects. `ecMerchantApi` covers the application, the
 * audit, the settings and the settlements, while `ecMerchantOpsApi` works under `/merchant/ops` on
 * products, prices, comments and grants. An application starts with `apply`, which answers with an
 * `applyNo`; `applicationByNo` looks it up by that number, but `audit` needs a `merchantId`.
 * Replies typed with null must be checked before a field is read.
 */
import { apiPath, ecHttp } from '@/core/http'
import { formOf } from '@/core/http/form'
import type { EcPage, EcPageQuery, Id } from '@/core/records/common'
import type {
  Merchant,
  MerchantListedProduct,
  MerchantOpsOverview,
  MerchantProductContent,
  MerchantProductGroups,
  MerchantShopWrite,
  MerchantAccountIssue,
  MerchantAdminOverview,
  MerchantApplication,
  MerchantApplicationWrite,
  MerchantAssessment,
  MerchantAudit,
  MerchantCategory,
  MerchantGrantWrite,
  MerchantOpsGrant,
  MerchantPanelOffer,
  MerchantProfile,
  MerchantSettleConfig,
} from '@/core/records/ec/merchants'
import type { ImageUploadResult } from '@/core/records/ec/pictures'
import type { Review } from '@/core/records/ec/reviews'
import type {
  MerchantShopStat,
  SettlementSheet,
  SettlementSummary,
  WithdrawRecord,
  WithdrawRequest,
} from '@/core/records/ec/settlements'

export const ecMerchantApi = {
  detail: (merchantId: Id) => ecHttp.get<unknown>(apiPath`/api/v1/ec/merchant/${merchantId}`),
  products: (merchantId: Id, query?: object) =>
    ecHttp.get<unknown>(apiPath`/api/v1/ec/merchant/${merchantId}/products`, query),
  // This is the only call in the two objects that sets `forGuests`. The caller has to keep the
  // `applyNo` from the reply, because `applicationByNo` asks for it later; `tip` may be missing.
  apply: (body: MerchantApplicationWrite) =>
    ecHttp.post<{ applyNo: string; tip?: string }>('/api/v1/ec/merchant/apply', body, { forGuests: true }),
  managePage: ecHttp.pageOf<Merchant, { merchantName?: string; status?: number; categoryCode?: string }>(
    '/api/v1/ec/merchant/page',
  ),
  // The reply has the same type as that of `issueAccount`, but it may be null here, so a finished
  // audit does not promise account data.
  audit: (merchantId: Id, body: MerchantAudit) =>
    ecHttp.put<MerchantAccountIssue | null>(apiPath`/api/v1/ec/merchant/${merchantId}/audit`, body),
  settleConfig: (merchantId: Id, body: MerchantSettleConfig) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/merchant/${merchantId}/settle-config`, body),
  assessment: (merchantId: Id) =>
    ecHttp.get<MerchantAssessment>(apiPath`/api/v1/ec/merchant/${merchantId}/assessment`),
  me: () => ecHttp.get<{ merchantName?: string } | null>('/api/v1/ec/merchant/me'),
  updateMe: (body: object) => ecHttp.put<unknown>('/api/v1/ec/merchant/me', body),
  meStat: () => ecHttp.get<MerchantShopStat | null>('/api/v1/ec/merchant/me/stat'),
  settlements: ecHttp.pageOf<SettlementSheet, { settlePeriod?: string }>(
    '/api/v1/ec/merchant/settlement/list',
  ),
  settlementSummary: () => ecHttp.get<SettlementSummary | null>('/api/v1/ec/merchant/settlement/summary'),
  withdraw: (body: WithdrawRequest) => ecHttp.post<unknown>('/api/v1/ec/merchant/withdraw', body),
  withdraws: ecHttp.pageOf<WithdrawRecord, { status?: number }>('/api/v1/ec/merchant/withdraw/list'),
  // The default is true here and false in `adminCategories`, which uses another path. A default
  // replaces only `undefined`: `categories()` sends true, `categories(false)` sends false.
  categories: (onlyOnSale = true) =>
    ecHttp.list<MerchantCategory>('/api/v1/ec/merchant/categories', { onlyOnSale }),
  adminCategories: (onlyOnSale = false) =>
    ecHttp.list<MerchantCategory>('/api/v1/ec/merchant/category/list', { onlyOnSale }),
  myApplication: () => ecHttp.get<MerchantApplication | null>('/api/v1/ec/merchant/my-application'),
  // The file goes through `formOf`, because a `File` placed in a JSON body would lose its content.
  uploadApplyMaterial: (file: File) =>
    ecHttp.post<ImageUploadResult>('/api/v1/ec/merchant/apply/upload', formOf({ file })),
  // Needs the number from `apply`. `myApplication` sends no key at all and leaves it to the server
  // to tell whose application is meant.
  applicationByNo: (applyNo: string) =>
    ecHttp.get<MerchantApplication | null>('/api/v1/ec/merchant/application', { applyNo }),
  adminOverview: () => ecHttp.get<MerchantAdminOverview>('/api/v1/ec/merchant/admin/overview'),
  comments: (merchantId: Id, query: EcPageQuery & { bizType: string }) =>
    ecHttp.get<EcPage<Review>>(apiPath`/api/v1/ec/merchant/${merchantId}/comments`, query),
  saveProfile: (merchantId: Id, body: MerchantProfile) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/merchant/${merchantId}/profile`, body),
  // Both values share one body, so a change of the weight alone still has to send the current
  // `hotRecommend`.
  setHot: (merchantId: Id, hotRecommend: number, recommendWeight: number) =>
    ecHttp.post<unknown>(apiPath`/api/v1/ec/merchant/${merchantId}/hot`, { hotRecommend, recommendWeight }),
  issueAccount: (merchantId: Id) =>
    ecHttp.post<MerchantAccountIssue>(apiPath`/api/v1/ec/merchant/${merchantId}/issue-account`),
}

export const ecMerchantOpsApi = {
  overview: () => ecHttp.get<MerchantOpsOverview | null>('/api/v1/ec/merchant/ops/overview'),
  products: ecHttp.pageOf<MerchantListedProduct, { keyword?: string; status?: number }>(
    '/api/v1/ec/merchant/ops/product/list',
  ),
  // Sends the wanted status and does not flip the present one, so the caller works out the new
  // value first.
  toggleOnline: (productId: Id, status: number) =>
    ecHttp.post<unknown>('/api/v1/ec/merchant/ops/product/online', { productId, status }),
  // `skuId` must be passed even when there is none: `updatePrice(id, null, 50)` sends `{
  // productId: id, skuId: null, price: 50 }`.
  updatePrice: (productId: Id, skuId: Id | null, price: number) =>
    ecHttp.post<unknown>('/api/v1/ec/merchant/ops/product/price', { productId, skuId, price }),
  comments: ecHttp.pageOf<Review>('/api/v1/ec/merchant/ops/comment/list'),
  shop: () => ecHttp.get<Partial<Merchant> | null>('/api/v1/ec/merchant/ops/shop'),
  // The reply has the same type as that of `shop`, so one piece of code can read both, with the
  // same check for null.
  updateShop: (body: MerchantShopWrite) =>
    ecHttp.put<Partial<Merchant> | null>('/api/v1/ec/merchant/ops/shop', body),
  applyHot: () => ecHttp.post<{ tip?: string } | null>('/api/v1/ec/merchant/ops/hot-apply'),
  adminList: ecHttp.pageOf<MerchantOpsGrant, { keyword?: string; opsEnabled?: number }>(
    '/api/v1/ec/merchant/ops/admin/list',
  ),
  grant: (body: MerchantGrantWrite) =>
    ecHttp.post<{ tip?: string } | null>('/api/v1/ec/merchant/ops/admin/grant', body),
  panels: () => ecHttp.list<MerchantPanelOffer>('/api/v1/ec/merchant/ops/admin/panels'),
  replyComment: (commentId: Id, content: string) =>
    ecHttp.post<unknown>('/api/v1/ec/merchant/ops/comment/reply', { commentId, content }),
  productsGrouped: (keyword?: string) =>
    ecHttp.get<MerchantProductGroups | null>('/api/v1/ec/merchant/ops/product/grouped', { keyword }),
  // The product is named in the path here, whereas `toggleOnline` and `updatePrice` put
  // `productId` into the body.
  updateProductContent: (productId: Id, body: MerchantProductContent) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/merchant/ops/product/${productId}/content`, body),
  // `bizType` travels as a form field beside the file. `uploadApplyMaterial` sends the file alone,
  // to another path.
  uploadImage: (file: File, bizType = 'ec-merchant') =>
    ecHttp.post<ImageUploadResult>('/api/v1/ec/merchant/ops/upload', formOf({ file, bizType })),
}
