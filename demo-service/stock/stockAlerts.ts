/*
 * Watches the stock of the coming week and keeps an alert for each ticket type and day that falls
 * below a threshold. A scan drops obsolete alerts, then lets updateAlert add, refresh or end the
 * others, and a new alert may be sent by SMS. Scans start from the list, from a manual request and
 * from polling, which is throttled by the time of the last scan. All routes share the alert rule
 * of their scope.
 */
import type { StockAlert, StockAlertRule } from '../../src/core/records/stock'
import { users } from '../accounts/users'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { flag, optional, withMessage, text, integer, type Fields } from '../core/input'
import { recordFrom } from '../core/lists'
import { refuse } from '../core/refusal'
import { maskPhone } from '../core/visitors'
import { records, perScope, type Scope } from '../core/world'
import { ticketTypes, type TypeRecord } from '../tickets/ticketTypes'
import { quotaOf } from './quotas'

const SCAN_EVERY_MS = 60_000
const SCANNED_DAYS = 7
/** An alert is urgent when at most this share of the threshold is left. */
const URGENT_SHARE = 0.2

/**
 * The level and the receivers are left out because alertViews works them out on each request, so
 * they follow the current stock and phone numbers. `threshold` is the one that applied when the
 * alert was created.
 */
interface AlertRecord extends Omit<StockAlert, 'levelDesc' | 'receivers'> {
  scenicId: number
  ticketTypeId: number
}

const alerts = records<AlertRecord>('id', undefined, '告警不存在')

const alertRule = perScope<Required<StockAlertRule>>(() => ({
  threshold: 500,
  enabled: 1,
  smsEnabled: 1,
  extraPhones: '',
}))

/**
 * Starts at the current time and not at zero, so the first poll doesn't scan until a minute has
 * gone by.
 */
const lastScan = perScope((scope) => ({ at: scope.now() }))

function receivers(scope: Scope): string[] {
  const managers = users(scope).where(
    ({ tenantId, roleCode, status }) =>
      tenantId === scope.tenantId && roleCode === 'SCENIC_ADMIN' && status === 1,
  )
  // Accepts western and Chinese commas as well as spaces and line breaks between numbers. Blank
  // pieces are dropped below, together with managers who have no phone.
  const extra = alertRule(scope).extraPhones.split(/[,，\s]+/)
  return [...managers.map(({ phone }) => phone), ...extra].filter(Boolean)
}

/** Sends an alert by SMS. Returns false when there is no phone number to send it to. */
function notify(scope: Scope, alert: AlertRecord): boolean {
  const phones = receivers(scope)
  for (const phone of phones)
    scope.world.sendSms(`短信 → ${phone}：「${alert.ticketTypeName}」${alert.date} 余票 ${alert.leftQty} 张`)
  // Once true, the flag stays true, even if a later attempt finds no phone number.
  alert.notified ||= phones.length > 0
  return phones.length > 0
}

/** Whether the day has passed, or the ticket type is no longer on sale. */
const isObsolete = (scope: Scope, { date, ticketTypeId }: AlertRecord) =>
  date < scope.day() || ticketTypes(scope).find(ticketTypeId)?.status !== 1

/**
 * Adds, updates or removes the alert for a ticket type and a date. Returns whether it is new. An alert ends when the
 * stock is raised or the threshold lowered.
 */
function updateAlert(scope: Scope, { scenicId, ticketTypeId, name }: TypeRecord, date: string): boolean {
  const { threshold, smsEnabled } = alertRule(scope)
  const { total, left: leftQty } = quotaOf(scope, { scenicId, ticketTypeId, date })
  const [existing] = alerts(scope).where((one) => one.ticketTypeId === ticketTypeId && one.date === date)
  if (existing) {
    // The lower of both thresholds decides. An alert made at 500 with 240 left ends when the rule
    // goes down to 100. If the rule goes up to 800, the alert still ends at 500 left, and a later
    // scan can add a new one under the higher threshold.
    if (leftQty >= Math.min(threshold, existing.threshold)) alerts(scope).remove(existing.id)
    else existing.leftQty = leftQty
    return false
  }
  // A day without a quota gives no alert, because nothing was put on sale that could run low.
  if (total <= 0 || leftQty >= threshold) return false
  const fields = { scenicId, ticketTypeId, ticketTypeName: name, date, leftQty, threshold }
  // The alert is stored before the SMS goes out, because notify marks the stored record as
  // notified.
  const alert = alerts(scope).add({ ...fields, notified: false, ack: false })
  if (smsEnabled) notify(scope, alert)
  return true
}

