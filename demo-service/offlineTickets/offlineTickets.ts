import type {
  OfflineCheck,
  OfflineSale,
  OfflineTicket,
  OfflineTx,
  OfflineUploadReply,
} from '../../src/core/records/offlineTickets'
import { formatDate } from '../../src/core/lib/dates'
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
} from '../core/input'
import { asAdded, pageOf } from '../core/kept'
import { once } from '../core/once'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { devices } from '../devices/deviceBook'
import { holder } from '../orders/holders'
import { lastDayOf, ticketCode } from '../orders/ticketSales'
import { ticketTypes } from '../tickets/ticketTypes'
import { assignAllowance, quotasToday } from './allowances'
import { bookApproved, ticketsOn, tryToBook } from './booking'
import { offlineRecords, type OfflineRecord } from './offlineRecords'

/** A machine can be without a network for days. */
const MOST_RECORDS = 20_000

const common = {
  clientTxId: text(80),
  occurredAt: matching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/),
  ticketNo: optional(text(300), ''),
  certNo: optional(text(40), ''),
  phone: optional(text(20), ''),
}
const sale = group<OfflineSale>({
  ...common,
  txType: oneOf(['SELL'] as const),
  ticketTypeId: id,
  qty: whole(1, 20),
  certs: many(group(holder), 1),
  amountCent: cents,
})
const check = group<OfflineCheck>({
  ...common,
  txType: oneOf(['CHECK'] as const),
  method: oneOf(['qrcode', 'idcard', 'phone'] as const),
  matchResult: oneOf(['HIT', 'MISS'] as const),
})

const ownDevice = optional(idIn(devices))

/** A machine whose clock is ahead has not been to the future. */
const timeOf = (scope: Scope, { occurredAt }: OfflineTx): number =>
  Math.min(scope.now(), new Date(`${occurredAt.replace(' ', 'T')}Z`).getTime() || scope.now())

function upload({ scope, user, read }: Call): OfflineUploadReply {
  const { deviceId = 0, items } = read({
    deviceId: ownDevice,
    items: many<OfflineTx>(
      (tx, name, call) => ((tx as OfflineTx)?.txType === 'SELL' ? sale : check)(tx, name, call),
      MOST_RECORDS,
    ),
  })
  const reply = { accepted: 0, duplicated: 0, pending: 0 }
  const known = new Set(
    offlineRecords(scope)
      .all()
      .map(({ tx }) => tx.clientTxId),
  )
  for (const tx of items) {
    if (known.has(tx.clientTxId)) {
      reply.duplicated += 1
      continue
    }
    known.add(tx.clientTxId)
    const time = timeOf(scope, tx)
    const record: Omit<OfflineRecord, 'id'> = {
      tx,
      time,
      state: 'PENDING',
      gateId: devices(scope).find(deviceId)?.gateId ?? 1,
      caller: user,
      sale:
        tx.txType === 'SELL'
          ? { deviceId, ticketTypeId: Number(tx.ticketTypeId), saleDate: formatDate(time), qty: tx.qty }
          : undefined,
    }
    const kept = offlineRecords(scope).add(record)
    kept.rejectReason = tryToBook(scope, kept)
    if (kept.rejectReason) reply.pending += 1
    else {
      kept.state = 'BOOKED'
      reply.accepted += 1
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
        validFrom: order.bookDate,
        validTo: lastDayOf(scope, order),
      })
    }
  }
  return { rows: [...rows.values()] }
}

function resolve({ scope, read }: Call): void {
  const { id: recordId, action } = read({
    id,
    action: oneOf(['PASS', 'REJECT'] as const),
    reason: text(200),
  })
  const record = offlineRecords(scope).get(recordId)
  if (record.state !== 'PENDING') refuse('这条流水已裁决')
  if (action === 'PASS') bookApproved(scope, record)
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
