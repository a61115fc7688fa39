import type { OfflineTx } from '../../src/core/records/offlineTickets'
import { records } from '../core/world'

/** A sale or check that a handheld made offline, and its state in the service. */
export interface OfflineRecord {
  id: number
  tx: OfflineTx
  /** Why the record can't be booked, not even with an approval: its content is invalid. */
  fault?: string
  state: 'BOOKED' | 'PENDING' | 'REJECTED'
  rejectReason?: string
  /** Milliseconds since 1970. */
  time: number
  /** 0 for a handheld that has no device selected. */
  deviceId: number
  /** The user who made the sale and has the cash, who isn't always the one who uploads it. */
  userId: number
}

export const offlineRecords = records<OfflineRecord>('id', undefined, '流水不存在或已处理')
