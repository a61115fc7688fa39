/*
 * Computes the figures on repair work: for one staff member, for all repairers in a period, and as
 * CSV text. `countedOrders` picks the orders, `figuresOf` turns any set of them into figures, and
 * `gradeOf` derives the grade from these. The CSV is built from the rows of `staffStats`, so table
 * and download show the same numbers.
 */
import { csvText } from '../../src/core/lib/download'
import type {
  RepairCsv,
  RepairFigures,
  RepairStaffFigures,
  RepairStaffMember,
} from '../../src/core/records/repairs'
import { groupBy } from '../core/groups'
import type { Scope } from '../core/world'
import { isCancelled, isOpen, repairOrders } from './repairBook'
import { isRepaired, type RepairRecord } from './repairSteps'
import { repairStaff, type StaffRecord } from './staffBook'

/**
 * Must stay in descending order, because `gradeOf` takes the first minimum that is reached: 4.4
 * misses 4.5 and gets the grade for 4. The 0 at the end makes sure that one matches.
 */
const GRADES: Array<[number, string]> = [
  [4.5, '优秀'],
  [4, '良好'],
  [3, '合格'],
  [0, '待改进'],
]

/**
 * A whole of 0 gives 0 instead of NaN; 2 of 3 gives 67.
 */
const percent = (part: number, whole: number) => (whole ? Math.round((part / whole) * 100) : 0)

const average = (values: number[], digits = 0) =>
  values.length ? Number((values.reduce((sum, one) => sum + one, 0) / values.length).toFixed(digits)) : 0

/**
 * The "T" turns the stored text into the ISO form that `Date` parses. A missing time gives NaN,
 * which would spoil a whole average, so `figuresOf` filters by the end time first.
 */
const minutesBetween = (from = '', to = '') =>
  (new Date(to.replace(' ', 'T')).getTime() - new Date(from.replace(' ', 'T')).getTime()) / 60_000

/**
 * The average is also 0 without any evaluation, so the count is tested first; otherwise such a
 * repairer would get the lowest grade.
 */
const gradeOf = ({ evaluateCount, avgScore }: RepairFigures) =>
  evaluateCount ? GRADES.find(([minScore]) => avgScore! >= minScore)![1] : '未评价'

/** The orders of a period without cancelled ones, which don't count in any figure. */
const countedOrders = (scope: Scope, from = '', to = '9') =>
  repairOrders(scope).where((order) => {
    // Days compare as text, and both ends of the period are included. The default end "9" sorts
    // after every year that begins with a smaller digit.
    const day = order.dispatchTime.slice(0, 10)
    return !isCancelled(order) && day >= from && day <= to
  })

export function figuresOf(orders: RepairRecord[]): Required<RepairFigures> {
  // Cancelled orders aren't open either and would count as closed here, so callers must leave them
  // out.
  const closed = orders.filter((order) => !isOpen(order))
  const fixedFirstTime = closed.filter((order) => !order.rejected && isRepaired(order))
  // Orders without an evaluation drop out. Scores of 5 and 5, then 5 and 4, give quality 5,
  // service 4.5 and together 19 / 4 = 4.75, shown as 4.8.
  const evaluations = orders.flatMap(({ evaluation }) => evaluation ?? [])
  const quality = evaluations.map(({ qualityScore }) => qualityScore)
  const service = evaluations.map(({ serviceScore }) => serviceScore)
  return {
    totalCount: orders.length,
    closedCount: closed.length,
    finishRate: percent(closed.length, orders.length),
    firstFixRate: percent(fixedFirstTime.length, closed.length),
    evaluateCount: evaluations.length,
    avgScore: average([...quality, ...service], 1),
    avgQuality: average(quality, 1),
    avgService: average(service, 1),
    urgedCount: orders.filter(({ urgeCount }) => urgeCount).length,
    avgResponseMin: average(
      orders
        .filter(({ confirmTime }) => confirmTime)
        .map((order) => minutesBetween(order.dispatchTime, order.confirmTime)),
    ),
    avgRepairMin: average(
      orders
        .filter(({ finishTime }) => finishTime)
        .map((order) => minutesBetween(order.startTime, order.finishTime)),
    ),
  }
}

export function memberView(member: StaffRecord, scope: Scope): RepairStaffMember {
  // No period is given, so these figures cover all orders of the member.
  const orders = countedOrders(scope).filter(({ maintainerNo }) => maintainerNo === member.staffNo)
  const figures = figuresOf(orders)
  return {
    ...member,
    ...figures,
    statusDesc: member.status ? '在职' : '停用',
    activeOrderCount: orders.filter(isOpen).length,
    grade: gradeOf(figures),
  }
}

/** The figures of all repairers with orders in the period, also of those who aren't in the staff list. */
export function staffStats(scope: Scope, [rangeFrom, rangeTo]: [string, string]) {
  const orders = countedOrders(scope, rangeFrom, rangeTo)
  // Repairers without a staff number are told apart by their phone number.
  const byPerson = groupBy(orders, ({ maintainerNo, maintainerPhone }) => maintainerNo ?? maintainerPhone)
  const rows = [...byPerson.values()].map((personOrders): RepairStaffFigures => {
    const { maintainerNo: staffNo, maintainerName = '未指定' } = personOrders[0]!
    const [member] = repairStaff(scope).where((one) => one.staffNo === staffNo)
    const figures = figuresOf(personOrders)
    return {
      ...figures,
      staffNo,
      registered: !!member,
      name: member?.name ?? maintainerName,
      duty: member?.duty,
      grade: gradeOf(figures),
    }
  })
  // The summary is computed from the orders themselves, not from the rows, whose averages have
  // different weights.
  rows.sort((a, b) => b.totalCount! - a.totalCount!)
  return { rangeFrom, rangeTo, summary: figuresOf(orders), rows }
}

/**
 * Headings and fields are read from the same object, so the order of its entries is the order of
 * the columns.
 */
const CSV_COLUMNS: Record<string, keyof RepairStaffFigures> = {
  工号: 'staffNo',
  姓名: 'name',
  职务: 'duty',
  派单: 'totalCount',
  已关闭: 'closedCount',
  '完成度(%)': 'finishRate',
  '一次修复率(%)': 'firstFixRate',
  评价条数: 'evaluateCount',
  完成质量: 'avgQuality',
  服务态度: 'avgService',
  综合: 'avgScore',
  评级: 'grade',
  被催单: 'urgedCount',
  '平均响应(分钟)': 'avgResponseMin',
  '平均检修(分钟)': 'avgRepairMin',
}

export function staffCsv(scope: Scope, period: [string, string]): RepairCsv {
  const { rows, rangeFrom, rangeTo } = staffStats(scope, period)
  const lines = rows.map((row) => Object.values(CSV_COLUMNS).map((field) => row[field]))
  return {
    rangeFrom,
    rangeTo,
    rowCount: rows.length,
    csv: rows.length ? csvText([Object.keys(CSV_COLUMNS), ...lines]) : '',
    fileName: `检修统计_${rangeFrom}_${rangeTo}.csv`,
  }
}
