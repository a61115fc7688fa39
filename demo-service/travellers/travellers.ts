/*
 * Keeps the people a signed-in user books for, and tells whether a booking for them would be
 * accepted. The handlers for a user's own list work through one accessor bound to the call, after
 * a check that a user id sent along matches the session. Saving reads and checks the fields before
 * it touches the stored records. Records leave here in masked form, both for their owner and for
 * the administrators' page.
 */
import { formatDateTime } from '../../src/core/lib/dates'
import type { RealnameCheck, RealnameVisitor } from '../../src/core/records/travellers'
import { allow, signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { day, id, arrayOf, optional, integer } from '../core/input'
import { pageOf } from '../core/lists'
import { ownRecords } from '../core/ownRecords'
import { refuse, Refusal } from '../core/refusal'
import { maskId, maskName, maskPhone } from '../core/visitors'
import { checkBooking } from './realnameCheck'
import {
  ADULT_FROM,
  ageOf,
  checkTraveller,
  traveller,
  travellers,
  type SavedTraveller,
} from './travellerBook'

const ownTravellers = ownRecords(travellers)

/** Screens also send the user's id, which must be that of the signed-in user. */
function checkUser({ user, input }: Call): void {
  // A request without a user id passes, since the session decides whose records are used. Number()
  // lets the string "12" match user 12.
  if (input.userId && Number(input.userId) !== user.userId) refuse('只能管理自己的出行人')
}

/**
 * The age is worked out again for the current day, so a traveller stops being a minor without a
 * change to the record. Where ageOf gives no age, ADULT_FROM stands in and isMinor becomes 0.
 */
const masked = (one: SavedTraveller, { scope }: Call): RealnameVisitor => ({
  id: one.id,
  nameMask: maskName(one.name),
  certType: one.certType,
  certNoMask: maskId(one.certNo),
  phoneMask: maskPhone(one.phone),
  guardianMask: maskName(one.guardian),
  isMinor: (ageOf(one.certType, one.certNo, scope.day()) ?? ADULT_FROM) < ADULT_FROM ? 1 : 0,
  useCount: one.useCount,
  lastUseTime: one.lastUseTime ? formatDateTime(one.lastUseTime) : undefined,
})

function list(call: Call): RealnameVisitor[] {
  checkUser(call)
  return ownTravellers(call)
    .all()
    .map((one) => masked(one, call))
}

/** Returns the result of the check. A booking that isn't allowed is a normal response here, not an error. */
function verify(call: Call): RealnameCheck {
  try {
    const { qty, date, projectId } = call.read({ qty: integer(1, 10), date: day, projectId: optional(id) })
    const { passengers } = call.input
    // Without a projectId the purchase limit is not checked, and the message below tells the user
    // so.
    const checked = checkBooking(call, { qty, date, passengers, limited: !!projectId })
    return {
      pass: true,
      message: projectId ? '' : '未填写预约项目，不检查限购',
      visitorCount: checked.length,
    }
  } catch (error) {
    // Errors other than a Refusal are passed on, so a defect is not reported as a failed check.
    if (error instanceof Refusal) return { pass: false, message: error.message }
    throw error
  }
}

function save(call: Call): void {
  checkUser(call)
  const fields = call.read(traveller)
  checkTraveller(fields, call.scope.day())
  const travellerId = call.input.id
  // An id in the input means a change. Only a new record gets a useCount of 0 here.
  if (travellerId) ownTravellers(call).change(travellerId, fields)
  else ownTravellers(call).add({ ...fields, useCount: 0 })
}

function remove(call: Call): void {
  checkUser(call)
  ownTravellers(call).remove(call.input.id)
}

/** Counts how often travellers are booked. The administrators' list shows it. */
function countUse(call: Call): void {
  checkUser(call)
  for (const one of call.read({ visitorIds: arrayOf(id) }).visitorIds) {
    const used = ownTravellers(call).get(one)
    // Written straight onto the record that get returned; nothing is handed back to the store
    // afterwards.
    used.useCount += 1
    used.lastUseTime = call.scope.now()
  }
}

export const travellerArea: Area = {
  'GET /api/v1/realname/visitor/page': allow(
    'realname:book:manage',
    pageOf(travellers, { search: ['name', 'certNo'], view: masked }),
  ),
  ...signedIn({
    'POST /api/v1/realname/verify': verify,
    'GET /api/v1/realname/visitor/my': list,
    'POST /api/v1/realname/visitor/save': save,
    'POST /api/v1/realname/visitor/remove': remove,
    'POST /api/v1/realname/touch': countUse,
  }),
}
