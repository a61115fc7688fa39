import type { OfflineTx } from '../../src/core/records/offlineTickets'
import { records } from '../core/world'

/** What a handheld did without a network, and what became of it here. */
export interface OfflineRecord {
  id: number
  tx: OfflineTx
  /** Why it can't be booked by anybody: what came was no whole record. */
  fault?: string
  state: 'BOOKED' | 'PENDING' | 'REJECTED'
  rejectReason?: string
  /** Milliseconds since 1970. */
  time: number
  /** 0 for a handheld that doesn't know which it is. */
  deviceId: number
  /** Who did it, and has the cash; whoever uploads it only brings it. */
  userId: number
}

export const offlineRecords = records<OfflineRecord>('id', undefined, '流水不存在或已处理')
