/*
 * Sends the requests for orders, payments, shipping, distribution and ticket reports. The
 * `orderNo` joins the steps of an order: `pay` and `payByMember` take it in the body, while
 * `cancel`, `refund`, `verify` and `track` take it in the path. Refunds then have a number of
 * their own, and `auditRefund` works with `refundNo`. These objects keep no state and do not check
 * the order of calls, so that is left to the caller and the server.
 */
import { apiPath, ecHttp } from '@/core/http'
import type { PageReply } from '@/core/lib/paging'
import type { EcPageQuery, Id } from '@/core/records/common'
import type { DeviceOnlineStat } from '@/core/records/devices'
import type { CommissionLine, DistributionPerformance, Distributor } from '@/core/records/ec/distribution'
import type {
  CourierCompany,
  EcOrder,
  EcOrderCreateRequest,
  EcRefundRequest,
  EcVerifyResult,
  MemberPayPlan,
  MemberPayResult,
  MyOrderRow,
  OrderTypeCount,
  ShipmentRequest,
  ShippingTrace,
  ThirdPartyPayment,
} from '@/core/records/ec/orders'
import type {
  BridgeArea,
  BridgeDevice,
  BridgePermission,
  BridgeSpot,
  FunnelReply,
  RevenueCompare,
  RevenueRow,
  TicketBookContext,
  TicketDayQuota,
  TicketSaleList,
  TicketSort,
} from '@/core/records/ec/tickets'

/**
 * Adds optional filters to the paging values. `list` and `adminList` of `ecOrderApi` share it, so
 * a new field becomes available in both.
 */
interface OrderQuery extends EcPageQuery {
  status?: number
  keyword?: string
}

/**
 * `create` sets its `X-Request-Id` header only for a key that is not empty; with `undefined` or an
 * empty string the headers object has no entries.
 */
export const ecOrderApi = {
  /** The only commerce call that accepts a request key. */
  create: (body: EcOrderCreateRequest, requestKey?: string) =>
    ecHttp.post<EcOrder>('/api/v1/ec/order/create', body, {
      headers: requestKey ? { 'X-Request-Id': requestKey } : {},
    }),
  list: ecHttp.pageOf<EcOrder, OrderQuery>('/api/v1/ec/order/list'),
  adminList: ecHttp.pageOf<EcOrder, OrderQuery>('/api/v1/ec/order/admin/list'),
  detail: (orderNo: string) => ecHttp.get<EcOrder>(apiPath`/api/v1/ec/order/${orderNo}`),
  cancel: (orderNo: string) => ecHttp.post<unknown>(apiPath`/api/v1/ec/order/${orderNo}/cancel`),
  refund: (orderNo: string, body: object) =>
    ecHttp.post<unknown>(apiPath`/api/v1/ec/order/${orderNo}/refund`, body),
  // Sends an empty object as the body, whereas `cancel` passes none. The reply may be null and
  // needs a check before the result is shown.
  verify: (orderNo: string) =>
    ecHttp.post<EcVerifyResult | null>(apiPath`/api/v1/ec/order/${orderNo}/verify`, {}),
  pay: (body: { orderNo: string; payMethod: string }) =>
    ecHttp.post<ThirdPartyPayment>('/api/v1/ec/pay/create', body),
  payCallback: (body: object) => ecHttp.post<unknown>('/api/v1/ec/pay/callback', body),
  // `usePoint` is required here but optional in `payByMember`. Pass the same value to both, or the
  // plan shown may not match the payment. The fields of the plan may be missing, as the reply is
  // `Partial`.
  memberPayPreview: (orderNo: string, usePoint: boolean) =>
    ecHttp.get<Partial<MemberPayPlan>>(apiPath`/api/v1/ec/order/${orderNo}/member-pay-preview`, { usePoint }),
  payByMember: (body: { orderNo: string; usePoint?: boolean; allowCombo?: boolean }) =>
    ecHttp.post<MemberPayResult>('/api/v1/ec/pay/member', body),
  /** Times out early, because the visitor is waiting; it is then sent again. */
  rollbackMemberPay: (body: object) =>
    ecHttp.post<unknown>('/api/v1/ec/pay/member/rollback', body, { timeout: 6_000 }),
  // The body type ties the remark to the decision: `{ agree: true }` is complete, while `{ agree:
  // false }` does not compile without a `remark`.
  auditRefund: (refundNo: string, body: { agree: true } | { agree: false; remark: string }) =>
    ecHttp.post<unknown>(apiPath`/api/v1/ec/refund/${refundNo}/audit`, body),
  refunds: ecHttp.pageOf<EcRefundRequest>('/api/v1/ec/refund/list'),
}

