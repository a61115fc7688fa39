import { formatDateTime } from '../../src/core/lib/dates'
import { signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { id, many } from '../core/input'
import { own } from '../core/own'
import { refuse } from '../core/refusal'
import { maskId, maskName, maskPhone } from '../core/visitors'
import { ADULT_FROM, ageOf, checkTraveller, traveller, travellers } from './travellerBook'

const mine = own(travellers)

/** Screens name the visitor beside the token; only the token's is answered, and another is refused. */
function checkUser({ user, input }: Call): void {
  if (input.userId && Number(input.userId) !== user.userId) refuse('只能管理自己的出行人')
}

function list(call: Call) {
  checkUser(call)
  return mine(call)
    .all()
    .map((one) => ({
      id: one.id,
      nameMask: maskName(one.name),
      certType: one.certType,
      certNoMask: maskId(one.certNo),
      phoneMask: maskPhone(one.phone),
      guardianMask: maskName(one.guardian),
      isMinor: (ageOf(one.certType, one.certNo, call.scope.day()) ?? ADULT_FROM) < ADULT_FROM ? 1 : 0,
      useCount: one.useCount,
      lastUseTime: one.lastUseTime && formatDateTime(one.lastUseTime),
    }))
}

function save(call: Call): void {
  checkUser(call)
  const fields = call.read(traveller)
  checkTraveller(fields, call.scope.day())
  const known = call.input.id
  if (known) mine(call).change(known, fields)
  else mine(call).add({ ...fields, useCount: 0 })
}

function remove(call: Call): void {
  checkUser(call)
  mine(call).remove(call.input.id)
}

/** Notes that travellers were booked for, so that the ones in use come first. */
function touch(call: Call): void {
  checkUser(call)
  for (const one of call.read({ visitorIds: many(id) }).visitorIds) {
    const used = mine(call).get(one)
    used.useCount += 1
    used.lastUseTime = call.scope.now()
  }
}

export const travellerArea: Area = signedIn({
  'GET /api/v1/realname/visitor/my': list,
  'POST /api/v1/realname/visitor/save': save,
  'POST /api/v1/realname/visitor/remove': remove,
  'POST /api/v1/realname/touch': touch,
})
