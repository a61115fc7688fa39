import { formatDateTime } from '../../src/core/lib/dates'
import { yuanOf } from '../../src/core/lib/money'
import { COUNTER } from '../accounts/roles'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { cents, optional, saying, text } from '../core/input'
import { once } from '../core/once'
import { refuse } from '../core/refusal'
import { openShiftOf, shifts, summaryOf } from './shiftBook'
import { shiftNoOf } from './shiftNumbers'

const ALREADY_OPEN = 3208

const opening = {
  cashCent: saying('请输入正确的备用金', optional(cents, 0)),
  remark: optional(text(200)),
}

function open({ scope, user, read }: Call) {
  const { cashCent: floatCent, remark } = read(opening)
  const { userId, realName: operatorName } = user
  if (openShiftOf(scope, userId)) refuse('已有未交班的班次，请先交班', ALREADY_OPEN)
  const first = shiftNoOf(userId, scope.day())
  let shiftNo = first
  for (let turn = 2; shifts(scope).find(shiftNo); turn++) shiftNo = `${first}-${turn}`
  const beginTime = scope.now()
  return summaryOf(scope, shifts(scope).add({ shiftNo, userId, operatorName, beginTime, floatCent, remark }))
}

const handover = {
  handoverCent: saying('请输入正确的实交现金', optional(cents, 0)),
  remark: optional(text(200)),
}

function close({ scope, user, read }: Call) {
  const { handoverCent, remark } = read(handover)
  const shift = openShiftOf(scope, user.userId) ?? refuse('当前没有未交班的班次')
  const { cashCent, saleAmountCent } = summaryOf(scope, shift)
  const diffCent = handoverCent - cashCent
  Object.assign(shift, { endTime: scope.now(), handoverCent, diffCent, remark: remark ?? shift.remark })
  const verdict = diffCent
    ? `${diffCent > 0 ? '长款' : '短款'} ${yuanOf(Math.abs(diffCent))} 元，请核对原因`
    : '账实相符'
  return { tip: `交班完成，${verdict}`, saleAmountCent, diffCent }
}

function current({ scope, user }: Call) {
  const shift = openShiftOf(scope, user.userId)
  return shift ? summaryOf(scope, shift) : { onDuty: false, tip: '当前未开班，开班后才能售票' }
}

/** Sellers see their own shifts; who may see the office's list sees all. */
const history = ({ scope, user, may, query }: Call) =>
  shifts(scope)
    .where(
      (shift) =>
        (may('menu:ticket:shift') || shift.userId === user.userId) &&
        (!query.date || formatDateTime(shift.beginTime).startsWith(query.date)),
    )
    .sort((a, b) => b.beginTime - a.beginTime)
    .slice(0, 60)
    .map((shift) => summaryOf(scope, shift))

export const shiftArea: Area = allow([...COUNTER, 'menu:ticket:shift'], {
  'POST /api/v1/shift/open': once(open),
  'POST /api/v1/shift/close': once(close),
  'GET /api/v1/shift/current': current,
  'GET /api/v1/shift/history': history,
})
