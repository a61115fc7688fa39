/*
 * Lets managers review distributors, set their rates, and see and settle their commissions. All
 * figures come from the same commission lines, which are read anew on each request, so lists,
 * totals and settlements follow refunds together. A distributor has to pass the audit before a
 * rate can be set or a commission settled.
 */
import { formatDateTime } from '../../../src/core/lib/dates'
import type {
  CommissionLine,
  DistributionPerformance,
  Distributor,
} from '../../../src/core/records/ec/distribution'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { oneOf, withMessage, yuan } from '../../core/input'
import { recordFrom, paged, pageOf } from '../../core/lists'
import { refuse } from '../../core/refusal'
import {
  commissionsOf,
  distributors,
  DISTRIBUTOR_STATUS,
  isSettled,
  settleCommissions,
  type EarnedCommission,
} from './distributionBook'

/**
 * Adds whole cents and divides once at the end, so rounding errors can't pile up.
 */
const sumOf = (lines: EarnedCommission[], field: 'orderCent' | 'earnedCent') =>
  lines.reduce((sum, line) => sum + line[field], 0) / 100

/**
 * The total includes the pending part; the difference between them has been settled.
 */
const earnings = (lines: EarnedCommission[]) => ({
  totalCommission: sumOf(lines, 'earnedCent'),
  pendingCommission: sumOf(
    lines.filter((line) => !isSettled(line)),
    'earnedCent',
  ),
})

/**
 * Amounts are net of refunds, and distributors count whatever their status.
 */
function performance({ scope }: Call): DistributionPerformance {
  const lines = commissionsOf(scope)
  return {
    ...earnings(lines),
    totalDistributors: distributors(scope).all().length,
    totalOrders: lines.length,
    totalAmount: sumOf(lines, 'orderCent'),
  }
}

function commission(call: Call) {
  const lines = commissionsOf(call.scope, recordFrom(distributors, call).id)
  return paged(lines, call, (line): CommissionLine => ({
    orderNo: line.orderNo,
    orderAmount: line.orderCent / 100,
    commission: line.earnedCent / 100,
    settled: isSettled(line),
    createTime: formatDateTime(line.createTime),
  }))
}

/**
 * Works once per distributor: only a pending application can be decided, and neither decision
 * leads back to pending.
 */
function audit(call: Call): void {
  const distributor = recordFrom(distributors, call)
  if (distributor.status !== DISTRIBUTOR_STATUS.pending) refuse('该申请已审核过')
  distributor.status = call.read({
    status: oneOf([DISTRIBUTOR_STATUS.approved, DISTRIBUTOR_STATUS.rejected]),
  }).status
}

function approved(call: Call) {
  const distributor = recordFrom(distributors, call)
  if (distributor.status !== DISTRIBUTOR_STATUS.approved) refuse('该分销商未通过审核')
  return distributor
}

/** Applies only to future orders. */
function setRate(call: Call): void {
  // The reader for money also suits a percentage with two decimals, but the limit of 100 has to be
  // checked separately.
  const { rate } = call.read({ rate: withMessage('佣金比例为 0 到 100，最多两位小数', yuan) })
  if (rate > 100) refuse('佣金比例不能超过 100%')
  approved(call).rate = rate
}

/**
 * Stores the amounts as they stand now. Fully refunded orders are no longer among the lines, so
 * they can't be due.
 */
function settle(call: Call): void {
  const due = commissionsOf(call.scope, approved(call).id).filter((line) => !isSettled(line))
  if (!due.length) refuse('没有待结算的佣金')
  settleCommissions(call.scope, due)
}

export const distributionArea: Area = allow('ec:dist:manage', {
  'GET /api/v1/ec/distribution/list': pageOf(distributors, {
    search: ['name', 'contact', 'phone'],
    filterBy: ['status'],
    view: (one, { scope }): Distributor => ({
      ...one,
      ...earnings(commissionsOf(scope, one.id)),
      createTime: formatDateTime(one.createTime),
    }),
  }),
  'GET /api/v1/ec/distribution/performance': performance,
  'GET /api/v1/ec/distribution/{id}/commission': commission,
  'PUT /api/v1/ec/distribution/{id}/audit': audit,
  'PUT /api/v1/ec/distribution/{id}/rate': setRate,
  'POST /api/v1/ec/distribution/{id}/settle': settle,
})
