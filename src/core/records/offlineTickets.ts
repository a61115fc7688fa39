import type { Cents } from '@/core/lib/money'
import type { Id } from './common'
import type { VerifyRequest } from './checks'
import type { OrderCert } from './orders'

/** The longest texts of a record that the service takes: a scanned web address can be of any length. */
export const LONGEST = { ticketNo: 300, certNo: 40, phone: 20, name: 40 } as const

/** A ticket that a handheld may have to check without a network. */
export interface OfflineTicket {
  ticketNo: string
  /** What the QR code on its paper says. */
  qrcode?: string
  /** The holder's ID number. */
  certNo?: string
  phone?: string
  ticketTypeName?: string
  /** Missing counts as 0. */
  usedCount?: number
  /** Missing counts as 1. */
  maxUseCount?: number
  /** The day of its last use: one for several days opens the gate once on each. */
  usedOn?: string
  /** The days on which it opens the gate; without them, any. */
  validFrom?: string
  validTo?: string
}

/** How many tickets of a type a handheld may sell without a network today. */
export interface OfflineQuota {
  ticketTypeId: Id
  totalQty?: number
  usedQty?: number
}

interface OfflineTxBase {
  /** The service knows the record by it, so that an upload sent twice is booked once. */
  clientTxId: string
  /** UTC, like "2027-01-31 09:05:00". */
  occurredAt: string
  /** Whose it is, and whose cash: somebody else may upload it. */
  userId?: number | null
  ticketNo: string
  /** As typed or read; a check that found its ticket names that alone. */
  certNo?: string
  phone?: string
}

export interface OfflineSale extends OfflineTxBase {
  txType: 'SELL'
  ticketTypeId: Id
  qty: number
  /** The one holder of all tickets. */
  certs: OrderCert[]
  /** The cash that was taken. */
  amountCent: Cents
}

export interface OfflineCheck extends OfflineTxBase {
  txType: 'CHECK'
  method: Extract<VerifyRequest['method'], 'qrcode' | 'idcard' | 'phone'>
  /** Whether a good ticket stood in the machine's own list. With "MISS" nobody was let in or turned away. */
  matchResult: 'HIT' | 'MISS'
}

/** What a handheld did without a network, as it is kept and sent. */
export type OfflineTx = OfflineSale | OfflineCheck

export interface OfflineUploadReply {
  /** Booked now, known from an earlier upload, and left for the office to decide. */
  accepted: number
  duplicated: number
  pending: number
}

/** A record that the service didn't book by itself. */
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
  /** Adds to what was given before, instead of taking its place. */
  add: boolean
}
