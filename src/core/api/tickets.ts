import { at, http } from '@/core/http'
import type { Id, Page } from '@/core/records/common'
import type { SaleModeDay, SaleModeWrite } from '@/core/records/saleModes'
import type {
  ChannelOptions,
  TicketType,
  TicketTypeOnSale,
  TicketTypeWrite,
  StockAlert,
} from '@/core/records/tickets'

export const ticketTypeApi = {
  onSale: (query?: object) => http.get<TicketTypeOnSale[]>('/api/v1/ticket-type/list', query),
  page: (query?: object) => http.get<Page<TicketType>>('/api/v1/ticket-type/page', query),
  detail: (ticketTypeId: Id) => http.get<unknown>(at`/api/v1/ticket-type/${ticketTypeId}`),
  create: (body: TicketTypeWrite) => http.post<void>('/api/v1/ticket-type', body),
  update: (ticketTypeId: Id, body: TicketTypeWrite) =>
    http.put<void>(at`/api/v1/ticket-type/${ticketTypeId}`, body),
  toggleStatus: (ticketTypeId: Id, status: number) =>
    http.put<unknown>(at`/api/v1/ticket-type/${ticketTypeId}/status`, undefined, { params: { status } }),
  remove: (ticketTypeId: Id) => http.del<unknown>(at`/api/v1/ticket-type/${ticketTypeId}`),
}

export const channelApi = {
  catalog: () => http.get<unknown>('/api/v1/channel/catalog'),
  list: (query?: object) => http.get<unknown>('/api/v1/channel/auth/list', query),
  selectOptions: (query?: object) => http.get<ChannelOptions>('/api/v1/channel/select-options', query),
  save: (body: object) => http.post<unknown>('/api/v1/channel/auth/save', body),
  setStatus: (authId: Id, status: number) =>
    http.post<unknown>(at`/api/v1/channel/auth/${authId}/status`, {}, { params: { status } }),
}

export const saleModeApi = {
  calendar: (query: { scenicId: number; month: string }) =>
    http.get<SaleModeDay[] | null>('/api/v1/sale-mode/calendar', query),
  current: (query: { scenicId: number; date: string }) =>
    http.get<SaleModeDay | null>('/api/v1/sale-mode/current', query),
  set: (body: SaleModeWrite) => http.post<{ affected?: number } | null>('/api/v1/sale-mode/set', body),
  remove: (body: { scenicId: number; dates: string[] }) =>
    http.post<unknown>('/api/v1/sale-mode/remove', body),
}

export const stockApi = {
  quota: (query?: object) => http.get<unknown>('/api/v1/stock/quota', query),
  calendar: (query?: object) => http.get<unknown>('/api/v1/reserve/calendar', query),
  config: (body: object) => http.post<unknown>('/api/v1/stock/config', body),
  occupy: (body: object) => http.post<unknown>('/api/v1/stock/occupy', body),
  release: (body: object) => http.post<unknown>('/api/v1/stock/release', body),
  releaseChannels: () => http.get<unknown>('/api/v1/stock/release/channels'),
  releaseSlots: () => http.get<unknown>('/api/v1/stock/release/slots'),
  releaseList: (query?: object) => http.get<unknown>('/api/v1/stock/release/list', query),
  releaseDetail: (id: Id) => http.get<unknown>('/api/v1/stock/release/detail', { id }),
  releaseCreate: (body: object) => http.post<unknown>('/api/v1/stock/release/create', body),
  releaseEffect: (id: Id) =>
    http.post<unknown>('/api/v1/stock/release/effect', undefined, { params: { id } }),
  releasePause: (id: Id) => http.post<unknown>('/api/v1/stock/release/pause', undefined, { params: { id } }),
  releaseVoid: (id: Id) => http.post<unknown>('/api/v1/stock/release/void', undefined, { params: { id } }),
  channelSales: (query?: object) => http.get<unknown>('/api/v1/stock/channel-sales', query),
  channelReconcile: (query?: object) => http.get<unknown>('/api/v1/stock/channel-reconcile', query),
  alertPending: (query?: object) => http.get<StockAlert[] | null>('/api/v1/stock/alert/pending', query),
  alertList: (query?: object) => http.get<unknown>('/api/v1/stock/alert/list', query),
  alertRule: () => http.get<unknown>('/api/v1/stock/alert/rule'),
  alertSaveRule: (body: object) => http.post<unknown>('/api/v1/stock/alert/rule', body),
  alertAck: (id: Id) => http.post<unknown>('/api/v1/stock/alert/ack', undefined, { params: { id } }),
  alertResend: (id: Id) => http.post<unknown>('/api/v1/stock/alert/resend', undefined, { params: { id } }),
  alertScan: (query?: object) => http.post<unknown>('/api/v1/stock/alert/scan', undefined, { params: query }),
}
