import { NO_VALUE } from '@/core/lib/money'
import type { PackagePlan, PackageQuota } from '@/core/records/ec/platform'

type Parsed = { value: unknown } | undefined

function parseJson(text: string): Parsed {
  try {
    return { value: JSON.parse(text) }
  } catch {
    return undefined
  }
}

const isObject = (value: unknown): value is PackageQuota =>
  !!value && typeof value === 'object' && !Array.isArray(value)

const valueText = (value: unknown) =>
  typeof value === 'string' ? value : (JSON.stringify(value) ?? NO_VALUE)

/** One line for the list of plans, such as "account 50 · device 20". */
export function quotaLine(quota: PackagePlan['quota']): string {
  if (!quota) return NO_VALUE
  const parsed = typeof quota === 'string' ? parseJson(quota) : { value: quota }
  if (!parsed) return quota as string
  if (!isObject(parsed.value)) return valueText(parsed.value)
  const items = Object.entries(parsed.value).map(([item, limit]) => `${item} ${valueText(limit)}`)
  return items.join(' · ') || NO_VALUE
}

/** Text for the form field. */
export function quotaText(quota: PackagePlan['quota']): string {
  if (typeof quota === 'string') return quota
  // A limit that the service returned as null arrives as undefined, which JSON would leave out.
  return quota ? JSON.stringify(quota, (_, value) => value ?? null, 2) : ''
}

/** Returns the problem of a typed quota. An empty one is allowed. */
export function quotaProblem(text: string): string | undefined {
  if (!text) return undefined
  const parsed = parseJson(text)
  if (!parsed) return '配额不是合法 JSON'
  return isObject(parsed.value) ? undefined : '配额必须是 JSON 对象'
}

/** Converts a quota text that was checked before. */
export const quotaOf = (text: string): PackageQuota | null => (text ? JSON.parse(text) : null)
