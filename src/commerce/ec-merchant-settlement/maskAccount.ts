import { NO_VALUE } from '@/core/lib/money'

/** Enough of an account's number to know it by: the ends, and of a short one only the outermost characters. */
export function maskAccount(account: string | null | undefined): string {
  if (!account) return NO_VALUE
  if (account.length <= 4) return account
  const seen = account.length <= 8 ? 1 : 4
  return `${account.slice(0, seen)}****${account.slice(-seen)}`
}
