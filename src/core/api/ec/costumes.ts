import { apiPath, ecHttp } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  HanfuCategoryCount,
  HanfuOrder,
  HanfuOrderReply,
  HanfuOrderWrite,
  HanfuStyle,
  HanfuStyleWrite,
} from '@/core/records/ec/costumes'

export const ecHanfuApi = {
  list: (category?: string) => ecHttp.list<HanfuStyle>('/api/v1/ec/hanfu/list', { category }),
  categories: () => ecHttp.list<HanfuCategoryCount>('/api/v1/ec/hanfu/categories'),
  detail: (id: Id) => ecHttp.get<unknown>(apiPath`/api/v1/ec/hanfu/${id}`),
  createOrder: (body: HanfuOrderWrite) => ecHttp.post<HanfuOrderReply>('/api/v1/ec/hanfu/order/create', body),
  myOrders: () => ecHttp.list<HanfuOrder>('/api/v1/ec/hanfu/order/my'),
  managePage: ecHttp.pageOf<HanfuStyle, { keyword?: string; category?: string; status?: number }>(
    '/api/v1/ec/hanfu/manage/page',
  ),
  create: (body: HanfuStyleWrite) => ecHttp.post<unknown>('/api/v1/ec/hanfu', body),
  update: (id: Id, body: HanfuStyleWrite) => ecHttp.put<unknown>(apiPath`/api/v1/ec/hanfu/${id}`, body),
  remove: (id: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/hanfu/${id}`),
}
