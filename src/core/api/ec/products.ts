import { at, ecHttp } from '@/core/http'
import type { EcPage, EcPageQuery, Id } from '@/core/records/common'
import type { EcCategory, EcProduct, EcSku } from '@/core/records/ec/products'

export const ecProductApi = {
  categories: () => ecHttp.list<EcCategory>('/api/v1/ec/product/category/list'),
  onSale: (query: Partial<EcPageQuery> & { categoryCode?: string }) =>
    ecHttp.get<EcPage<EcProduct>>('/api/v1/ec/product/list', query),
  detail: (productId: Id) => ecHttp.get<EcProduct>(at`/api/v1/ec/product/${productId}`),
  search: (body: object) => ecHttp.post<unknown>('/api/v1/ec/product/search', body),
  managePage: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/product/manage/page', query),
  create: (body: object) => ecHttp.post<unknown>('/api/v1/ec/product', body),
  update: (productId: Id, body: object) => ecHttp.put<unknown>(at`/api/v1/ec/product/${productId}`, body),
  updateStatus: (productId: Id, status: number) =>
    ecHttp.put<unknown>(at`/api/v1/ec/product/${productId}/status`, undefined, { params: { status } }),
  batchStatus: (body: object) => ecHttp.put<unknown>('/api/v1/ec/product/batch-status', body),
  remove: (productId: Id) => ecHttp.del<unknown>(at`/api/v1/ec/product/${productId}`),
  skus: (productId: Id) => ecHttp.get<EcSku[]>(at`/api/v1/ec/product/${productId}/sku`),
  createSku: (productId: Id, body: object) =>
    ecHttp.post<unknown>(at`/api/v1/ec/product/${productId}/sku`, body),
  updateSku: (skuId: Id, body: object) => ecHttp.put<unknown>(at`/api/v1/ec/sku/${skuId}`, body),
  removeSku: (skuId: Id) => ecHttp.del<unknown>(at`/api/v1/ec/sku/${skuId}`),
  ticketScenics: () => ecHttp.get<unknown>('/api/v1/ec/ticket/scenic-list'),
  ticketSpots: (scenicId: Id) => ecHttp.get<unknown>('/api/v1/ec/ticket/spot-list', { scenicId }),
  withMerchant: (query?: object) => ecHttp.list<EcProduct>('/api/v1/ec/product/with-merchant', query),
}

export const ecProductAdminApi = {
  sections: () => ecHttp.get<unknown>('/api/v1/ec/admin/product/sections'),
  list: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/admin/product/list', query),
  detail: (id: Id) => ecHttp.get<unknown>(at`/api/v1/ec/admin/product/${id}`),
  save: (body: object) => ecHttp.post<unknown>('/api/v1/ec/admin/product/save', body),
  changeStatus: (id: Id, status: number) =>
    ecHttp.put<unknown>('/api/v1/ec/admin/product/status', { id, status }),
  comments: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/admin/product/comments', query),
  reply: (id: Id, content: string, replyName?: string) =>
    ecHttp.post<unknown>('/api/v1/ec/admin/product/comments/reply', { id, content, replyName }),
  commentStatus: (id: Id, status: number) =>
    ecHttp.put<unknown>('/api/v1/ec/admin/product/comments/status', { id, status }),
  replyOverview: () => ecHttp.get<unknown>('/api/v1/ec/admin/product/comments/overview'),
}
