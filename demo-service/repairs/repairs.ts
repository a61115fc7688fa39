/*
 * Handles the calls about repair orders, repair staff and their figures, and maps each route to
 * its handler and the permission it needs. A handler looks up the record, checks that its status
 * allows the step, reads the input and leaves the change of status and log to the functions of
 * `repairSteps` and `repairBook`. An order is dispatched by the office, then confirmed, started
 * and finished by its repairer, and finally reviewed by the office; a failed review sends it back
 * to the repairer. Faults and devices are updated along the way. All records belong to the scope
 * of the call.
 */
import { moveDay, moveMonth } from '../../src/core/lib/calendar'
import {
  REPAIR_RESULTS,
  REPAIR_STAGES,
  type RepairEvaluation,
  type RepairOrder,
  type RepairOrderStatus,
  type UrgeReply,
} from '../../src/core/records/repairs'
import { checkUnique } from '../accounts/accountRules'
import { users } from '../accounts/users'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import {
  day,
  flag,
  idIn,
  matching,
  mobile,
  oneOf,
  optional,
  withMessage,
  text,
  integer,
  yesNo,
} from '../core/input'
import { asAdded, countsOf, filtered, listOf, recordFrom, recordOf, removeFrom, saveIn } from '../core/lists'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { devices } from '../devices/deviceBook'
import { faultCatalog } from '../devices/faultCatalog'
import { faults, recordFault, restoreDevice } from '../devices/faults'
import { cancelRepair, dispatchRepair, isOpen, notifyRepairer, repairOrders, repairView } from './repairBook'
import {
  confirmOrder,
  finishRepair,
  isRepaired,
  REPAIR_STATUS,
  reviewOrder,
  startRepair,
  addStep,
  type Actor,
  type RepairRecord,
} from './repairSteps'
import { memberView, staffCsv, staffStats } from './repairSums'
import { memberWithPhone, repairStaff, type StaffRecord } from './staffBook'

const URGE_EVERY_MS = 5 * 60_000

const { waiting, confirmed, repairing, verifying, closed } = REPAIR_STATUS

const remark = optional(text(500))
/**
 * The actor is stored with a step of the order; the role separates the office from the repairer,
 * who is recorded by the function below.
 */
const staffActor = ({ user }: Call): Actor => ({ name: user.realName, role: 'OFFICE' })
const repairerActor = ({ user }: Call): Actor => ({ name: user.realName, role: 'MAINTAINER' })

/** Returns the order if this step is possible in its status. Another user may have changed it meanwhile. */
function requireStatus(order: RepairRecord, ...states: RepairOrderStatus[]): RepairRecord {
  if (states.includes(order.status)) return order
  // Relies on every order having at least one log entry. The last one tells the user who acted
  // before them and which status resulted.
  const { operatorName, toStatusDesc } = order.logs.at(-1)!
  return refuse(`工单已由${operatorName}更新为「${toStatusDesc}」，请刷新后再操作`)
}

/**
 * Creates an order and links it to its fault. The repairer may be given by name or phone number;
 * with neither, `dispatchRepair` has to find one.
 */
function dispatch(call: Call) {
  const { scope, user, read } = call
  const fields = read({
    deviceId: idIn(devices),
    faultCode: optional(oneOf([...faultCatalog.keys()])),
    faultId: optional(idIn(faults)),
    maintainerName: optional(text(64)),
    maintainerPhone: optional(withMessage('检修人员手机号格式不正确', mobile)),
    remark,
  })
  const { deviceId, faultCode, maintainerName: name, maintainerPhone: phone } = fields
  const device = devices(scope).get(deviceId)
  const dispatched = dispatchRepair(scope, {
    device,
    faultCode,
    name,
    phone,
    remark: fields.remark,
    by: { name: user.realName, role: 'OFFICE' },
  })
  // Both refusals come before the fault is touched, so a refused dispatch adds no fault. `refuse`
  // doesn't return, which lets the code below rely on a new order.
  const { order, isNew } = dispatched ?? refuse('没有找到在职的检修人员，请填写检修人员手机号')
  if (!isNew) refuse(`该设备的同一故障已有工单 ${order.orderNo} 在处理，无需重复派单`)
  // A fault that was picked from the list is used as it is. With only a fault code, a manual fault
  // is recorded, and with neither the order stands without a fault.
  const fault = fields.faultId
    ? faults(scope).get(fields.faultId)
    : faultCode && recordFault(scope, { deviceId, faultCode, source: 'MANUAL', detail: fields.remark })
  if (fault) fault.orderId = order.orderId
  return { orderNo: order.orderNo }
}

