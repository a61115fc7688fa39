import { memberAccountApi } from '@/core/api/memberAccounts'
import { pageRows } from '@/core/lib/paging'
import type { LedgerType, MemberLedgerEntry } from '@/core/records/memberAccounts'

const ENTRY_COUNT = 100

/** The latest entries in a member's account. They show whether a payment without a response was booked. */
export const latestEntries = async (
  userId: number,
  bizType: LedgerType | '' = '',
): Promise<MemberLedgerEntry[]> =>
  pageRows(await memberAccountApi.ledger({ userId, bizType, pageNo: 1, pageSize: ENTRY_COUNT }))

/** Whether the latest entries contain the one with this business number. */
export const isBooked = async (userId: number, number: string): Promise<boolean> =>
  (await latestEntries(userId)).some(({ bizNo }) => bizNo === number)
