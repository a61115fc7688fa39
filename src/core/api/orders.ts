import { http } from '@/core/http'
import type { Page, PageQuery } from '@/core/records/common'
import type {
  IdHoldInfo,
  MyFlowQuery,
  MyFlowSummary,
  OrderPageQuery,
  OrderQuery,
  RefundApplyRequest,
  RefundPreview,
  RefundQuery,
  RefundRecord,
  TicketOrder,
  TicketOrderCreated,
  TicketOrderCreateRequest,
  TicketOrderExchangeRequest,
  TicketOrderExchangeResult,
  TicketOrderPaid,
  TicketOrderPayRequest,
  VerifyRequest,
  VerifyResult,
} from '@/core/records/orders'

export const orderApi = {
  create: (body: TicketOrderCreateRequest, idempotencyKey?: string) =>
    http.post<TicketOrderCreated>('/api/v1/order/create', body, {
      headers: idempotencyKey ? { 'Idempotency-Key': idempotencyKey } : {},
    }),
  pay: (body: TicketOrderPayRequest) => http.post<TicketOrderPaid>('/api/v1/order/pay', body),
  query: (query: OrderQuery) => http.get<TicketOrder[] | null>('/api/v1/order/query', query),
  detail: (orderNo: string) => http.get<TicketOrder>('/api/v1/order/detail', { orderNo }),
  page: (query: OrderPageQuery) => http.get<Page<TicketOrder>>('/api/v1/order/page', query),
  idHold: (idNo: string) => http.get<IdHoldInfo>('/api/v1/order/idHold', { idNo }),
  myFlow: (query: MyFlowQuery & PageQuery) =>
    http.get<Partial<Page<TicketOrder>> & { summary?: MyFlowSummary }>('/api/v1/order/my-flow', query),
  exchange: (body: TicketOrderExchangeRequest) =>
    http.post<TicketOrderExchangeResult>('/api/v1/order/exchange', body),
  exchangeList: (query?: object) => http.get<unknown>('/api/v1/order/exchange/list', query),
}

export const refundApi = {
  apply: (body: RefundApplyRequest) => http.post<{ voiceText?: string } | null>('/api/v1/refund/apply', body),
  preview: (orderNo: string) => http.get<RefundPreview>('/api/v1/refund/preview', { orderNo }),
  list: (query: RefundQuery) => http.get<Page<RefundRecord>>('/api/v1/refund/list', query),
}

export const checkApi = {
  verify: (body: VerifyRequest) => http.post<VerifyResult>('/api/v1/check/verify', body),
  records: (query?: object) => http.get<unknown>('/api/v1/check/records', query),
  report: (body: object) => http.post<unknown>('/api/v1/check/report', body),
  qrcodeBlob: (content: string, size = 320) =>
    http.get<Blob>('/api/v1/check/qrcode', { content, size }, { responseType: 'blob' }),
}

export const deviceOfflineApi = {
  ticketSync: (query?: object) => http.get<unknown>('/api/v1/device/offline/ticket-sync', query),
  quota: (query?: object) => http.get<unknown>('/api/v1/device/offline/quota', query),
  upload: (body: object) => http.post<unknown>('/api/v1/device/offline/upload', body),
  assignQuota: (body: object) => http.post<unknown>('/api/v1/device/offline/quota/assign', body),
  pending: (query?: object) => http.get<unknown>('/api/v1/device/offline/pending', query),
  resolve: (body: object) => http.post<unknown>('/api/v1/device/offline/resolve', body),
}
