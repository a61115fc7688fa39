import type { ContractRecord } from '@/core/records/contracts'

const SEARCHED = [
  ...(['contractNo', 'projectName', 'tenantName', 'partyA', 'partyB'] as const),
  ...(['partyAContact', 'partyBContact'] as const),
]

/** Whether a contract's names hold the text; neither phones nor dates are looked at. */
export function foundIn(contract: ContractRecord, keyword: string): boolean {
  const wanted = keyword.trim().toLowerCase()
  return !wanted || SEARCHED.some((name) => contract[name]?.toLowerCase().includes(wanted))
}
