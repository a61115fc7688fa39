/*
 * What a handheld needs, and what it has done, while there is no network. Each list is one JSON text in the
 * machine's store, which outlasts the page and the app. Reads never fail; a write that fails throws, because
 * nobody may take money, or let somebody in, for what isn't written down.
 */
import { machineStore } from '@/core/lib/shell'
import type { Id } from '@/core/records/common'
import type { OfflineQuota, OfflineTicket, OfflineTx } from '@/core/records/offlineTickets'
import type { TicketTypeOnSale } from '@/core/records/tickets'

interface Lists {
  hh_tickets: OfflineTicket
  hh_tx: OfflineTx
  hh_quota: OfflineQuota
  /** To sell after a start without a network. */
  hh_types: TicketTypeOnSale
}

type Key = keyof Lists

/** Nothing when the text is no list. */
function listIn<K extends Key>(text: string): Array<Lists[K]> | undefined {
  try {
    const list: unknown = JSON.parse(text || '[]')
    return Array.isArray(list) ? list : undefined
  } catch {
    return undefined
  }
}

function load<K extends Key>(key: K): Array<Lists[K]> {
  try {
    return listIn<K>(machineStore.read(key)) ?? []
  } catch {
    return []
  }
}

/** What can't be read any more may still be worth money: it moves to a key of its own before it is replaced. */
function save<K extends Key>(key: K, list: Array<Lists[K]>): void {
  const before = machineStore.read(key)
  if (!listIn(before)) machineStore.write(`${key}_unreadable_${Date.now()}`, before)
  machineStore.write(key, JSON.stringify(list))
}

/** All that `work` writes is written down or, after a failure, nothing of it. */
export function allOrNothing(keys: Key[], work: () => unknown): void {
  const before = keys.map((key) => [key, machineStore.read(key)] as const)
  try {
    work()
  } catch (error) {
    console.warn('[handheldDb] 本地库写入失败', error)
    for (const [key, text] of before) {
      try {
        if (machineStore.read(key) !== text) machineStore.write(key, text)
      } catch {
        // At worst a use or a sale too many is counted until the next pull.
      }
    }
    throw error
  }
}

export const loadTickets = () => load('hh_tickets')
export const saveTickets = (tickets: OfflineTicket[] = []): void => save('hh_tickets', tickets)
export const loadQuota = () => load('hh_quota')
export const saveQuota = (rows: OfflineQuota[] = []): void => save('hh_quota', rows)
export const loadTypes = () => load('hh_types')
export const saveTypes = (types: TicketTypeOnSale[]): void => save('hh_types', types)
export const loadTx = () => load('hh_tx')

/** Gives the new number of records. */
export function appendTx(tx: OfflineTx): number {
  const all = [...loadTx(), tx]
  save('hh_tx', all)
  return all.length
}

/** Takes away what the service has; what was added meanwhile stays. */
export function removeTx(clientTxIds: string[]): void {
  const gone = new Set(clientTxIds)
  save(
    'hh_tx',
    loadTx().filter(({ clientTxId }) => !gone.has(clientTxId)),
  )
}

export const newClientTxId = (deviceId: Id | undefined, count = 0, now = Date.now()): string =>
  `HH${deviceId || 0}-${now}-${count}`

export interface Search {
  /** A ticket's number, or what its QR code says. */
  ticketNo?: string
  certNo?: string
  phone?: string
}

const usesLeft = ({ usedCount = 0, maxUseCount = 1 }: OfflineTicket): number => maxUseCount - usedCount

/** Looks for a ticket that is good today, one with uses left before one that is used up. */
export function matchOffline({ ticketNo = '', certNo = '', phone = '' }: Search, today: string) {
  const wanted = { ticketNo: ticketNo.trim(), certNo: certNo.trim(), phone: phone.trim() }
  const found = loadTickets().filter(
    (row) =>
      ((wanted.ticketNo && [row.ticketNo, row.qrcode].includes(wanted.ticketNo)) ||
        (wanted.certNo && row.certNo === wanted.certNo) ||
        (wanted.phone && row.phone === wanted.phone)) &&
      (row.validFrom ?? today) <= today &&
      (row.validTo ?? today) >= today,
  )
  const ticket = found.find((row) => usesLeft(row) > 0) ?? found[0]
  const hit = !!ticket && usesLeft(ticket) > 0
  return { hit, ticket, usedUp: !!ticket && !hit }
}

export function markTicketUsed(ticketNo: string): void {
  const tickets = loadTickets()
  const ticket = tickets.find((row) => row.ticketNo === ticketNo)
  if (!ticket) return
  ticket.usedCount = (ticket.usedCount ?? 0) + 1
  saveTickets(tickets)
}

/** The number of a type travels as either text or number. */
const rowOf = (rows: OfflineQuota[], ticketTypeId: Id) =>
  rows.find((row) => String(row.ticketTypeId) === String(ticketTypeId))

/** Nothing for a type without a limit. */
export function quotaLeft(rows: OfflineQuota[], ticketTypeId: Id): number | undefined {
  const row = rowOf(rows, ticketTypeId)
  return row && Math.max(0, (row.totalQty ?? 0) - (row.usedQty ?? 0))
}

export function addQuotaUsed(ticketTypeId: Id, qty: number): OfflineQuota[] {
  const rows = loadQuota()
  const row = rowOf(rows, ticketTypeId)
  if (!row) return rows
  row.usedQty = (row.usedQty ?? 0) + qty
  saveQuota(rows)
  return rows
}
