import type { Cents } from '@/core/lib/money'
import type { Id } from './common'
import type { VerifyRequest } from './checks'
import type { OrderCert } from './orders'

/** Maximum lengths of texts that the service accepts. A scanned code can be longer. */
export const MAX_LENGTHS = { ticketNo: 300, certNo: 40, phone: 20, name: 40 } as const

/** A ticket that a handheld can check offline. */
export interface OfflineTicket {
  ticketNo: string
  /** Content of the ticket's QR code. */
  qrcode?: string
  /** The holder's ID number. */
  certNo?: string
  phone?: string
  ticketTypeName?: string
  /** Uses so far; 0 if missing. */
  usedCount?: number
  /** Allowed uses; 1 if missing. */
  maxUseCount?: number
  /** Day of the last use. A ticket for several days can be used once a day. */
  usedOn?: string
  /** First and last valid day; without them, every day is valid. */
  validFrom?: string
  validTo?: string
}

/** How many tickets of a type a handheld may sell offline today. */
export interface OfflineQuota {
  ticketTypeId: Id
  totalQty?: number
  usedQty?: number
}

interface OfflineTxBase {
  /** Unique id, so that a record that is uploaded twice is booked only once. */
  clientTxId: string
  /** In UTC, like "2027-01-31 09:05:00". */
  occurredAt: string
  /** The user who made the sale or check; another user may upload it. */
  userId?: number | null
  ticketNo: string
  /** As typed or scanned. Missing if a check found the ticket: `ticketNo` is then enough. */
  certNo?: string
  phone?: string
}

export interface OfflineSale extends OfflineTxBase {
  txType: 'SELL'
  ticketTypeId: Id
  qty: number
  /** One holder for all tickets. */
  certs: OrderCert[]
  /** Cash that the seller received. */
  amountCent: Cents
}

export interface OfflineCheck extends OfflineTxBase {
  txType: 'CHECK'
  method: Extract<VerifyRequest['method'], 'qrcode' | 'idcard' | 'phone'>
  /** "HIT" if the handheld's own list has a valid ticket. "MISS" if not: the check then decided nothing. */
  matchResult: 'HIT' | 'MISS'
}

/** An offline sale or check, as it is stored and uploaded. */
export type OfflineTx = OfflineSale | OfflineCheck

export interface OfflineUploadReply {
  /** Records that were booked now. */
  accepted: number
  /** Records that an earlier upload has already booked. */
  duplicated: number
  /** Records that the office has to decide. */
  pending: number
}

/** An uploaded record that the office has to decide. */
export type PendingOfflineTx = OfflineTx & { id: Id; rejectReason?: string }

export interface OfflineDecision {
  id: Id
  action: 'PASS' | 'REJECT'
  reason: string
}

export interface OfflineQuotaAssignRequest {
  deviceId: Id
  ticketTypeId: Id
  saleDate: string
  qty: number
  /** True adds `qty` to the existing quota; false replaces it. */
  add: boolean
}
