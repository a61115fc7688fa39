import { NO_VALUE } from '@/core/lib/money'
import type { PackagePlan, PackageQuota } from '@/core/records/ec/platform'

type Parsed = { value: unknown } | undefined

function parsed(text: string): Parsed {
  try {
    return { value: JSON.parse(text) }
  } catch {
    return undefined
  }
}

const isObject = (value: unknown): value is PackageQuota =>
  !!value && typeof value === 'object' && !Array.isArray(value)

const wordOf = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value))

/** As a line of the plans' list: "account 50 · device 20". */
export function quotaLine(quota: PackagePlan['quota']): string {
  if (!quota) return NO_VALUE
  const read = typeof quota === 'string' ? parsed(quota) : { value: quota }
  if (!read) return quota as string
  if (!isObject(read.value)) return wordOf(read.value)
  const items = Object.entries(read.value).map(([item, limit]) => `${item} ${wordOf(limit)}`)
  return items.join(' · ') || NO_VALUE
}

/** As the form's text. */
export const quotaText = (quota: PackagePlan['quota']): string =>
  typeof quota === 'string' ? quota : quota ? JSON.stringify(quota, null, 2) : ''

/** What is wrong with a typed quota; nothing for an empty one. */
export function quotaProblem(text: string): string | undefined {
  if (!text) return undefined
  const read = parsed(text)
  if (!read) return '配额不是合法 JSON'
  return isObject(read.value) ? undefined : '配额必须是 JSON 对象'
}

/** A typed quota without a problem. */
export const quotaOf = (text: string): PackageQuota | null => (text ? JSON.parse(text) : null)
