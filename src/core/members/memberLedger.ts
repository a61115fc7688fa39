import { memberAccountApi } from '@/core/api/memberAccounts'
import { pageRows } from '@/core/lib/paging'
import type { LedgerType, MemberLedgerEntry } from '@/core/records/memberAccounts'

const LATEST = 100

/** A member's latest entries, to find out whether something that got no answer was booked. */
export const latestEntries = async (
  userId: number,
  bizType: LedgerType | '' = '',
): Promise<MemberLedgerEntry[]> =>
  pageRows(await memberAccountApi.ledger({ userId, bizType, pageNo: 1, pageSize: LATEST }))

export const isBooked = async (userId: number, number: string): Promise<boolean> =>
  (await latestEntries(userId)).some(({ bizNo }) => bizNo === number)
