import { http } from '@/core/http'
import type { Id } from '@/core/records/common'

export const annualPassApi = {
  product: (query?: object) => http.get<unknown>('/api/v1/annual/pass/product', query),
  saveProduct: (body: object) => http.post<unknown>('/api/v1/annual/pass/product/save', body),
  create: (body: object) => http.post<unknown>('/api/v1/annual/pass/create', body),
  paid: (body: object) => http.post<unknown>('/api/v1/annual/pass/paid', body),
  poll: (body: object) => http.post<unknown>('/api/v1/annual/pass/poll', body),
  manual: (body: object) => http.post<unknown>('/api/v1/annual/pass/manual', body),
  freeze: (body: object) => http.post<unknown>('/api/v1/annual/pass/freeze', body),
  refund: (body: object) => http.post<unknown>('/api/v1/annual/pass/refund', body),
  consume: (body: object) => http.post<unknown>('/api/v1/annual/pass/consume', body),
  expire: () => http.post<unknown>('/api/v1/annual/pass/expire'),
  sync: (body: object) => http.post<unknown>('/api/v1/annual/pass/sync', body),
  addFamily: (body: object) => http.post<unknown>('/api/v1/annual/pass/family/add', body),
  removeFamily: (body: object) => http.post<unknown>('/api/v1/annual/pass/family/remove', body),
  family: (passNo: string) => http.get<unknown>('/api/v1/annual/pass/family', { passNo }),
  page: (query?: object) => http.get<unknown>('/api/v1/annual/pass/page', query),
  detail: (passNo: string) => http.get<unknown>('/api/v1/annual/pass/detail', { passNo }),
  my: (userId: Id) => http.get<unknown>('/api/v1/annual/pass/my', { userId }),
  summary: () => http.get<unknown>('/api/v1/annual/pass/summary'),
}
