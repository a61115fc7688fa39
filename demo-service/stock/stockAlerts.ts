import type { StockAlert, StockAlertRule } from '../../src/core/records/stock'
import { users } from '../accounts/users'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { flag, optional, saying, text, whole, type Fields } from '../core/input'
import { named } from '../core/kept'
import { refuse } from '../core/refusal'
import { maskPhone } from '../core/visitors'
import { records, remembered, type Scope } from '../core/world'
import { ticketTypes } from '../tickets/ticketTypes'
import { quotaOf } from './quotas'

const SCAN_EVERY_MS = 60_000
const SCANNED_DAYS = 7
/** What is left of the threshold when an alert can't wait. */
const URGENT_SHARE = 0.2

interface AlertRecord extends Omit<StockAlert, 'levelDesc' | 'receivers'> {
  scenicId: number
  ticketTypeId: number
}

const alerts = records<AlertRecord>('id', undefined, '告警不存在')

const alertRule = remembered<Required<StockAlertRule>>(() => ({
  threshold: 500,
  enabled: 1,
  smsEnabled: 1,
  extraPhones: '',
}))

const lastScan = remembered((scope) => ({ at: scope.now() }))

function receivers(scope: Scope): string[] {
  const managers = users(scope).where(
    ({ tenantId, roleCode, status }) =>
      tenantId === scope.tenantId && roleCode === 'SCENIC_ADMIN' && status === 1,
  )
  const extra = alertRule(scope).extraPhones.split(/[,，\s]+/)
  return [...managers.map(({ phone }) => phone), ...extra].filter(Boolean)
}

/** Says whether there was anybody to tell. */
function notify(scope: Scope, alert: AlertRecord): boolean {
  const phones = receivers(scope)
  for (const phone of phones)
    scope.world.tell(`短信 → ${phone}：「${alert.ticketTypeName}」${alert.date} 余票 ${alert.leftQty} 张`)
  alert.notified ||= phones.length > 0
  return phones.length > 0
}

/** Nobody can come any more, or buy. */
const isObsolete = (scope: Scope, { date, ticketTypeId }: AlertRecord) =>
  date < scope.day() || ticketTypes(scope).find(ticketTypeId)?.status !== 1

/** Looks through the next days, of one scenic area or all; says how many have newly run low. Raised stock, or a lower threshold, ends an alert. */
function scan(scope: Scope, only?: number): number {
  lastScan(scope).at = scope.now()
  for (const { id } of alerts(scope).where((alert) => isObsolete(scope, alert))) alerts(scope).remove(id)
  const { threshold, enabled, smsEnabled } = alertRule(scope)
  if (!enabled) return 0
  let news = 0
  const types = ticketTypes(scope).where((type) => type.status === 1 && (!only || type.scenicId === only))
  for (const { ticketTypeId, scenicId, name } of types) {
    for (let offset = 0; offset < SCANNED_DAYS; offset++) {
      const date = scope.day(offset)
      const { total, left } = quotaOf(scope, { scenicId, ticketTypeId, date })
      const [known] = alerts(scope).where((one) => one.ticketTypeId === ticketTypeId && one.date === date)
      if (known && left >= Math.min(threshold, known.threshold)) alerts(scope).remove(known.id)
      else if (known) known.leftQty = left
      else if (total > 0 && left < threshold) {
        const fields = { scenicId, ticketTypeId, ticketTypeName: name, date, leftQty: left, threshold }
        const alert = alerts(scope).add({ ...fields, notified: false, ack: false })
        if (smsEnabled) notify(scope, alert)
        news++
      }
    }
  }
  return news
}

const isUrgent = ({ leftQty, threshold }: AlertRecord) => leftQty <= threshold * URGENT_SHARE

function listed({ scope, query }: Call, only: (alert: AlertRecord) => boolean): StockAlert[] {
  const phones = receivers(scope).map(maskPhone).join('、')
  return alerts(scope)
    .where((alert) => (!query.scenicId || alert.scenicId === Number(query.scenicId)) && only(alert))
    .sort((a, b) => a.date.localeCompare(b.date))
    .map((alert) => ({
      ...alert,
      levelDesc: alert.leftQty <= 0 ? '已售罄' : isUrgent(alert) ? '紧急' : '偏低',
      receivers: phones,
    }))
}

const rule: Fields<Required<StockAlertRule>> = {
  threshold: saying('请输入告警阈值', whole(1)),
  enabled: optional(flag, 1),
  smsEnabled: optional(flag, 1),
  extraPhones: optional(text(200), ''),
}

function scanNow({ scope, query }: Call) {
  if (!alertRule(scope).enabled) return { tip: '告警未启用，未扫描' }
  const news = scan(scope, Number(query.scenicId) || undefined)
  return { tip: `已扫描未来 ${SCANNED_DAYS} 天，新增 ${news} 条低库存告警` }
}

function resend(call: Call): void {
  if (!notify(call.scope, named(alerts, call)))
    refuse('没有可接收短信的手机号，请先填写「额外手机号」，或为景区管理员登记手机号')
}

function list(call: Call) {
  scan(call.scope)
  return listed(call, ({ ack }) => call.query.onlyPending !== '1' || !ack)
}

/** Polled by every management console, so the scan runs behind it, in its turn. */
function pending(call: Call) {
  if (!alertRule(call.scope).enabled) return []
  if (call.scope.now() - lastScan(call.scope).at >= SCAN_EVERY_MS) scan(call.scope)
  return listed(call, (alert) => !alert.ack && (call.query.urgentOnly !== '1' || isUrgent(alert)))
}

export const stockAlertArea: Area = {
  ...allow(['menu:ticket:stock', 'menu:ticket'], {
    'GET /api/v1/stock/alert/rule': ({ scope }) => alertRule(scope),
    'GET /api/v1/stock/alert/list': list,
    'GET /api/v1/stock/alert/pending': pending,
  }),
  ...allow(['stock:quota:edit', 'ticket:type:edit'], {
    'POST /api/v1/stock/alert/rule': ({ scope, read }) => void Object.assign(alertRule(scope), read(rule)),
    'POST /api/v1/stock/alert/scan': scanNow,
    'POST /api/v1/stock/alert/ack': (call) => void (named(alerts, call).ack = true),
    'POST /api/v1/stock/alert/resend': resend,
  }),
}
