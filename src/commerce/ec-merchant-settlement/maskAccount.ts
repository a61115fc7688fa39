import { NO_VALUE } from '@/core/lib/money'

/**
 * Shows 4 characters at each end, or 1 if the number has at most 8. Numbers of up to 4 characters are not
 * masked.
 */
export function maskAccount(account: string | null | undefined): string {
  if (!account) return NO_VALUE
  if (account.length <= 4) return account
  const visible = account.length <= 8 ? 1 : 4
  return `${account.slice(0, visible)}****${account.slice(-visible)}`
}
