/*
 * Defines the fields of the quick signup form, their initial values and their check. The check
 * stops at the first problem, so an empty phone number is reported as missing and not as
 * malformed.
 */
import type { DriveSignupWrite } from '@/core/records/ec/drive'
import type { Problems } from '@/visitor/ui'
import { isMobileNumber } from '../shared/drive/signup'

export type QuickForm = Required<
  Pick<DriveSignupWrite, 'contactName' | 'contactPhone' | 'peopleCount' | 'carCount' | 'carPlate' | 'remark'>
>

export const emptyQuickForm = (): QuickForm => ({
  contactName: '',
  contactPhone: '',
  peopleCount: 1,
  carCount: 1,
  carPlate: '',
  remark: '',
})

export function quickProblem({ contactName, contactPhone }: QuickForm): Problems | undefined {
  if (!contactName) return { contactName: '请填写联系人与联系电话' }
  if (!contactPhone) return { contactPhone: '请填写联系人与联系电话' }
  if (!isMobileNumber(contactPhone)) return { contactPhone: '请填写正确的手机号' }
}