/** Checks the stock of the next days, for one scenic area or for all. Returns the number of new alerts. */
function scan(scope: Scope, onlyScenicId?: number): number {
  // Set on every scan, whoever started it, so a manual scan or an opened list also delays the next
  // one from polling.
  lastScan(scope).at = scope.now()
  // Runs before the check of the switch and for all areas, so outdated alerts go away even while
  // alerts are off or a single area is scanned.
  for (const { id } of alerts(scope).where((alert) => isObsolete(scope, alert))) alerts(scope).remove(id)
  if (!alertRule(scope).enabled) return 0
  let newAlerts = 0
  const types = ticketTypes(scope).where(
    (type) => type.status === 1 && (!onlyScenicId || type.scenicId === onlyScenicId),
  )
  for (const type of types) {
    // Offset 0 is today, so the last day checked is six days ahead.
    for (let offset = 0; offset < SCANNED_DAYS; offset++) {
      if (updateAlert(scope, type, scope.day(offset))) newAlerts++
    }
  }
  return newAlerts
}

/**
 * With a threshold of 500 the limit is 100: an alert with 100 tickets left is urgent, one with 101
 * isn't.
 */
const isUrgent = ({ leftQty, threshold }: AlertRecord) => leftQty <= threshold * URGENT_SHARE

/**
 * Sold out must be tested first, since zero tickets also count as urgent.
 */
function levelDescOf(alert: AlertRecord): string {
  if (alert.leftQty <= 0) return '已售罄'
  return isUrgent(alert) ? '紧急' : '偏低'
}

function alertViews({ scope, query }: Call, only: (alert: AlertRecord) => boolean): StockAlert[] {
  const phones = receivers(scope).map(maskPhone).join('、')
  return alerts(scope)
    .where((alert) => (!query.scenicId || alert.scenicId === Number(query.scenicId)) && only(alert))
    .sort((a, b) => a.date.localeCompare(b.date))
    .map((alert) => ({
      ...alert,
      levelDesc: levelDescOf(alert),
      receivers: phones,
    }))
}

/**
 * Saving replaces the whole rule: switches that are left out are turned on, and omitted extra
 * phones are cleared.
 */
const rule: Fields<Required<StockAlertRule>> = {
  threshold: withMessage('请输入告警阈值', integer(1)),
  enabled: optional(flag, 1),
  smsEnabled: optional(flag, 1),
  extraPhones: optional(text(200), ''),
}

function scanNow({ scope, query }: Call) {
  if (!alertRule(scope).enabled) return { tip: '告警未启用，未扫描' }
  const newAlerts = scan(scope, Number(query.scenicId) || undefined)
  return { tip: `已扫描未来 ${SCANNED_DAYS} 天，新增 ${newAlerts} 条低库存告警` }
}

/**
 * Sends even when SMS is switched off in the rule, because that switch is tested only for new
 * alerts.
 */
function resend(call: Call): void {
  if (!notify(call.scope, recordFrom(alerts, call)))
    refuse('没有可接收短信的手机号，请先填写「额外手机号」，或为景区管理员登记手机号')
}

/**
 * Scans on each call, without the one-minute limit. While alerts are off it still shows the
 * existing ones, whereas polling returns none.
 */
function list(call: Call) {
  scan(call.scope)
  return alertViews(call, ({ ack }) => call.query.onlyPending !== '1' || !ack)
}

/** Polled by every management console. It also starts the scan, at most once a minute. */
function pending(call: Call) {
  if (!alertRule(call.scope).enabled) return []
  if (call.scope.now() - lastScan(call.scope).at >= SCAN_EVERY_MS) scan(call.scope)
  return alertViews(call, (alert) => !alert.ack && (call.query.urgentOnly !== '1' || isUrgent(alert)))
}

export const stockAlertArea: Area = {
  ...allow(['menu:ticket:stock', 'menu:ticket'], {
    'GET /api/v1/stock/alert/rule': ({ scope }) => alertRule(scope),
    'GET /api/v1/stock/alert/list': list,
    'GET /api/v1/stock/alert/pending': pending,
  }),
  ...allow(['stock:quota:edit', 'ticket:type:edit'], {
    'POST /api/v1/stock/alert/rule': ({ scope, read }) => {
      Object.assign(alertRule(scope), read(rule))
    },
    'POST /api/v1/stock/alert/scan': scanNow,
    'POST /api/v1/stock/alert/ack': (call) => {
      // Acknowledging hides the alert from the pending views but doesn't remove it. Later scans
      // change only `leftQty`, so the mark lasts until the alert ends.
      recordFrom(alerts, call).ack = true
    },
    'POST /api/v1/stock/alert/resend': resend,
  }),
}
