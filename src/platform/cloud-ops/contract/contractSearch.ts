import type { ContractRecord } from '@/core/records/contracts'

const SEARCHED = [
  ...(['contractNo', 'projectName', 'tenantName', 'partyA', 'partyB'] as const),
  ...(['partyAContact', 'partyBContact'] as const),
]

const plain = (text: string) => text.trim().toLowerCase()

/** Whether all that a text finds was among what another one has found already. */
export const isWithin = (text: string, found: string): boolean => plain(text).includes(plain(found))

/** Whether a contract's names hold the text; neither phones nor dates are looked at. */
export function foundIn(contract: ContractRecord, keyword: string): boolean {
  const wanted = plain(keyword)
  return !wanted || SEARCHED.some((name) => contract[name]?.toLowerCase().includes(wanted))
}
