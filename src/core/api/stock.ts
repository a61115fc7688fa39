/*
 * Covers the ticket stock: quotas, the plans that release stock to channels, the sales of those
 * channels, and stock alerts. A plan is created first; the later calls that put it into effect,
 * pause it or void it take its id. Alerts are listed, acknowledged and sent again by id, under one
 * rule that is read and saved here.
 */
import { http } from '@/core/http'
import type { Id } from '@/core/records/common'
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

export const stockApi = {
  quota: (query: QuotaQuery) => http.get<QuotaRow | null>('/api/v1/stock/quota', query),
  // This path is under `reserve`, unlike the others in this object. The reply is an array or null.
  calendar: (query: QuotaCalendarQuery) =>
    http.get<QuotaCalendarDay[] | null>('/api/v1/reserve/calendar', query),
  config: (body: QuotaConfig) => http.post<unknown>('/api/v1/stock/config', body),
  // `object` lets the compiler accept any fields, here and in `release`, so the caller must get
  // the names right.
  occupy: (body: object) => http.post<unknown>('/api/v1/stock/occupy', body),
  release: (body: object) => http.post<unknown>('/api/v1/stock/release', body),
  releaseChannels: () => http.list<ReleaseChannel>('/api/v1/stock/release/channels'),
  releaseSlots: () => http.get<string[] | null>('/api/v1/stock/release/slots'),
  releaseList: (query: { scenicId: number }) => http.list<ReleasePlan>('/api/v1/stock/release/list', query),
  // Both the reply and its `channels` can be missing; check the two before looping over the lines.
  releaseDetail: (id: Id) =>
    http.get<{ channels?: ReleaseChannelLine[] } | null>('/api/v1/stock/release/detail', { id }),
  releaseCreate: (body: ReleasePlanRequest) =>
    http.post<ReleaseCreated>('/api/v1/stock/release/create', body),
  // The id is a query parameter in the third argument. The second is the body: without its
  // `undefined`, the options would be sent as the body. The other calls by id below follow the
  // same form.
  releaseEffect: (id: Id) =>
    http.post<unknown>('/api/v1/stock/release/effect', undefined, { params: { id } }),
  releasePause: (id: Id) => http.post<unknown>('/api/v1/stock/release/pause', undefined, { params: { id } }),
  releaseVoid: (id: Id) => http.post<unknown>('/api/v1/stock/release/void', undefined, { params: { id } }),
  channelSales: (query: ChannelSalesQuery) => http.get<ChannelSales>('/api/v1/stock/channel-sales', query),
  channelReconcile: (query: { date: string }) =>
    http.get<ChannelReconcile>('/api/v1/stock/channel-reconcile', query),
  // `urgentOnly` is a number, not a boolean, so callers have to convert a checkbox value.
  alertPending: (query: { urgentOnly: number }) =>
    http.list<StockAlert>('/api/v1/stock/alert/pending', query),
  alertList: (query: StockAlertQuery) => http.list<StockAlert>('/api/v1/stock/alert/list', query),
  alertRule: () => http.get<StockAlertRule | null>('/api/v1/stock/alert/rule'),
  // Shares its path and type with `alertRule`: GET reads the rule and POST saves it.
  alertSaveRule: (body: StockAlertRule) => http.post<unknown>('/api/v1/stock/alert/rule', body),
  alertAck: (id: Id) => http.post<unknown>('/api/v1/stock/alert/ack', undefined, { params: { id } }),
  alertResend: (id: Id) => http.post<unknown>('/api/v1/stock/alert/resend', undefined, { params: { id } }),
  // Without a query, `params` is undefined and the scan isn't narrowed to a park or date. The
  // reply can be null or lack its `tip`.
  alertScan: (query?: { scenicId?: number; date?: string }) =>
    http.post<{ tip?: string } | null>('/api/v1/stock/alert/scan', undefined, { params: query }),
}
