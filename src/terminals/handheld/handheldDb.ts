/*
 * What a handheld needs, and what it has done, while there is no network. Each list is one JSON text in the
 * machine's store, which outlasts the page and the app. Reads never fail; a write that fails throws, because
 * nobody may take money, or let somebody in, for what isn't written down.
 */
import { machineStore } from '@/core/lib/shell'
import type { Id } from '@/core/records/common'
import type { OfflineQuota, OfflineSale, OfflineTicket, OfflineTx } from '@/core/records/offlineTickets'
import type { TicketTypeOnSale } from '@/core/records/tickets'
import { localDay, utcText } from '../shared/offlineTime'
import type { SaleLine } from '../shared/cart'
import { serviceNow } from '@/core/http/serviceClock'
import { formatDate } from '@/core/lib/dates'

/** What the handheld sells, with the tickets that one ID number may buy on the day. */
export interface SoldType extends TicketTypeOnSale {
  perCertLimit?: number
}

interface Lists {
  hh_tickets: OfflineTicket
  hh_tx: OfflineTx
  /** Whom the service has let in here, and who has bought here, until a pull knows of them. */
  hh_booked: OfflineTx
  hh_quota: OfflineQuota
  /** The keys under which unreadable sales and checks were put aside, until somebody has dealt with them. */
  hh_tx_unreadable: string
  /** To sell after a start without a network. */
  hh_types: SoldType
  /** Each seller's order with the service that has come to no end yet. */
  hh_open: { userId: Id | null; line: SaleLine }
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

/** The lists as they were last read, with their texts: thousands of tickets take too long to be read anew at each scan. */
const lastRead = new Map<Key, { text: string; list?: readonly unknown[] }>()

/** Nothing when what stands there is no list. */
function listAt<K extends Key>(key: K): ReadonlyArray<Lists[K]> | undefined {
  const text = machineStore.read(key)
  if (lastRead.get(key)?.text !== text) lastRead.set(key, { text, list: listIn<K>(text) })
  return lastRead.get(key)!.list as ReadonlyArray<Lists[K]> | undefined
}

function load<K extends Key>(key: K): ReadonlyArray<Lists[K]> {
  try {
    return listAt(key) ?? []
  } catch {
    return []
  }
}

/** Whether sales or checks stand there that nobody can read, and so nobody uploads. */
export function hasUnreadableTx(): boolean {
  try {
    return !listAt('hh_tx') || load('hh_tx_unreadable').length > 0
  } catch {
    return true
  }
}

/** Somebody has dealt with them. The copies stay. */
export function settleUnreadableTx(): void {
  save('hh_tx', loadTx())
  save('hh_tx_unreadable', [])
}

/** What can't be read any more may still be worth money: it moves to a key of its own before it is replaced. */
function save<K extends Key>(key: K, list: ReadonlyArray<Lists[K]>, text = JSON.stringify(list)): void {
  if (!listAt(key)) {
    const copy = `${key}_unreadable_${Date.now()}`
    machineStore.write(copy, machineStore.read(key))
    if (key === 'hh_tx') save('hh_tx_unreadable', [...load('hh_tx_unreadable'), copy])
  }
  machineStore.write(key, text)
}

/** All that `work` writes is written down or, after a failure, nothing of it. */
function allOrNothing(keys: Key[], work: () => void): void {
  const before = keys.map((key) => [key, machineStore.read(key)] as const)
  try {
    work()
  } catch (error) {
    for (const [key, text] of before) {
      if (machineStore.read(key) !== text) machineStore.write(key, text)
    }
    throw error
  }
}

/*
 * An upload may have come through although its answer was lost. What a list knows of already isn't counted on
 * top of it again.
 */

/** The tickets after further checks. One for several days opens the gate once on each. */
function withUses(tickets: readonly OfflineTicket[], records: readonly OfflineTx[]): OfflineTicket[] {
  const uses = new Map<string, string[]>()
  for (const tx of records) {
    if (tx.txType !== 'CHECK' || tx.matchResult !== 'HIT') continue
    uses.set(tx.ticketNo, [...(uses.get(tx.ticketNo) ?? []), localDay(tx.occurredAt)])
  }
  return tickets.map((row) => {
    const isForOneDay = row.validFrom === row.validTo
    const days = uses.get(row.ticketNo)?.filter((day) => isForOneDay || day !== row.usedOn)
    if (!days?.length) return row
    const usedOn = [row.usedOn ?? '', ...days].sort().at(-1)
    return { ...row, usedCount: (row.usedCount ?? 0) + days.length, usedOn }
  })
}

/** Today's sales whose tickets were not in the last pull. */
function newSales(records: readonly OfflineTx[]): OfflineSale[] {
  const today = formatDate()
  const known = new Set(load('hh_tickets').map(({ ticketNo }) => ticketNo))
  return records.filter(
    (tx): tx is OfflineSale =>
      tx.txType === 'SELL' && localDay(tx.occurredAt) === today && !known.has(`TK${tx.ticketNo}`),
  )
}

/** The allowances after further sales, of which today's count. */
function withSales(quotas: readonly OfflineQuota[], records: readonly OfflineTx[]): OfflineQuota[] {
  const sales = newSales(records)
  return quotas.map((row) => ({
    ...row,
    usedQty: sales
      .filter(({ ticketTypeId }) => String(ticketTypeId) === String(row.ticketTypeId))
      .reduce((sum, { qty }) => sum + qty, row.usedQty ?? 0),
  }))
}

export const loadTx = () => load('hh_tx')
export const loadTypes = () => load('hh_types')
export const saveTypes = (types: readonly SoldType[]): void => save('hh_types', types)

export const loadOpenSale = (userId: Id | null): SaleLine | undefined =>
  load('hh_open').find((one) => one.userId === userId)?.line

export function saveOpenSale(userId: Id | null, line?: SaleLine): void {
  const others = load('hh_open').filter((one) => one.userId !== userId)
  save('hh_open', line ? [...others, { userId, line }] : others)
}

/*
 * What the service hasn't been told yet is counted on top of what it said. So a sale or a check is one short
 * record, written or not, and a pull may replace both lists at any time.
 */
export const loadTickets = () => withUses(load('hh_tickets'), [...load('hh_booked'), ...loadTx()])
export const loadQuota = () => withSales(load('hh_quota'), loadTx())

export function goodToday(tickets: readonly OfflineTicket[]): OfflineTicket[] {
  const today = formatDate()
  return tickets.filter(
    ({ validFrom, validTo }) => (validFrom ?? today) <= today && (validTo ?? today) >= today,
  )
}

/** A few milliseconds' work. */
const WRITTEN_AT_ONCE = 1000

/** The text of a long list, made piece by piece: a slow handheld needs a second for it, and visitors don't wait. */
export async function writtenOut(list: readonly object[]): Promise<string> {
  const pieces: string[] = []
  for (let from = 0; from < list.length; from += WRITTEN_AT_ONCE) {
    pieces.push(JSON.stringify(list.slice(from, from + WRITTEN_AT_ONCE)).slice(1, -1))
    await new Promise((resolve) => setTimeout(resolve))
  }
  return `[${pieces.join()}]`
}

/** `text` is that of the tickets, where it was made before. */
export function savePulled(
  tickets: readonly OfflineTicket[],
  quotas: readonly OfflineQuota[],
  askedAt = serviceNow(),
  text = JSON.stringify(tickets),
): void {
  allOrNothing(['hh_tickets', 'hh_quota', 'hh_booked'], () => {
    save('hh_tickets', tickets, text)
    lastRead.set('hh_tickets', { text, list: tickets }) // The next scan needn't read it anew.
    save('hh_quota', quotas)
    const since = utcText(askedAt)
    save(
      'hh_booked',
      load('hh_booked').filter(({ occurredAt }) => occurredAt >= since),
    )
  })
}

export function noteBooked(...made: OfflineTx[]): void {
  try {
    save('hh_booked', [...load('hh_booked'), ...made])
  } catch {
    // A full machine still sells, and lets them in.
  }
}

/** How many of today's tickets stand on an ID number, as far as this machine knows. */
export function heldToday(certNo: string): number {
  const today = formatDate()
  const known = load('hh_tickets').filter((row) => row.certNo === certNo && row.validFrom === today)
  return newSales([...load('hh_booked'), ...loadTx()])
    .filter((tx) => tx.certNo === certNo)
    .reduce((sum, { qty }) => sum + qty, known.length)
}

/** A record of an earlier version doesn't say whose it is: it would have been booked to whoever is here now. */
export function claimTx(userId: number | null): void {
  const all = loadTx()
  if (all.some((tx) => !tx.userId))
    save(
      'hh_tx',
      all.map((tx) => ({ ...tx, userId: tx.userId ?? userId })),
    )
}

/** Writes down what happened at once, or nothing of it; gives the new number of records. */
export function appendTx(...made: OfflineTx[]): number {
  const all = [...loadTx(), ...made]
  save('hh_tx', all)
  return all.length
}

/** Takes away what the service has. It stays counted until the next pull; what was added meanwhile stays. */
export function removeTx(uploaded: readonly OfflineTx[]): void {
  const gone = new Set(uploaded.map(({ clientTxId }) => clientTxId))
  allOrNothing(['hh_quota', 'hh_tx', 'hh_booked'], () => {
    save('hh_quota', withSales(load('hh_quota'), uploaded))
    save(
      'hh_tx',
      loadTx().filter(({ clientTxId }) => !gone.has(clientTxId)),
    )
    save('hh_booked', [...load('hh_booked'), ...uploaded])
  })
}

export const newClientTxId = (deviceId: Id | undefined, count = 0, now = Date.now()): string =>
  `HH${deviceId || 0}-${now}-${count}`

export interface Search {
  /** A ticket's number, its order's, or what its QR code says. */
  ticketNo?: string
  certNo?: string
  phone?: string
  /** Somebody may have several orders; this one's tickets alone. */
  orderNo?: string
}

export const usesLeft = ({ usedCount = 0, maxUseCount = 1 }: OfflineTicket): number => maxUseCount - usedCount

const canEnter = (row: OfflineTicket, today: string): boolean =>
  usesLeft(row) > 0 && (row.usedOn !== today || row.validFrom === row.validTo)

/** An order's first ticket has its number after "TK", the others a dash and their own behind it. */
const isOf = (orderNo: string, { ticketNo }: OfflineTicket): boolean =>
  ticketNo.split('-')[0] === `TK${orderNo}`

/**
 * Looks for a ticket that is good today, one with uses left before one that is used up. The tickets that were
 * bought together share their code, and who is meant by it comes in together.
 */
export function matchOffline({ ticketNo = '', certNo = '', phone = '', orderNo = '' }: Search) {
  const wanted = { ticketNo: ticketNo.trim(), certNo: certNo.trim(), phone: phone.trim() }
  const meant = loadTickets().filter(
    (row) =>
      ((wanted.ticketNo &&
        ([row.ticketNo, row.qrcode].includes(wanted.ticketNo) || isOf(wanted.ticketNo.toUpperCase(), row))) ||
        (wanted.certNo && row.certNo === wanted.certNo) ||
        (wanted.phone && row.phone === wanted.phone)) &&
      (!orderNo || isOf(orderNo, row)),
  )
  const found = goodToday(meant)
  const today = formatDate()
  const ticket = found.find((row) => canEnter(row, today)) ?? found[0]
  const group = found.filter(
    (row) => canEnter(row, today) && (row === ticket || (!!row.qrcode && row.qrcode === ticket?.qrcode)),
  )
  const hit = group.length > 0
  return { hit, ticket, group, usedUp: !!ticket && !hit, count: found.length }
}

/** Nothing for a type without a limit, whose number travels as text or number. */
export function quotaLeft(rows: readonly OfflineQuota[], ticketTypeId: Id): number | undefined {
  const row = rows.find((one) => String(one.ticketTypeId) === String(ticketTypeId))
  return row && Math.max(0, (row.totalQty ?? 0) - (row.usedQty ?? 0))
}
