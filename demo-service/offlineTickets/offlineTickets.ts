import { formatDate } from '../../src/core/lib/dates'
import {
  LONGEST,
  type OfflineCheck,
  type OfflineSale,
  type OfflineTicket,
  type OfflineTx,
  type OfflineUploadReply,
} from '../../src/core/records/offlineTickets'
import { SELLERS } from '../accounts/roles'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import {
  cents,
  day,
  group,
  id,
  idIn,
  many,
  matching,
  oneOf,
  optional,
  text,
  whole,
  yesNo,
  type Reader,
} from '../core/input'
import { asAdded, pageOf } from '../core/kept'
import { once } from '../core/once'
import { Refusal, refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { devices } from '../devices/deviceBook'
import { holder } from '../orders/holders'
import { lastDayOf } from '../orders/orderBook'
import { ticketCode } from '../orders/ticketSales'
import { ticketTypes } from '../tickets/ticketTypes'
import { assignAllowance, quotasToday } from './allowances'
import { book, ticketsOn } from './booking'
import { offlineRecords, type OfflineRecord } from './offlineRecords'

/** A machine can be without a network for days. */
const MOST_RECORDS = 20_000

/** Whatever somebody typed or scanned: cash was taken for it, so what is too long is cut and not refused. */
const upTo =
  (most: number): Reader<string> =>
  (value) =>
    typeof value === 'string' ? value.trim().slice(0, most) : ''

/** A machine of an earlier version doesn't say whose it is. */
const whose: Reader<number | undefined> = (value) => (Number.isSafeInteger(value) ? Number(value) : undefined)

const common = {
  clientTxId: text(80),
  occurredAt: matching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/),
  userId: whose,
  ticketNo: upTo(LONGEST.ticketNo),
  certNo: upTo(LONGEST.certNo),
  phone: upTo(LONGEST.phone),
}
const sale = group<OfflineSale>({
  ...common,
  txType: oneOf(['SELL'] as const),
  ticketTypeId: id,
  qty: whole(1, 20),
  certs: many(
    group({ ...holder, name: upTo(LONGEST.name), idNo: upTo(LONGEST.certNo), phone: upTo(LONGEST.phone) }),
    1,
  ),
  amountCent: cents,
})
const check = group<OfflineCheck>({
  ...common,
  txType: oneOf(['CHECK'] as const),
  method: oneOf(['qrcode', 'idcard', 'phone'] as const),
  matchResult: oneOf(['HIT', 'MISS'] as const),
})

/** What the office gets to see of a record that can't be read. */
const remains = group({
  ...common,
  clientTxId: upTo(80),
  occurredAt: upTo(19),
  txType: upTo(10),
  matchResult: upTo(10),
})

/** One bad record must not keep a day's good ones, and their cash, out of the books: each is judged by itself. */
const readTx: Reader<Pick<OfflineRecord, 'tx' | 'fault'>> = (given, name, call) => {
  try {
    return { tx: ((given as OfflineTx)?.txType === 'SELL' ? sale : check)(given, name, call) }
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    const tx = remains(Object(given), name, call) as OfflineTx
    // Without its own number it is known by its content, when it comes again.
    tx.clientTxId ||= JSON.stringify(given).slice(0, 80)
    return { tx, fault: `流水内容有误，无法入账（${error.message}）` }
  }
}

const ownDevice = optional(idIn(devices))

/** A machine whose clock is ahead has not been to the future. */
const timeOf = (scope: Scope, { occurredAt }: OfflineTx): number =>
  Math.min(scope.now(), new Date(`${occurredAt.replace(' ', 'T')}Z`).getTime() || scope.now())

function upload({ scope, user, read }: Call): OfflineUploadReply {
  const { deviceId = 0, items } = read({
    deviceId: ownDevice,
    items: many(readTx, MOST_RECORDS),
  })
  const reply = { accepted: 0, duplicated: 0, pending: 0 }
  const known = new Set(
    offlineRecords(scope)
      .all()
      .map(({ tx }) => tx.clientTxId),
  )
  for (const { tx, fault } of items) {
    if (known.has(tx.clientTxId)) {
      reply.duplicated += 1
      continue
    }
    known.add(tx.clientTxId)
    const kept = offlineRecords(scope).add({
      ...{ tx, fault, deviceId, state: 'PENDING' },
      time: timeOf(scope, tx),
      userId: tx.userId ?? user.userId,
    })
    try {
      book(scope, kept)
      kept.state = 'BOOKED'
      reply.accepted += 1
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      kept.rejectReason = error.message
      reply.pending += 1
    }
  }
  return reply
}

function ticketSync({ scope, read }: Call): { rows: OfflineTicket[] } {
  const { days } = read({ deviceId: ownDevice, days: whole(1, 7) })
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
  if (record.state !== 'PENDING') refuse('这条流水已裁决')
  if (action === 'PASS') book(scope, record, true)
  record.state = action === 'PASS' ? 'BOOKED' : 'REJECTED'
}

export const offlineTicketArea: Area = {
  ...allow(SELLERS, {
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
          qty: whole(1, 999),
          add: yesNo,
        }),
      ),
    ),
    'GET /api/v1/device/offline/pending': pageOf(offlineRecords, {
      only: ({ state }) => state === 'PENDING',
      order: asAdded,
      view: ({ id, tx, rejectReason }) => ({ ...tx, id, rejectReason }),
    }),
    'POST /api/v1/device/offline/resolve': resolve,
  }),
}
