import type { Yuan } from '@/core/lib/money'
import { formatDate } from '@/core/lib/dates'
import { MOBILE_PATTERN } from '@/core/records/common'
import type { BuddyPostWrite, GenderLimit } from '@/core/records/ec/buddies'
import type { Problems } from '@/visitor/ui'

/** As it is typed: number fields hold a text while they are empty. */
export interface BuddyForm {
  title: string
  destName: string
  meetPoint: string
  longitude: string
  latitude: string
  goDate: string
  expectNum: number | ''
  days: number | ''
  budgetYuan: Yuan | ''
  genderLimit: GenderLimit
  content: string
  contactPhone: string
}

export const emptyForm = (): BuddyForm => ({
  title: '',
  destName: '',
  meetPoint: '',
  longitude: '',
  latitude: '',
  goDate: '',
  expectNum: 3,
  days: 1,
  budgetYuan: '',
  genderLimit: 'ANY',
  content: '',
  contactPhone: '',
})

const isBeyond = (degrees: string, most: number) => Math.abs(Number(degrees)) > most

/** The first thing that keeps the form from being sent. */
export function problemOf(form: BuddyForm): Problems | undefined {
  const { title, destName, longitude, latitude, contactPhone, goDate } = form
  const phone = contactPhone.trim()
  if (!title.trim()) return { title: '请填标题' }
  if (!destName.trim()) return { destName: '请填目的地 / 玩法' }
  if (isBeyond(longitude, 180)) return { longitude: '经度应在 -180 到 180 之间' }
  if (isBeyond(latitude, 90)) return { latitude: '纬度应在 -90 到 90 之间，是否与经度写反了' }
  if (phone && !MOBILE_PATTERN.test(phone)) return { contactPhone: '手机号格式不对' }
  if (goDate && goDate < formatDate()) return { goDate: '出发日期不能早于今天' }
}

const within = (value: number | '', most: number) => Math.min(most, Math.max(1, Number(value) || 1))

/** Without both numbers there is no place; 0 is what is left of a text that isn't a number. */
function placeOf({ longitude, latitude }: BuddyForm) {
  const place = { longitude: Number(longitude), latitude: Number(latitude) }
  return Object.values(place).every((degrees) => Number.isFinite(degrees) && degrees) ? place : {}
}

export function writeOf(form: BuddyForm): BuddyPostWrite {
  const said = (text: string) => text.trim() || undefined
  return {
    title: form.title.trim(),
    destName: form.destName.trim(),
    meetPoint: said(form.meetPoint),
    expectNum: within(form.expectNum, 50),
    days: within(form.days, 30),
    genderLimit: form.genderLimit,
    content: said(form.content),
    contactPhone: said(form.contactPhone),
    goDate: form.goDate || undefined,
    budgetYuan: Number(form.budgetYuan) > 0 ? Number(form.budgetYuan) : undefined,
    ...placeOf(form),
  }
}
