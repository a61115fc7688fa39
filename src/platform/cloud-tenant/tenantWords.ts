import { NO_VALUE } from '@/core/lib/money'
import { TENANT_STATUS, type TenantRecord } from '@/core/records/tenants'
import type { StatusTable, TagType } from '@/core/ui/statusTable'

export const TENANT_TAGS = {
  0: { text: TENANT_STATUS[0], type: 'success' },
  1: { text: TENANT_STATUS[1], type: 'danger' },
} as const satisfies StatusTable

/** The service has the words for the states of the commerce side. */
export const COMMERCE_TAGS = { 1: { type: 'success' }, 2: { type: 'warning' } } as const satisfies StatusTable

export const sizesOf = ({ userCount = 0, deviceCount = 0, moduleCount = 0 }: TenantRecord): string[] => [
  `账号 ${userCount}`,
  `设备 ${deviceCount}`,
  `模块 ${moduleCount}`,
]

export const termOf = ({ expireDate, daysLeft }: TenantRecord): string =>
  `${expireDate || NO_VALUE}（剩 ${daysLeft ?? NO_VALUE} 天）`

/** A term that ends soon should catch the eye, one that has ended as well. */
export const termTone = (daysLeft: number): TagType =>
  daysLeft <= 30 ? 'danger' : daysLeft <= 90 ? 'warning' : 'success'
