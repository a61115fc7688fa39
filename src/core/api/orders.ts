/*
 * Typed calls for the life of a ticket order, from creation and payment to lookups and exchange.
 * `create` and `exchange` accept a request key, `pay` does not. `page` is built once by
 * `http.pageOf` and is then called with a query like the others.
 */
import { http, withRequestKey } from '@/core/http'
import type { Page, PageQuery } from '@/core/records/common'
import type {
  IdHoldInfo,
  MyFlowQuery,
  MyFlowSummary,
  OrderPageQuery,
  OrderQuery,
  TicketOrder,
  TicketOrderCreateRequest,
  TicketOrderCreated,
  TicketOrderExchangeRequest,
  TicketOrderExchangeResult,
  TicketOrderPaid,
  TicketOrderPayRequest,
} from '@/core/records/orders'

export const orderApi = {
  // A key of `k-1` is sent as the header `Idempotency-Key: k-1`; without a key the header is
  // absent.
  create: (body: TicketOrderCreateRequest, key?: string) =>
    http.post<TicketOrderCreated>('/api/v1/order/create', body, withRequestKey(key)),
  pay: (body: TicketOrderPayRequest) => http.post<TicketOrderPaid>('/api/v1/order/pay', body),
  query: (query: OrderQuery) => http.list<TicketOrder>('/api/v1/order/query', query),
  detail: (orderNo: string) => http.get<TicketOrder>('/api/v1/order/detail', { orderNo }),
  page: http.pageOf<TicketOrder, OrderPageQuery>('/api/v1/order/page'),
  idHold: (idNo: string) => http.get<IdHoldInfo>('/api/v1/order/idHold', { idNo }),
  // Both the page fields and `summary` may be missing, so callers need a fallback for each.
  myFlow: (query: MyFlowQuery & PageQuery) =>
    http.get<Partial<Page<TicketOrder>> & { summary?: MyFlowSummary }>('/api/v1/order/my-flow', query),
  exchange: (body: TicketOrderExchangeRequest, key?: string) =>
    http.post<TicketOrderExchangeResult>('/api/v1/order/exchange', body, withRequestKey(key)),
  exchangeList: (query?: object) => http.get<unknown>('/api/v1/order/exchange/list', query),
}
