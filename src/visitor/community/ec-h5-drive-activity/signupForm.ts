/*
 * Contains the rules of the drive signup form: its empty state, its checks and the conversion to
 * the request. The form keeps values as the inputs need them, with a boolean and a list of tags,
 * and `writeOf` turns these into the 0 or 1 and the joined text of the request. `signupProblem`
 * and `writeOf` share `idCardOf` and `namedCompanions`, so what is checked is also what is sent.
 */
import type { Id } from '@/core/records/common'
import { COMPANION_RELATIONS, type DriveCompanion, type DriveSignupWrite } from '@/core/records/ec/drive'
import type { Problems } from '@/visitor/ui'
import { isMobileNumber } from '../shared/drive/signup'

/**
 * `Required` makes each field present, so inputs can bind to all of them; empty text stands for a
 * missing value until `writeOf`.
 */
export interface SignupForm extends Required<
  Omit<DriveSignupWrite, 'activityId' | 'needCarPool' | 'foodPref'>
> {
  needCarPool: boolean
  food: string[]
}

export const MAX_COMPANIONS = 20

export const emptyForm = (): SignupForm => ({
  contactName: '',
  contactPhone: '',
  idCard: '',
  peopleCount: 1,
  carCount: 1,
  carPlate: '',
  needCarPool: false,
  companions: [],
  emergencyContact: '',
  emergencyPhone: '',
  food: [],
  remark: '',
})

export const emptyCompanion = (): DriveCompanion => ({
  name: '',
  relation: COMPANION_RELATIONS[0],
  phone: '',
})

const idCardOf = ({ idCard }: SignupForm) => idCard.trim().toUpperCase()

/** Companions without a name are left out, even with other fields filled in. */
export const namedCompanions = ({ companions }: Pick<SignupForm, 'companions'>): DriveCompanion[] =>
  companions.filter(({ name }) => name.trim())

const NO_PREFERENCE = '无特殊要求'
export const FOOD_PREFERENCES = ['不吃辣', '素食', '海鲜过敏', '不吃羊肉', '儿童餐', NO_PREFERENCE]

/** Returns the selected tags after a click on one. "无特殊要求" excludes all others. */
export function toggleFood(selected: string[], clicked: string): string[] {
  // A repeated click on this tag keeps it selected. It goes away when another tag is chosen.
  if (clicked === NO_PREFERENCE) return [NO_PREFERENCE]
  const others = selected.filter((tag) => tag !== NO_PREFERENCE && tag !== clicked)
  return selected.includes(clicked) ? others : [...others, clicked]
}

export function signupProblem(form: SignupForm): Problems | undefined {
  const contactProblem = '请填写联系人姓名与正确的手机号'
  if (!form.contactName.trim()) return { contactName: contactProblem }
  if (!isMobileNumber(form.contactPhone)) return { contactPhone: contactProblem }
  const idCard = idCardOf(form)
  // Accepts 15 digits, or 17 digits followed by a digit or X. Only a capital X is needed, since
  // `idCardOf` has already converted the text.
  if (idCard && !/^(\d{15}|\d{17}[\dX])$/.test(idCard)) return { idCard: '身份证号应为 15 位或 18 位' }
  if (form.emergencyPhone && !isMobileNumber(form.emergencyPhone))
    return { emergencyPhone: '紧急联系人电话格式不正确' }
  const invalidCompanion = namedCompanions(form).find(({ phone }) => phone && !isMobileNumber(phone))
  if (invalidCompanion) {
    // The key needs the position in the full list, not in the filtered one. With an unnamed
    // companion first and an invalid one second, the key is "companion 1". `indexOf` finds it
    // because filtering keeps the same objects.
    const index = form.companions.indexOf(invalidCompanion)
    return { [`companion ${index}`]: `随行人员「${invalidCompanion.name}」的电话格式不正确` }
  }
}

/**
 * Empty optional fields become undefined and so disappear from the JSON. Companions are copied
 * before their names are trimmed, which leaves the form unchanged. Two food tags become one text
 * such as "不吃辣、素食".
 */
export const writeOf = (activityId: Id, form: SignupForm): DriveSignupWrite => ({
  activityId,
  contactName: form.contactName,
  contactPhone: form.contactPhone,
  idCard: idCardOf(form) || undefined,
  peopleCount: form.peopleCount,
  carCount: form.carCount,
  carPlate: form.carPlate || undefined,
  needCarPool: form.needCarPool ? 1 : 0,
  companions: namedCompanions(form).map((one) => ({ ...one, name: one.name.trim() })),
  emergencyContact: form.emergencyContact || undefined,
  emergencyPhone: form.emergencyPhone || undefined,
  foodPref: form.food.join('、') || undefined,
  remark: form.remark || undefined,
})
