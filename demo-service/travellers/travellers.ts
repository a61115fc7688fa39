import { formatDateTime } from '../../src/core/lib/dates'
import { CERT_TYPES } from '../../src/core/records/travellers'
import { signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { id, many, oneOf, optional, saying, text, type Fields } from '../core/input'
import { own } from '../core/own'
import { refuse } from '../core/refusal'
import { isIdNumber, maskId, maskName, maskPhone } from '../core/visitors'
import { records } from '../core/world'

const ADULT_FROM = 14

interface SavedTraveller {
  id: number
  userId: number
  name: string
  certType: string
  certNo: string
  phone: string
  guardian: string
  useCount: number
  lastUseTime?: number
}

/** The travellers that visitors keep. Nobody gets a full name or number back. */
const travellers = records<SavedTraveller>(
  'id',
  () => [
    {
      userId: 9,
      name: '叶初晴',
      certType: 'idcard',
      certNo: '330203199405120025',
      phone: '13900010009',
      guardian: '',
      useCount: 3,
    },
  ],
  '出行人不存在',
)

/** Age in whole years on a day, read from an ID number; undefined for anything else. */
function ageOf(certType: string, certNo: string, today: string): number | undefined {
  if (certType !== 'idcard' || !/^\d{17}[\dX]$/.test(certNo)) return undefined
  const birthday = certNo.slice(6, 14)
  const day = today.replace(/-/g, '')
  return Number(day.slice(0, 4)) - Number(birthday.slice(0, 4)) - (day.slice(4) < birthday.slice(4) ? 1 : 0)
}

/** A traveller as a screen gives one: blanks and small letters in the number don't count. */
export const traveller: Fields<Pick<SavedTraveller, 'name' | 'certType' | 'certNo' | 'phone' | 'guardian'>> =
  {
    name: saying('请填写出行人的姓名与证件号', text(40)),
    certType: optional(oneOf(CERT_TYPES), 'idcard'),
    certNo: (value, name, call) =>
      saying('请填写出行人的姓名与证件号', text(40))(value, name, call).replace(/\s/g, '').toUpperCase(),
    phone: optional(text(20), ''),
    guardian: optional(text(40), ''),
  }

export type GivenTraveller = Pick<SavedTraveller, keyof typeof traveller>

/** The travellers of one booking: each on a certificate of their own. */
export function checkTravellers(travellers: GivenTraveller[], today: string): void {
  for (const traveller of travellers) checkTraveller(traveller, today)
  if (new Set(travellers.map(({ certNo }) => certNo)).size < travellers.length)
    refuse('同一证件不能重复添加为多位出行人')
}

/** The checks that a client may make too; the service makes them again. */
function checkTraveller({ name, certType, certNo, guardian }: GivenTraveller, today: string): void {
  if (certType === 'idcard' && !isIdNumber(certNo)) refuse(`「${name}」的身份证号不正确，请核对`)
  const age = ageOf(certType, certNo, today)
  if (age !== undefined && age < ADULT_FROM && !guardian) {
    refuse(`「${name}」未满 14 周岁，须填写监护人姓名`)
  }
}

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