function verify(call: Call): void {
  // The status is checked before the input is read. Someone with an outdated page therefore learns
  // who changed the order, not that a field is wrong.
  const order = requireStatus(recordFrom(repairOrders, call), verifying)
  const review = call.read({ pass: yesNo, remark })
  reviewOrder(order, call.scope.time(), staffActor(call), review)
  if (!review.pass) notifyRepairer(call.scope, order, '复核未通过，请重新处理')
  // A successful repair has already reset the device. Doing it again could hide that it is out of paper once more.
  else if (!isRepaired(order)) restoreDevice(call.scope, order.deviceId, order.faultCode)
}

function cancel(call: Call): void {
  // These four statuses are the open ones. A closed or cancelled order can't be cancelled again.
  const order = requireStatus(recordFrom(repairOrders, call), waiting, confirmed, repairing, verifying)
  cancelRepair(call.scope, order, call.user.realName, call.read({ remark }).remark ?? '后台取消')
}

function urge(call: Call): UrgeReply {
  const { scope } = call
  const order = requireStatus(recordFrom(repairOrders, call), waiting, confirmed, repairing, verifying)
  const { urgeCount, lastUrgeTime } = order
  // Compares the last urging with the moment five minutes ago. After urging at 22:00, a call at
  // 22:04 compares with 21:59 and is turned down, while one at 22:06 compares with 22:01 and goes
  // through. Turning it down is a normal reply with the old count, not an error, and changes
  // nothing.
  if (lastUrgeTime && lastUrgeTime > scope.time(-URGE_EVERY_MS)) return { urged: false, urgeCount }
  const words = call.read({ remark }).remark
  Object.assign(order, { urgeCount: urgeCount + 1, lastUrgeTime: scope.time() })
  addStep(order, scope.time(), staffActor(call), words ? `催单：${words}` : '催单')
  notifyRepairer(scope, order, '请尽快处理检修工单')
  // `urgeCount` still holds the count from before this call, so the new one is read from the
  // order.
  return { urged: true, urgeCount: order.urgeCount }
}

/**
 * The phone number covers orders dispatched to somebody who isn't in the staff list. The staff
 * number covers orders whose phone number differs from that of the account. The member is found
 * through the phone number of the account, so both have to change together, as `updateReferences`
 * does.
 */
function isMine(order: RepairRecord, { scope, user }: Call): boolean {
  const member = memberWithPhone(scope, user.phone)
  return order.maintainerPhone === user.phone || (!!member && order.maintainerNo === member.staffNo)
}

function myOrder(call: Call, ...states: RepairOrderStatus[]): RepairRecord {
  const order = recordFrom(repairOrders, call)
  // Ownership is checked first. Otherwise the message about a wrong status would tell a repairer
  // about somebody else's order.
  return isMine(order, call) ? requireStatus(order, ...states) : refuse('工单不存在')
}

function report(call: Call): void {
  const { scope, read } = call
  // The stage is read before the order is checked, because it decides which status is needed:
  // START needs a confirmed order, PROGRESS and FINISH one under repair.
  const { stage, content } = read({ stage: oneOf(REPAIR_STAGES), content: remark })
  const order = myOrder(call, stage === 'START' ? confirmed : repairing)
  if (stage === 'START') startRepair(order, scope.time(), repairerActor(call), content)
  else if (stage === 'PROGRESS') addStep(order, scope.time(), repairerActor(call), content ?? '汇报进度')
  else {
    // Read only for FINISH, so the other stages can leave it out, and before the order is changed,
    // so a missing result leaves it under repair.
    const { repairResult } = read({ repairResult: oneOf(REPAIR_RESULTS) })
    finishRepair(order, scope.time(), repairerActor(call), repairResult, content)
    // Resets the device without waiting for the review. `verify` relies on this and skips the
    // reset for a repaired order.
    if (isRepaired(order)) restoreDevice(scope, order.deviceId, order.faultCode)
  }
}

