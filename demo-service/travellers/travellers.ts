import { formatDateTime } from '../../src/core/lib/dates'
import type { Area, Call } from '../core/call'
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

interface GivenTraveller {
  name?: string
  certType?: string
  certNo?: string
  guardian?: string
}

const plainCertNo = ({ certNo = '' }: GivenTraveller) => certNo.replace(/\s/g, '').toUpperCase()

/** The travellers of one booking: each on a certificate of their own. */
export function checkTravellers(travellers: GivenTraveller[], today: string): void {
  for (const traveller of travellers) checkTraveller(traveller, today)
  if (new Set(travellers.map(plainCertNo)).size < travellers.length)
    refuse('同一证件不能重复添加为多位出行人')
}

/** The checks that a client may make too; the service makes them again. */
function checkTraveller(traveller: GivenTraveller, today: string): void {
  const certNo = plainCertNo(traveller)
  const certType = traveller.certType || 'idcard'
  if (!traveller.name?.trim() || !certNo) refuse('请填写出行人的姓名与证件号')
  if (certType === 'idcard' && !isIdNumber(certNo)) refuse(`「${traveller.name}」的身份证号不正确，请核对`)
  const age = ageOf(certType, certNo, today)
  if (age !== undefined && age < ADULT_FROM && !traveller.guardian?.trim()) {
    refuse(`「${traveller.name}」未满 14 周岁，须填写监护人姓名`)
  }
}

const mine = ({ scope, user }: Call) => travellers(scope).where((one) => one.userId === user.userId)

const own = (call: Call, id: unknown) =>
  mine(call).find((one) => one.id === Number(id)) ?? refuse('出行人不存在')

/** A visitor is named by the token; a foreign user id is refused. */
function checkUser({ user, query }: Call, given: unknown = query.userId): void {
  if (given && Number(given) !== user.userId) refuse('只能管理自己的出行人')
}

export const travellerArea: Area = {
  'GET /api/v1/realname/visitor/my': (call) => {
    checkUser(call)
    return mine(call).map((one) => ({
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
  },

  'POST /api/v1/realname/visitor/save': (call) => {
    const body = call.body<Partial<SavedTraveller>>()
    checkUser(call, body.userId)
    checkTraveller(body, call.scope.day())
    const fields = {
      name: body.name!.trim(),
      certType: body.certType || 'idcard',
      certNo: plainCertNo(body),
      phone: body.phone ?? '',
      guardian: body.guardian ?? '',
    }
    if (body.id) Object.assign(own(call, body.id), fields)
    else travellers(call.scope).add({ ...fields, userId: call.user.userId, useCount: 0 })
  },

  'POST /api/v1/realname/visitor/remove': (call) => {
    const { userId, id } = call.body<{ userId?: number; id: number }>()
    checkUser(call, userId)
    travellers(call.scope).remove(own(call, id).id)
  },

  'POST /api/v1/realname/touch': (call) => {
    const { userId, visitorIds = [] } = call.body<{ userId?: number; visitorIds?: number[] }>()
    checkUser(call, userId)
    for (const id of visitorIds) {
      const traveller = own(call, id)
      traveller.useCount += 1
      traveller.lastUseTime = call.scope.now()
    }
  },
}
