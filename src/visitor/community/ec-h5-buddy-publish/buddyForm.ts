/*
 * Holds the rules for a buddy post between the input fields and the request. A form starts as
 * `emptyForm`, `problemOf` looks for the first thing the user has to correct, and `writeOf` turns
 * the typed values into the body to send. `writeOf` doesn't report problems: it clamps numbers and
 * drops what it can't use, so `problemOf` has to run first if the user is to hear of them.
 */
import type { Yuan } from '@/core/lib/money'
import { formatDate } from '@/core/lib/dates'
import { MOBILE_PATTERN } from '@/core/records/common'
import type { BuddyPostWrite, GenderLimit } from '@/core/records/ec/buddies'
import type { Problems } from '@/visitor/ui'

/** Number fields hold '' while they are empty. */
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

/**
 * Text that isn't a number gives NaN, which is never greater than `max`, so it passes here and
 * `coordinatesOf` drops it later. An empty field counts as 0 and passes too.
 */
const isBeyond = (degrees: string, max: number) => Math.abs(Number(degrees)) > max

/** The first invalid field, with its message. */
export function problemOf(form: BuddyForm): Problems | undefined {
  const { title, destName, longitude, latitude, contactPhone, goDate } = form
  const phone = contactPhone.trim()
  if (!title.trim()) return { title: '请填标题' }
  if (!destName.trim()) return { destName: '请填目的地 / 玩法' }
  if (isBeyond(longitude, 180)) return { longitude: '经度应在 -180 到 180 之间' }
  if (isBeyond(latitude, 90)) return { latitude: '纬度应在 -90 到 90 之间，是否与经度写反了' }
  if (phone && !MOBILE_PATTERN.test(phone)) return { contactPhone: '手机号格式不对' }
  // Compares text, which matches the order of dates as long as both have the year first and padded
  // months and days, such as 2027-03-10.
  if (goDate && goDate < formatDate()) return { goDate: '出发日期不能早于今天' }
}

/** Limits a number to the range from 1 to `max`. An empty field becomes 1. */
const limitTo = (max: number, value: number | '') => Math.min(max, Math.max(1, Number(value) || 1))

/** Returns both coordinates, or none. An empty field becomes 0, so 0 counts as missing. */
function coordinatesOf(form: BuddyForm): Pick<BuddyPostWrite, 'longitude' | 'latitude'> {
  const longitude = Number(form.longitude)
  const latitude = Number(form.latitude)
  const isMissing = (degrees: number) => !Number.isFinite(degrees) || degrees === 0
  return isMissing(longitude) || isMissing(latitude) ? {} : { longitude, latitude }
}

export function writeOf(form: BuddyForm): BuddyPostWrite {
  // Text of nothing but spaces becomes undefined, the same as an empty field.
  const optionalText = (text: string) => text.trim() || undefined
  // Numbers are pulled into range without a message: 80 people become 50, 45 days become 30, and 0
  // days become 1. A budget of 0 means none was given. The coordinates are spread in last, and add
  // no keys when either is missing.
  return {
    title: form.title.trim(),
    destName: form.destName.trim(),
    meetPoint: optionalText(form.meetPoint),
    expectNum: limitTo(50, form.expectNum),
    days: limitTo(30, form.days),
    genderLimit: form.genderLimit,
    content: optionalText(form.content),
    contactPhone: optionalText(form.contactPhone),
    goDate: form.goDate || undefined,
    budgetYuan: Number(form.budgetYuan) > 0 ? Number(form.budgetYuan) : undefined,
    ...coordinatesOf(form),
  }
}