/**
 * Possible as soon as the repair is finished, even before the review. A further evaluation
 * replaces the earlier one.
 */
function evaluate(call: Call): RepairEvaluation {
  const order = myOrder(call, verifying, closed)
  const score = integer(1, 5)
  const fields = call.read({
    evaluatorName: withMessage('请填写评价人姓名', text(64)),
    evaluatorDuty: optional(text(64)),
    evaluatorPhone: optional(text(32)),
    qualityScore: score,
    serviceScore: score,
    content: remark,
  })
  order.evaluation = { ...fields, evaluateTime: call.scope.time() }
  return order.evaluation
}

/**
 * `saveMember` reads two of these fields in advance for its checks, and `saveIn` applies the whole
 * set when it saves.
 */
const member = {
  staffNo: withMessage('请填写工号', text(32)),
  name: withMessage('请填写姓名', text(64)),
  duty: optional(text(64)),
  phone: withMessage('请填写正确的手机号', mobile),
  remark: optional(text(255)),
  status: flag,
}

/**
 * An account has no reference to the staff record; the same phone number is the only link. Role
 * and tenant are compared as well, so that no other kind of account is taken for the repairer's.
 */
const accountOf = (scope: Scope, { phone }: StaffRecord) =>
  users(scope).where(
    (user) => user.roleCode === 'MAINTAINER' && user.tenantId === scope.tenantId && user.phone === phone,
  )[0]

/** Updates the orders and the account of a repairer, which refer to staff number and phone number. */
function updateReferences(scope: Scope, previous: StaffRecord, { staffNo, phone }: StaffRecord): void {
  // Covers closed orders, too, so a repairer with a new staff number keeps the past ones.
  for (const order of repairOrders(scope).where(({ maintainerNo }) => maintainerNo === previous.staffNo))
    Object.assign(order, { maintainerNo: staffNo, maintainerPhone: phone })
  // The account must be looked up with the previous record, because it still has the old phone
  // number at this point.
  const account = accountOf(scope, previous)
  if (account) account.phone = phone
}

/**
 * Makes all checks before it saves, so that a refusal leaves staff, orders and account unchanged.
 */
function saveMember(call: Call): StaffRecord {
  const { scope, input, read } = call
  const { staffNo, phone } = read({ staffNo: member.staffNo, phone: member.phone })
  // Leaves out the record being edited, which may keep its own numbers. Both ids are compared as
  // text because the input may hold a number or a string; a new member has the id null, which
  // equals none.
  const others = repairStaff(scope).where(({ id }) => String(id) !== String(input.id))
  if (others.some((other) => other.staffNo === staffNo)) refuse(`工号 ${staffNo} 已存在`)
  if (others.some((other) => other.phone === phone)) refuse('该手机号已登记给其他检修人员')
  // A copy, since the old numbers are needed after saving. For a new member it is an empty object,
  // and the missing id skips the steps for existing ones.
  const previous = { ...repairStaff(scope).find(input.id) }
  const account = previous.id && accountOf(scope, previous as StaffRecord)
  // The account will take over the new phone number, so it must be free among the accounts, not
  // only in the staff list.
  if (account) checkUnique(scope, { phone }, account)
  const saved = saveIn(repairStaff, member)(call) as StaffRecord
  if (previous.id) updateReferences(scope, previous as StaffRecord, saved)
  return saved
}

function removeMember(call: Call): void {
  const { staffNo } = recordFrom(repairStaff, call)
  // Orders refer to the repairer by staff number. Open ones would lose their repairer, while
  // closed ones don't prevent the deletion.
  const open = repairOrders(call).where((order) => order.maintainerNo === staffNo && isOpen(order)).length
  if (open) refuse(`名下还有 ${open} 个未关闭的工单，不能删除`)
  removeFrom(repairStaff)(call)
}

const date = optional(day)

/**
 * Returns the first and the last day of the period, both included. A month takes precedence over
 * `from` and `to`.
 */
