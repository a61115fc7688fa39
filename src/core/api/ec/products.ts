/*
 * Sends the requests for products, their SKUs and the comments on them. `ecProductApi` works
 * mainly under `/ec/product` and `ecProductAdminApi` under `/ec/admin/product`, with different
 * record types, so a record read through one does not fit the typed calls of the other. Changes of
 * status look alike in both but are sent in different ways.
 */
import { apiPath, ecHttp } from '@/core/http'
import type { PageReply } from '@/core/lib/paging'
import type { EcPageQuery, Id } from '@/core/records/common'
import type {
  CatalogueProduct,
  CatalogueProductWrite,
  EcCategory,
  EcProduct,
  EcSku,
  ProductSection,
  SectionProduct,
  SkuWrite,
} from '@/core/records/ec/products'
import type { Review, ReviewCount } from '@/core/records/ec/reviews'

export const ecProductApi = {
  categories: () => ecHttp.list<EcCategory>('/api/v1/ec/product/category/list'),
  onSale: ecHttp.pageOf<EcProduct, { categoryCode?: string }>('/api/v1/ec/product/list'),
  detail: (productId: Id) => ecHttp.get<EcProduct>(apiPath`/api/v1/ec/product/${productId}`),
  // A search is a POST, so its filters go in the body. They are typed as `object` and the reply as
  // `unknown`, so the compiler checks neither.
  search: (body: object) => ecHttp.post<unknown>('/api/v1/ec/product/search', body),
  managePage: ecHttp.pageOf<CatalogueProduct, { keyword?: string; status?: number; categoryCode?: string }>(
    '/api/v1/ec/product/manage/page',
  ),
  create: (body: CatalogueProductWrite) => ecHttp.post<unknown>('/api/v1/ec/product', body),
  update: (productId: Id, body: CatalogueProductWrite) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/product/${productId}`, body),
  // The status goes into `params` with an `undefined` body. `changeStatus` in `ecProductAdminApi`
  // sends id and status as a body instead, so the two forms must not be mixed.
  updateStatus: (productId: Id, status: number) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/product/${productId}/status`, undefined, { params: { status } }),
  batchStatus: (body: object) => ecHttp.put<unknown>('/api/v1/ec/product/batch-status', body),
  remove: (productId: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/product/${productId}`),
  skus: (productId: Id) => ecHttp.get<EcSku[]>(apiPath`/api/v1/ec/product/${productId}/sku`),
  // A new SKU is created below its product and needs `productId`. Afterwards `updateSku` and
  // `removeSku` address it by its own id under `/ec/sku`.
  createSku: (productId: Id, body: SkuWrite) =>
    ecHttp.post<unknown>(apiPath`/api/v1/ec/product/${productId}/sku`, body),
  /** `warn` is a message for the user, for example about a stock of 0. The change is saved all the same. */
  updateSku: (skuId: Id, body: SkuWrite) =>
    ecHttp.put<{ warn?: string } | null>(apiPath`/api/v1/ec/sku/${skuId}`, body),
  removeSku: (skuId: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/sku/${skuId}`),
  ticketScenics: () => ecHttp.get<unknown>('/api/v1/ec/ticket/scenic-list'),
  // Needs the id of a scenic area, and the reply has to be narrowed. `spots` in `ecTicketApi` is a
  // typed call to a different path.
  ticketSpots: (scenicId: Id) => ecHttp.get<unknown>('/api/v1/ec/ticket/spot-list', { scenicId }),
  withMerchant: ecHttp.listOf<EcProduct, Partial<EcPageQuery> & { categoryCode: string }>(
    '/api/v1/ec/product/with-merchant',
  ),
}

export const ecProductAdminApi = {
  sections: () => ecHttp.list<ProductSection>('/api/v1/ec/admin/product/sections'),
  list: ecHttp.pageOf<SectionProduct, { categoryCode?: string; keyword?: string; status?: number }>(
    '/api/v1/ec/admin/product/list',
  ),
  detail: (id: Id) => ecHttp.get<SectionProduct>(apiPath`/api/v1/ec/admin/product/${id}`),
  /** Replaces the whole record. */
  save: (body: object) => ecHttp.post<unknown>('/api/v1/ec/admin/product/save', body),
  changeStatus: (id: Id, status: number) =>
    ecHttp.put<unknown>('/api/v1/ec/admin/product/status', { id, status }),
  // `onlyPending` and `size` must be given, but `page` may be left out; the choice of page is then
  // up to the server.
  comments: (query: { onlyPending: boolean; page?: number; size: number }) =>
    ecHttp.get<PageReply<Review>>('/api/v1/ec/admin/product/comments', query),
  // The id goes into the body beside the text, not into the path. `replyName` is optional and is
  // `undefined` when left out.
  reply: (id: Id, content: string, replyName?: string) =>
    ecHttp.post<unknown>('/api/v1/ec/admin/product/comments/reply', { id, content, replyName }),
  commentStatus: (id: Id, status: number) =>
    ecHttp.put<unknown>('/api/v1/ec/admin/product/comments/status', { id, status }),
  replyOverview: () => ecHttp.list<ReviewCount>('/api/v1/ec/admin/product/comments/overview'),
}
