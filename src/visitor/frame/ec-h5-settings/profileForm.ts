/*
 * Converts a visitor's profile to the values of a form and back, and checks what was typed.
 * Missing values become empty texts, so that each field has something to bind to.
 */
import { splitDistrict } from '@/core/lib/districts'
import { MOBILE_PATTERN } from '@/core/records/common'
import {
  NICKNAME_PATTERN,
  NICKNAME_RULE,
  type ProfileWrite,
  type VisitorProfile,
} from '@/core/records/ec/visitors'
import type { Problems } from '@/visitor/ui'

/** Fills the form from a profile: the age becomes text, and the district is split into district and town. */
export const profileForm = (profile: Partial<VisitorProfile>) => ({
  nickname: profile.nickname ?? '',
  realName: profile.realName ?? '',
  gender: profile.gender ?? 0,
  age: String(profile.age ?? ''),
  interests: profile.interests ?? '',
  phone: profile.phone ?? '',
  region: {
    province: profile.province ?? '',
    city: profile.city ?? '',
    ...splitDistrict(profile.district ?? ''),
  },
  address: profile.address ?? '',
  intro: profile.intro ?? '',
})
/**
 * Derived from the function, so a field added there also becomes part of the form's type.
 */
export type ProfileForm = ReturnType<typeof profileForm>

/**
 * An empty age is sent as null, since `Number('')` would give 0. District and town are joined
 * again, as the profile stores them in one text.
 */
export function profileBody({ region, age, ...typed }: ProfileForm): ProfileWrite {
  const { province, city, district, town } = region
  return { ...typed, age: age.trim() ? Number(age) : null, province, city, district: district + town }
}

/**
 * Returns only the first problem, or undefined if there is none. Empty fields are allowed.
 */
export function profileProblems({ nickname, phone, age }: ProfileForm): Problems | undefined {
  if (nickname && !NICKNAME_PATTERN.test(nickname)) return { nickname: NICKNAME_RULE }
  if (phone && !MOBILE_PATTERN.test(phone)) return { phone: '请填写正确的 11 位手机号' }
  // The digits are tested first, because the range alone would let "3.5" pass.
  const isAge = /^\d+$/.test(age.trim()) && Number(age) >= 1 && Number(age) <= 120
  if (age.trim() && !isAge) return { age: '年龄需在 1~120 之间' }
}
