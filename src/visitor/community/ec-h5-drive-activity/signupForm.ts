import type { Id } from '@/core/records/common'
import { COMPANION_RELATIONS, type DriveCompanion, type DriveSignupWrite } from '@/core/records/ec/drive'
import type { Problems } from '@/visitor/ui'
import { isMobile } from '../shared/drive/signup'

export interface SignupForm extends Required<
  Omit<DriveSignupWrite, 'activityId' | 'needCarPool' | 'foodPref'>
> {
  needCarPool: boolean
  food: string[]
}

export const MOST_COMPANIONS = 20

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

/** Rows without a name are left out, whatever else stands in them. */
export const namedCompanions = ({ companions }: Pick<SignupForm, 'companions'>): DriveCompanion[] =>
  companions.filter(({ name }) => name.trim())

const NO_WISH = '无特殊要求'
export const FOOD_PREFERENCES = ['不吃辣', '素食', '海鲜过敏', '不吃羊肉', '儿童餐', NO_WISH]

/** The tags after one was pressed; the last one excludes all others. */
export function withFood(chosen: string[], pressed: string): string[] {
  if (pressed === NO_WISH) return [NO_WISH]
  const wishes = chosen.filter((tag) => tag !== NO_WISH && tag !== pressed)
  return chosen.includes(pressed) ? wishes : [...wishes, pressed]
}

export function signupProblem(form: SignupForm): Problems | undefined {
  const contact = '请填写联系人姓名与正确的手机号'
  if (!form.contactName.trim()) return { contactName: contact }
  if (!isMobile(form.contactPhone)) return { contactPhone: contact }
  const idCard = idCardOf(form)
  if (idCard && !/^(\d{15}|\d{17}[\dX])$/.test(idCard)) return { idCard: '身份证号应为 15 位或 18 位' }
  if (form.emergencyPhone && !isMobile(form.emergencyPhone))
    return { emergencyPhone: '紧急联系人电话格式不正确' }
  const wrong = namedCompanions(form).find(({ phone }) => phone && !isMobile(phone))
  if (wrong)
    return { [`companion ${form.companions.indexOf(wrong)}`]: `随行人员「${wrong.name}」的电话格式不正确` }
}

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
