import { records, type Scope } from '../core/world'

export interface StaffRecord {
  id: number
  /** Repair orders refer to the repairer by this number. */
  staffNo: string
  name: string
  duty?: string
  phone: string
  remark?: string
  status: 0 | 1
}

export const repairStaff = records<StaffRecord>(
  'id',
  () =>
    [
      { name: '石敢当', duty: '设备检修工程师', phone: '13900010010', remark: '闸机与自助机，白班' },
      { name: '罗半山', duty: '弱电技术员', phone: '13900010021', remark: '网络与摄像头' },
      { name: '秦听泉', duty: '机修技师', phone: '13900010022', remark: '打印机与读卡设备，周末值班' },
    ].map((person, index) => ({ ...person, staffNo: `JX00${index + 1}`, status: 1 })),
  '检修人员不存在或已删除',
)

export const memberWithPhone = (scope: Scope, phone?: string): StaffRecord | undefined =>
  repairStaff(scope).where((member) => member.phone === phone)[0]

/**
 * The employed repairer who is responsible for a device. The name counts first, because phone numbers change. Of
 * several repairers with that name, the one with the phone number is meant.
 */
export function repairerOf(
  scope: Scope,
  { maintainer, maintainerPhone }: { maintainer?: string; maintainerPhone?: string },
): StaffRecord | undefined {
  const active = repairStaff(scope).where(({ status }) => status === 1)
  const sameName = active.filter(({ name }) => name === maintainer)
  const hasPhone = ({ phone }: StaffRecord) => !!phone && phone === maintainerPhone
  return sameName.find(hasPhone) ?? sameName[0] ?? active.find(hasPhone)
}
