/*
 * Takes in the sales and checks that handhelds made without a connection, and lets staff decide on
 * those that can't be booked at once. Uploaded content passes through `readTx`, which turns an
 * invalid entry into one with a `fault`, and then through `bookRecord`; a refusal there leaves the
 * record pending. `resolve` later runs the same booking as an approval, or rejects the record. In
 * the other direction, handhelds fetch the tickets of the coming days and their sales allowances.
 */
import { formatDate } from '../../src/core/lib/dates'
import {
  MAX_LENGTHS,
  type OfflineCheck,
  type OfflineSale,
  type OfflineTicket,
  type OfflineTx,
  type OfflineUploadReply,
} from '../../src/core/records/offlineTickets'
import { SELLER_ROLES } from '../accounts/roles'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import {
  cents,
  day,
  objectOf,
  id,
  idIn,
  arrayOf,
  matching,
  oneOf,
  optional,
  text,
  integer,
  yesNo,
  type Reader,
} from '../core/input'
import { asAdded, pageOf } from '../core/lists'
import { once } from '../core/once'
import { Refusal, refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { devices } from '../devices/deviceBook'
import { holder } from '../orders/holders'
import { lastDayOf } from '../orders/orderBook'
import { ticketCode } from '../orders/ticketSales'
import { ticketTypes } from '../tickets/ticketTypes'
import { assignAllowance, quotasToday } from './allowances'
import { bookRecord, ticketsOn } from './booking'
import { offlineRecords, type OfflineRecord } from './offlineRecords'

/** Large, because a handheld can be offline for days. */
const MAX_RECORDS = 20_000

/** A typed or scanned text. A long one is cut and not refused, because the cash for the sale was already taken. */
const truncatedText =
  (maxLength: number): Reader<string> =>
  (value) =>
    typeof value === 'string' ? value.trim().slice(0, maxLength) : ''

/** The user who made the record. Older versions of the handheld app don't send it. */
const optionalUserId: Reader<number | undefined> = (value) =>
  Number.isSafeInteger(value) ? Number(value) : undefined

/**
 * Strict for the id and the time, which identify and date a record, but lenient for what was typed
 * or scanned.
 */
const common = {
  clientTxId: text(80),
  occurredAt: matching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/),
  userId: optionalUserId,
  ticketNo: truncatedText(MAX_LENGTHS.ticketNo),
  certNo: truncatedText(MAX_LENGTHS.certNo),
  phone: truncatedText(MAX_LENGTHS.phone),
}
/**
 * `holder` supplies `certType`; its other readers are replaced with ones that cut long texts, so
 * that the sale can still be booked. At most one holder is taken, whatever `qty` is.
 */
const sale = objectOf<OfflineSale>({
  ...common,
  txType: oneOf(['SELL'] as const),
  ticketTypeId: id,
  qty: integer(1, 20),
  certs: arrayOf(
    objectOf({
      ...holder,
      name: truncatedText(MAX_LENGTHS.name),
      idNo: truncatedText(MAX_LENGTHS.certNo),
      phone: truncatedText(MAX_LENGTHS.phone),
    }),
    1,
  ),
  amountCent: cents,
})
const check = objectOf<OfflineCheck>({
  ...common,
  txType: oneOf(['CHECK'] as const),
  method: oneOf(['qrcode', 'idcard', 'phone'] as const),
  matchResult: oneOf(['HIT', 'MISS'] as const),
})

/** The fields that staff see of an invalid record. */
const invalidRecord = objectOf({
  ...common,
  clientTxId: truncatedText(80),
  occurredAt: truncatedText(19),
  txType: truncatedText(10),
  matchResult: truncatedText(10),
})

/** Checks each record by itself, so that an invalid one doesn't keep the others from being booked. */
const readTx: Reader<Pick<OfflineRecord, 'tx' | 'fault'>> = (content, name, call) => {
  try {
    // Everything but a sale goes to `check`, whose `oneOf` refuses an unknown `txType`. The `?.`
    // lets `null` get that far as well.
    return { tx: ((content as OfflineTx)?.txType === 'SELL' ? sale : check)(content, name, call) }
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    // `Object` turns `null` into an empty object, so that even such an entry becomes a record that
    // staff can see.
    const tx = invalidRecord(Object(content), name, call) as OfflineTx
    // Without an id, the record is recognised by its content when it is uploaded again.
    tx.clientTxId ||= JSON.stringify(content).slice(0, 80)
    return { tx, fault: `流水内容有误，无法入账（${error.message}）` }
  }
}

const ownDevice = optional(idIn(devices))

