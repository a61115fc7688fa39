/*
 * Defines the drive buddy form, its checks and its conversion to a request. `problemOf` returns
 * the first problem and lets an empty phone number pass; `writeOf` then trims the required texts
 * and settles the budget.
 */
import type { Yuan } from '@/core/lib/money'
import { MOBILE_PATTERN } from '@/core/records/common'
import type { DriveBuddyWrite } from '@/core/records/ec/drive'
import type { Problems } from '@/visitor/ui'

/** The budget is '' while its field is empty. */
export type DriveBuddyForm = Omit<Required<DriveBuddyWrite>, 'budgetYuan'> & { budgetYuan: Yuan | '' }

export const emptyForm = (): DriveBuddyForm => ({
  title: '',
  destName: '',
  meetPoint: '',
  goDate: '',
  days: 1,
  expectNum: 2,
  budgetYuan: 0,
  contactPhone: '',
  content: '',
})

export function problemOf({ title, destName, contactPhone }: DriveBuddyForm): Problems | undefined {
  if (!title.trim()) return { title: '请填写标题与目的地' }
  if (!destName.trim()) return { destName: '请填写标题与目的地' }
  if (contactPhone && !MOBILE_PATTERN.test(contactPhone)) return { contactPhone: '请填写正确的手机号' }
}

/**
 * The budget is never negative or empty in the request: '' and -5 both become 0, and 200 stays
 * 200.
 */
export const writeOf = (form: DriveBuddyForm): DriveBuddyWrite => ({
  ...form,
  title: form.title.trim(),
  destName: form.destName.trim(),
  budgetYuan: Math.max(0, Number(form.budgetYuan) || 0),
})
