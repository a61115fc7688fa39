/*
 * Two groups of calls for device repairs: one moves a repair order through dispatch, report,
 * confirmation and verification, the other manages repair staff, reminders, evaluations and
 * statistics. They share the order id but not the path prefix, as the second group reaches orders
 * under `/repair/order`. Several replies may be null and need a check before use.
 */
import { apiPath, http } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  RepairBoard,
  RepairCsv,
  RepairDispatchRequest,
  RepairEvaluation,
  RepairOrder,
  RepairPeriod,
  RepairReport,
  RepairReview,
  RepairStaffMember,
  RepairStaffStats,
  RepairStaffWrite,
  UrgeReply,
} from '@/core/records/repairs'

/**
 * Both a missing and a null remark are allowed, so a form can pass its empty value unchanged.
 */
interface Remark {
  remark?: string | null
}

export const repairOrderApi = {
  // The reply may be null, and `orderNo` may be missing even when it is not.
  dispatch: (body: RepairDispatchRequest) =>
    http.post<{ orderNo?: string } | null>('/api/v1/device/repair/dispatch', body),
  list: http.listOf<RepairOrder, { status?: number; keyword?: string }>('/api/v1/device/repair/list'),
  board: () => http.get<RepairBoard | null>('/api/v1/device/repair/board'),
  detail: (orderId: Id) => http.get<RepairOrder>(apiPath`/api/v1/device/repair/${orderId}`),
  logs: (orderId: Id) => http.get<unknown>(apiPath`/api/v1/device/repair/${orderId}/logs`),
  verify: (orderId: Id, body: RepairReview) =>
    http.post<unknown>(apiPath`/api/v1/device/repair/${orderId}/verify`, body),
  // The default makes a call without a remark post an empty JSON object instead of no body:
  // `cancel(4)` sends `{}`. `confirm` and `urge` do the same.
  cancel: (orderId: Id, body: Remark = {}) =>
    http.post<unknown>(apiPath`/api/v1/device/repair/${orderId}/cancel`, body),
  mine: () => http.list<RepairOrder>('/api/v1/device/repair/mine'),
  confirm: (orderId: Id, body: Remark = {}) =>
    http.post<unknown>(apiPath`/api/v1/device/repair/${orderId}/confirm`, body),
  report: (orderId: Id, body: RepairReport) =>
    http.post<unknown>(apiPath`/api/v1/device/repair/${orderId}/report`, body),
}

export const repairStaffApi = {
  staffList: () => http.list<RepairStaffMember>('/api/v1/repair/staff/list'),
  staffSave: (body: RepairStaffWrite) => http.post<unknown>('/api/v1/repair/staff/save', body),
  staffDelete: (staffId: Id) => http.post<unknown>(apiPath`/api/v1/repair/staff/${staffId}/delete`),
  urge: (orderId: Id, body: Remark = {}) =>
    http.post<UrgeReply>(apiPath`/api/v1/repair/order/${orderId}/urge`, body),
  // Reads from the path that `evaluate` posts to. Null has to be handled as the absence of an
  // evaluation.
  evaluateOf: (orderId: Id) =>
    http.get<RepairEvaluation | null>(apiPath`/api/v1/repair/order/${orderId}/evaluate`),
  // Replies with an evaluation of the same type as the body, so a caller can show the reply
  // without calling `evaluateOf` again.
  evaluate: (orderId: Id, body: RepairEvaluation) =>
    http.post<RepairEvaluation>(apiPath`/api/v1/repair/order/${orderId}/evaluate`, body),
  stats: (query: RepairPeriod) => http.get<RepairStaffStats | null>('/api/v1/repair/report/staff', query),
  // Takes the same period as `stats`, so one query object can serve both the table and its export.
  exportCsv: (query: RepairPeriod) => http.get<RepairCsv | null>('/api/v1/repair/report/staff/export', query),
}