/** When the record was made. Not later than now, because the clock of a handheld can be fast. */
const timeOf = (scope: Scope, { occurredAt }: OfflineTx): number =>
  Math.min(scope.now(), new Date(`${occurredAt.replace(' ', 'T')}Z`).getTime() || scope.now())

function upload({ scope, user, read }: Call): OfflineUploadReply {
  const { deviceId = 0, items } = read({
    deviceId: ownDevice,
    items: arrayOf(readTx, MAX_RECORDS),
  })
  const reply = { accepted: 0, duplicated: 0, pending: 0 }
  // Records of every state count, so one that waits for staff or was rejected isn't booked by
  // uploading it again.
  const uploadedIds = new Set(
    offlineRecords(scope)
      .all()
      .map(({ tx }) => tx.clientTxId),
  )
  for (const { tx, fault } of items) {
    if (uploadedIds.has(tx.clientTxId)) {
      reply.duplicated += 1
      continue
    }
    // Added at once, so that a repetition within the same upload is found too.
    uploadedIds.add(tx.clientTxId)
    // Stored before the booking, so that a refused record is kept for staff. The uploading user
    // counts as the seller only if the record names none.
    const record = offlineRecords(scope).add({
      tx,
      fault,
      deviceId,
      state: 'PENDING',
      time: timeOf(scope, tx),
      userId: tx.userId ?? user.userId,
    })
    try {
      bookRecord(scope, record)
      record.state = 'BOOKED'
      reply.accepted += 1
    } catch (error) {
      // A refusal concerns this record alone, and the loop goes on. Any other error ends the
      // upload.
      if (!(error instanceof Refusal)) throw error
      record.rejectReason = error.message
      reply.pending += 1
    }
  }
  return reply
}

function ticketSync({ scope, read }: Call): { rows: OfflineTicket[] } {
  const { days } = read({ deviceId: ownDevice, days: integer(1, 7) })
  // Keyed by ticket number, so that a ticket found on several days is sent once. With `days` = 3,
  // the loop covers today and the next two days.
  const rows = new Map<string, OfflineTicket>()
  for (let offset = 0; offset < days; offset++) {
    for (const { order, ticket } of ticketsOn(scope, scope.day(offset))) {
      rows.set(ticket.ticketNo, {
        ticketNo: ticket.ticketNo,
        qrcode: ticketCode(scope, order.orderNo),
        certNo: ticket.holderIdNo,
        phone: order.buyerPhone,
        ticketTypeName: order.ticketTypeName,
        usedCount: ticket.usedCount,
        maxUseCount: ticket.maxUseCount,
        usedOn: ticket.checkTime ? formatDate(ticket.checkTime) : undefined,
        validFrom: order.bookDate,
        validTo: lastDayOf(order),
      })
    }
  }
  return { rows: [...rows.values()] }
}

function resolve({ scope, read }: Call): void {
  const { id: recordId, action } = read({ id, action: oneOf(['PASS', 'REJECT'] as const) })
  const record = offlineRecords(scope).get(recordId)
  // Keeps a booked record from being booked twice, and a rejected one from being approved later.
  if (record.state !== 'PENDING') refuse('这条流水已裁决')
  // Comes before the change of state: if the booking is refused, the record stays pending and can
  // be approved later, for example once a suspended park is open again.
  if (action === 'PASS') bookRecord(scope, record, true)
  record.state = action === 'PASS' ? 'BOOKED' : 'REJECTED'
}

export const offlineTicketArea: Area = {
  ...allow(SELLER_ROLES, {
    'GET /api/v1/device/offline/ticket-sync': ticketSync,
    'GET /api/v1/device/offline/quota': ({ scope, read }) =>
      quotasToday(scope, read({ deviceId: ownDevice }).deviceId),
    'POST /api/v1/device/offline/upload': upload,
  }),
  ...allow('menu:device:offline', {
    'POST /api/v1/device/offline/quota/assign': once(({ scope, read }) =>
      assignAllowance(
        scope,
        read({
          deviceId: idIn(devices),
          ticketTypeId: idIn(ticketTypes),
          saleDate: day,
          qty: integer(1, 999),
          add: yesNo,
        }),
      ),
    ),
    'GET /api/v1/device/offline/pending': pageOf(offlineRecords, {
      only: ({ state }) => state === 'PENDING',
      order: asAdded,
      // `id` is the record's number in the service, which `resolve` expects, and not the
      // handheld's `clientTxId`.
      view: ({ id, tx, rejectReason }) => ({ ...tx, id, rejectReason }),
    }),
    'POST /api/v1/device/offline/resolve': resolve,
  }),
}
