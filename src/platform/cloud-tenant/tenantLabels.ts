/*
 * Provides the tags, texts and colours that present a tenant record in the user interface.
 */
import { NO_VALUE } from '@/core/lib/money'
import { TENANT_STATUS, type TenantRecord } from '@/core/records/tenants'
import type { StatusTable, TagType } from '@/core/ui/statusTable'

export const TENANT_TAGS = {
  0: { text: TENANT_STATUS[0], type: 'success' },
  1: { text: TENANT_STATUS[1], type: 'danger' },
} as const satisfies StatusTable

/** Colours only, because the service sends the texts. */
export const COMMERCE_TAGS = { 1: { type: 'success' }, 2: { type: 'warning' } } as const satisfies StatusTable

/**
 * A count that is undefined is shown as 0.
 */
export const sizesOf = ({ userCount = 0, deviceCount = 0, moduleCount = 0 }: TenantRecord): string[] => [
  `账号 ${userCount}`,
  `设备 ${deviceCount}`,
  `模块 ${moduleCount}`,
]

/**
 * `||` also replaces an empty date, whereas `??` keeps a 0, so a contract on its last day shows 0
 * and not the placeholder.
 */
export const termOf = ({ expireDate, daysLeft }: TenantRecord): string =>
  `${expireDate || NO_VALUE}（剩 ${daysLeft ?? NO_VALUE} 天）`

/** Highlights contracts that end soon or have ended. */
export function termTone(daysLeft: number): TagType {
  // Negative numbers, for contracts that have ended, belong here too.
  if (daysLeft <= 30) return 'danger'
  return daysLeft <= 90 ? 'warning' : 'success'
}