/**
 * `status` is a string in this list, but a number in `OrderQuery`, so a filter value cannot be
 * carried over from one list to the other.
 */
export const ecMyOrderApi = {
  list: (query: EcPageQuery & { status?: string; bizType?: string }) =>
    ecHttp.get<PageReply<MyOrderRow>>('/api/v1/ec/my/orders', query),
  typeSummary: () => ecHttp.list<OrderTypeCount>('/api/v1/ec/my/orders/type-summary'),
}

export const ecLogisticsApi = {
  companies: () => ecHttp.list<CourierCompany>('/api/v1/ec/logistics/company/list'),
  ship: (body: ShipmentRequest) => ecHttp.post<unknown>('/api/v1/ec/logistics/ship', body),
  track: (orderNo: string) => ecHttp.get<ShippingTrace>(apiPath`/api/v1/ec/logistics/track/${orderNo}`),
}

export const ecDistributionApi = {
  list: ecHttp.pageOf<Distributor, { keyword?: string; status?: number }>('/api/v1/ec/distribution/list'),
  apply: (body: object) => ecHttp.post<unknown>('/api/v1/ec/distribution/apply', body),
  // The type admits only 1 and 2, and `remark` is required with both. A status held as a plain
  // `number` has to be narrowed before it compiles.
  audit: (id: Id, body: { status: 1 | 2; remark: string }) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/distribution/${id}/audit`, body),
  rate: (id: Id, body: { rate: number }) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/distribution/${id}/rate`, body),
  // Takes paging values, yet goes through `ecHttp.list` and is typed by the single line, not as a
  // page.
  commission: (id: Id, query: EcPageQuery) =>
    ecHttp.list<CommissionLine>(apiPath`/api/v1/ec/distribution/${id}/commission`, query),
  settle: (id: Id) => ecHttp.post<unknown>(apiPath`/api/v1/ec/distribution/${id}/settle`),
  performance: () => ecHttp.get<DistributionPerformance | null>('/api/v1/ec/distribution/performance'),
}

export const ecTicketApi = {
  devices: (type?: string) => ecHttp.list<BridgeDevice>('/api/v1/ec/ticket/device/list', { type }),
  onlineStat: () => ecHttp.get<DeviceOnlineStat | null>('/api/v1/ec/ticket/device/online-stat'),
  scenics: () => ecHttp.list<BridgeArea>('/api/v1/ec/ticket/scenic/list'),
  spots: (scenicId: Id) => ecHttp.list<BridgeSpot>('/api/v1/ec/ticket/spot/list', { scenicId }),
  permissionPoints: () => ecHttp.list<BridgePermission>('/api/v1/ec/ticket/permission/points'),
  // The query has two shapes: `startDate` and `endDate`, both optional, or `from` and `to`, both
  // required. The reply has three: one object, an array of rows or null. Rule out null first, then
  // tell the other two apart with `Array.isArray`.
  revenueCompare: (query: { startDate?: string; endDate?: string } | { from: string; to: string }) =>
    ecHttp.get<RevenueCompare | RevenueRow[] | null>('/api/v1/ec/ticket/report/revenue-compare', query),
  conversionFunnel: () => ecHttp.get<FunnelReply>('/api/v1/ec/ticket/report/conversion-funnel'),
  refreshDaily: (date?: string) => ecHttp.get<unknown>('/api/v1/ec/ticket/report/refresh-daily', { date }),
  ping: () => ecHttp.get<unknown>('/api/v1/ec/ticket/ping'),
  saleList: (query?: { sort?: TicketSort; date?: string }) =>
    ecHttp.get<Partial<TicketSaleList>>('/api/v1/ec/ticket/sale-list', query),
  // Asks by product and one day, while `typeCalendar` asks by ticket type and a span of days. The
  // two ids are not interchangeable.
  bookContext: (query: { productId: Id; date: string }) =>
    ecHttp.get<TicketBookContext>('/api/v1/ec/ticket/book-context', query),
  typeCalendar: (query: { ticketTypeId: Id; from: string; to: string }) =>
    ecHttp.get<TicketDayQuota[]>('/api/v1/ec/ticket/type-calendar', query),
}
