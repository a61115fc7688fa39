import { at, http } from '@/core/http'
import type { Id, Page } from '@/core/records/common'
import type { SaleModeDay, SaleModeWrite } from '@/core/records/saleModes'
import type {
  ChannelReconcile,
  ChannelSales,
  ChannelSalesQuery,
  QuotaCalendarDay,
  QuotaCalendarQuery,
  QuotaConfig,
  QuotaQuery,
  QuotaRow,
  ReleaseChannel,
  ReleaseChannelLine,
  ReleaseCreated,
  ReleasePlan,
  ReleasePlanRequest,
  StockAlert,
  StockAlertQuery,
  StockAlertRule,
} from '@/core/records/stock'
import type {
  ChannelOptions,
  TicketType,
  TicketTypeOnSale,
  TicketTypeQuery,
  TicketTypesOnSaleQuery,
  TicketTypeWrite,
} from '@/core/records/tickets'

export const ticketTypeApi = {
  onSale: (query: TicketTypesOnSaleQuery) => http.get<TicketTypeOnSale[]>('/api/v1/ticket-type/list', query),
  page: (query: TicketTypeQuery) => http.get<Page<TicketType>>('/api/v1/ticket-type/page', query),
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
  quota: (query: QuotaQuery) => http.get<QuotaRow | null>('/api/v1/stock/quota', query),
  calendar: (query: QuotaCalendarQuery) =>
    http.get<QuotaCalendarDay[] | null>('/api/v1/reserve/calendar', query),
  config: (body: QuotaConfig) => http.post<unknown>('/api/v1/stock/config', body),
  occupy: (body: object) => http.post<unknown>('/api/v1/stock/occupy', body),
  release: (body: object) => http.post<unknown>('/api/v1/stock/release', body),
  releaseChannels: () => http.get<ReleaseChannel[] | null>('/api/v1/stock/release/channels'),
  releaseSlots: () => http.get<string[] | null>('/api/v1/stock/release/slots'),
  releaseList: (query: { scenicId: number }) =>
    http.get<ReleasePlan[] | null>('/api/v1/stock/release/list', query),
  releaseDetail: (id: Id) =>
    http.get<{ channels?: ReleaseChannelLine[] } | null>('/api/v1/stock/release/detail', { id }),
  releaseCreate: (body: ReleasePlanRequest) =>
    http.post<ReleaseCreated>('/api/v1/stock/release/create', body),
  releaseEffect: (id: Id) =>
    http.post<unknown>('/api/v1/stock/release/effect', undefined, { params: { id } }),
  releasePause: (id: Id) => http.post<unknown>('/api/v1/stock/release/pause', undefined, { params: { id } }),
  releaseVoid: (id: Id) => http.post<unknown>('/api/v1/stock/release/void', undefined, { params: { id } }),
  channelSales: (query: ChannelSalesQuery) => http.get<ChannelSales>('/api/v1/stock/channel-sales', query),
  channelReconcile: (query: { date: string }) =>
    http.get<ChannelReconcile>('/api/v1/stock/channel-reconcile', query),
  alertPending: (query: { urgentOnly: number }) =>
    http.get<StockAlert[] | null>('/api/v1/stock/alert/pending', query),
  alertList: (query: StockAlertQuery) => http.get<StockAlert[] | null>('/api/v1/stock/alert/list', query),
  alertRule: () => http.get<StockAlertRule | null>('/api/v1/stock/alert/rule'),
  alertSaveRule: (body: StockAlertRule) => http.post<unknown>('/api/v1/stock/alert/rule', body),
  alertAck: (id: Id) => http.post<unknown>('/api/v1/stock/alert/ack', undefined, { params: { id } }),
  alertResend: (id: Id) => http.post<unknown>('/api/v1/stock/alert/resend', undefined, { params: { id } }),
  alertScan: (query?: object) =>
    http.post<{ tip?: string } | null>('/api/v1/stock/alert/scan', undefined, { params: query }),
}
