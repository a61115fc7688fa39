/*
 * Answers scans by passing them to check, and draws QR codes. verify reads the fields, looks up
 * the scanning device and adds its gate and whether it is a turnstile, because the answer can
 * depend on where the code is shown.
 */
import { COUNTER_ROLES } from '../accounts/roles'
import { allow, type Area } from '../core/access'
import { fileCall, FileReply, type Call } from '../core/call'
import { id, oneOf, optional, text, type Fields } from '../core/input'
import { qrPicture } from '../core/qrPicture'
import { devices } from '../devices/deviceBook'
import { DEVICE_KINDS } from '../devices/deviceKinds'
import { check } from './admission'
import type { CheckRequest, CheckResult } from './checkResult'

const TURNSTILES = [...DEVICE_KINDS.gate!.types, 'face']

/**
 * Leaves out gateId and atTurnstile, since verify derives them from the device and doesn't take
 * them from the caller.
 */
const request: Fields<Omit<CheckRequest, 'gateId' | 'atTurnstile'>> = {
  method: oneOf(['qrcode', 'idcard', 'card', 'ticketNo', 'phone'] as const),
  qrcode: optional(text(300)),
  idNo: optional(text(40)),
  cardNo: optional(text(40)),
  ticketNo: optional(text(40)),
  phone: optional(text(20)),
  deviceId: optional(id),
}

function verify(call: Call): CheckResult {
  const fields = call.read(request)
  const device = devices(call).find(fields.deviceId)
  return check(call, {
    ...fields,
    gateId: device?.gateId,
    atTurnstile: !!device && TURNSTILES.includes(device.type),
  })
}

function qrCode({ query }: Call): FileReply {
  // A missing, zero or non-numeric size becomes 320. Others are held within 80 to 1000, so 50
  // gives 80 and 5000 gives 1000.
  const size = Math.min(1000, Math.max(80, Number(query.size) || 320))
  return new FileReply(qrPicture(query.content ?? '', size), 'image/png')
}

export const checkArea: Area = {
  'POST /api/v1/check/verify': allow(COUNTER_ROLES, verify),
  'GET /api/v1/check/qrcode': allow(
    [...COUNTER_ROLES, 'menu:order:list', 'menu:order:refund'],
    fileCall(qrCode),
  ),
}