function periodOf({ scope, read }: Call): [string, string] {
  const { month, ...range } = read({
    month: optional(matching(/^\d{4}-(0[1-9]|1[0-2])$/)),
    from: date,
    to: date,
  })
  // The last day is the one before the next month starts: 2027-02 leads to 2027-03-01 and back to
  // 2027-02-28, so the length of the month needn't be known.
  if (month) return [`${month}-01`, moveDay(`${moveMonth(month, 1)}-01`, -1)]
  // Without input the period runs from the first of the current month to today. Giving only an end
  // in an earlier month is refused, because the start is still in the current one.
  const { from = `${scope.day().slice(0, 7)}-01`, to = scope.day() } = range
  return from <= to ? [from, to] : refuse('开始日期不能晚于结束日期')
}

type Dated = Pick<RepairOrder, 'status' | 'dispatchTime'>
const newestFirst = (a: Dated, b: Dated) => b.dispatchTime.localeCompare(a.dispatchTime)
/**
 * For an open `a` and a closed `b` this is 0 - 1, so `a` comes first. With two of a kind it is 0,
 * and the dispatch time decides.
 */
const openFirst = (a: Dated, b: Dated) => Number(isOpen(b)) - Number(isOpen(a)) || newestFirst(a, b)

const view = (order: RepairRecord, { scope }: Call) => repairView(scope, order)

/** Adds the device data before filtering, so that the keyword is searched there, too. */
const orders = (call: Call): RepairOrder[] =>
  filtered(
    repairOrders(call)
      .all()
      .map((order) => view(order, call)),
    call,
    {
      search: ['orderNo', 'deviceSn', 'deviceLocation', 'maintainerName'],
      filterBy: ['status'],
      order: newestFirst,
    },
  )

const board = countsOf(repairOrders, {
  waitAccept: ({ status }) => status === waiting,
  confirmed: ({ status }) => status === confirmed,
  repairing: ({ status }) => status === repairing,
  verifying: ({ status }) => status === verifying,
  closed: ({ status }) => status === closed,
  unclosed: isOpen,
})

/**
 * The role MAINTAINER alone opens no order: each route of that group also checks the owner,
 * through `isMine` or `myOrder`. Orders can be listed from two menus, so either permission is
 * enough.
 */
export const repairArea: Area = {
  'POST /api/v1/device/repair/dispatch': allow('menu:device:monitor', dispatch),
  'GET /api/v1/device/repair/list': allow(['menu:repair:order', 'menu:device:monitor'], orders),
  ...allow('menu:repair:order', {
    'GET /api/v1/device/repair/board': board,
    'GET /api/v1/device/repair/{orderId}': recordOf(repairOrders, view),
    'POST /api/v1/device/repair/{orderId}/verify': verify,
    'POST /api/v1/device/repair/{orderId}/cancel': cancel,
  }),
  'POST /api/v1/repair/order/{orderId}/urge': allow('repair:order:urge', urge),
  ...allow('MAINTAINER', {
    'GET /api/v1/device/repair/mine': listOf(repairOrders, { only: isMine, order: openFirst, view }),
    'POST /api/v1/device/repair/{orderId}/confirm': (call) =>
      confirmOrder(
        myOrder(call, waiting),
        call.scope.time(),
        repairerActor(call),
        call.read({ remark }).remark,
      ),
    'POST /api/v1/device/repair/{orderId}/report': report,
    'GET /api/v1/repair/order/{orderId}/evaluate': (call) =>
      myOrder(call, verifying, closed).evaluation ?? null,
    'POST /api/v1/repair/order/{orderId}/evaluate': evaluate,
  }),
  'GET /api/v1/repair/staff/list': allow(
    ['menu:repair:staff', 'menu:device:monitor'],
    listOf(repairStaff, { order: asAdded, view: (one, { scope }) => memberView(one, scope) }),
  ),
  ...allow('repair:staff:edit', {
    'POST /api/v1/repair/staff/save': saveMember,
    'POST /api/v1/repair/staff/{staffId}/delete': removeMember,
  }),
  ...allow('menu:repair:staff', {
    'GET /api/v1/repair/report/staff': (call) => staffStats(call.scope, periodOf(call)),
    'GET /api/v1/repair/report/staff/export': (call) => staffCsv(call.scope, periodOf(call)),
  }),
}
