import type { ContractRecord } from '@/core/records/contracts'

const SEARCH_FIELDS = [
  'contractNo',
  'projectName',
  'tenantName',
  'partyA',
  'partyB',
  'partyAContact',
  'partyBContact',
] as const

const plain = (text: string) => text.trim().toLowerCase()

/** Whether a search text narrows the previous one, so that the loaded results are sufficient. */
export const narrowsSearch = (text: string, previous: string): boolean =>
  plain(text).includes(plain(previous))

/** Whether the keyword is in a number or name of the contract. Phone numbers and dates are not searched. */
export function matchesKeyword(contract: ContractRecord, keyword: string): boolean {
  const wanted = plain(keyword)
  return !wanted || SEARCH_FIELDS.some((name) => contract[name]?.toLowerCase().includes(wanted))
}
