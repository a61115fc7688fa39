/*
 * Stores the tickets, allowances and records of a handheld for work without a network. Each list is one JSON text
 * in the machine's store, which survives restarts of the page and the app. Failed reads return an empty list. Failed
 * writes throw, because a sale or an entry that isn't stored must not take place.
 */
import { machineStore } from '@/core/lib/shell'
import type { Id } from '@/core/records/common'
import type { OfflineQuota, OfflineSale, OfflineTicket, OfflineTx } from '@/core/records/offlineTickets'
import type { TicketTypeOnSale } from '@/core/records/tickets'
import { localDay, utcText } from '../shared/offlineTime'
import type { SaleLine } from '../shared/cart'
import { serviceNow } from '@/core/http/serviceClock'
import { formatDate } from '@/core/lib/dates'

export interface SoldType extends TicketTypeOnSale {
  /** How many tickets one ID number may buy per day. */
  perCertLimit?: number
}

interface Lists {
  hh_tickets: OfflineTicket
  /** Offline sales and checks that are not uploaded yet. */
  hh_tx: OfflineTx
  /** Sales and entries that the service knows, but that are missing in the lists of the last pull. */
  hh_booked: OfflineTx
  hh_quota: OfflineQuota
  /** Keys of the copies of unreadable `hh_tx` texts, until staff have checked them. */
  hh_tx_unreadable: string
  /** The ticket types, so that the handheld can sell after a start without a network. */
  hh_types: SoldType
  /** The unfinished online order of each seller. */
  hh_open: { userId: Id | null; line: SaleLine }
}

type Key = keyof Lists

/** Returns undefined if the text is not a JSON list. */
function parseList<K extends Key>(text: string): Array<Lists[K]> | undefined {
  try {
    const list: unknown = JSON.parse(text || '[]')
    return Array.isArray(list) ? list : undefined
  } catch {
    return undefined
  }
}

/** The parsed lists with their texts. Parsing thousands of tickets at each scan would take too long. */
const cache = new Map<Key, { text: string; list?: readonly unknown[] }>()

/** Returns undefined if the stored text is not a list. Throws if the store can't be read. */
function readList<K extends Key>(key: K): ReadonlyArray<Lists[K]> | undefined {
  const text = machineStore.read(key)
  if (cache.get(key)?.text !== text) cache.set(key, { text, list: parseList<K>(text) })
  return cache.get(key)!.list as ReadonlyArray<Lists[K]> | undefined
}

function load<K extends Key>(key: K): ReadonlyArray<Lists[K]> {
  try {
    return readList(key) ?? []
  } catch {
    return []
  }
}

/** Whether there are unreadable records of sales or checks. They can't be uploaded. */
export function hasUnreadableTx(): boolean {
  try {
    return !readList('hh_tx') || load('hh_tx_unreadable').length > 0
  } catch {
    return true
  }
}

/** Removes the warning about unreadable records after staff have checked them. The copies stay in the store. */
export function dismissUnreadableTx(): void {
  save('hh_tx', loadTx())
  save('hh_tx_unreadable', [])
}

/** Replaces a list. An unreadable text is copied to another key first, because it may contain sales. */
function save<K extends Key>(key: K, list: ReadonlyArray<Lists[K]>, text = JSON.stringify(list)): void {
  if (!readList(key)) {
    const copy = `${key}_unreadable_${Date.now()}`
    machineStore.write(copy, machineStore.read(key))
    if (key === 'hh_tx') save('hh_tx_unreadable', [...load('hh_tx_unreadable'), copy])
  }
  machineStore.write(key, text)
}

/** Runs `work`. If it throws, the lists of `keys` are restored, so that either all or none of them change. */
function transaction(keys: Key[], work: () => void): void {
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
 * The service may have saved an upload although its response was lost. The next pulled lists then contain these
 * records already, so the functions below must not count them again.
 */

/**
 * Adds the entries in `records` to the tickets' uses. A ticket for several days is valid once per day, so an entry
 * on the day of the last known use is the same use.
 */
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

/** Today's sales whose tickets are missing in the last pulled list. */
function newSales(records: readonly OfflineTx[]): OfflineSale[] {
  const today = formatDate()
  const pulled = new Set(load('hh_tickets').map(({ ticketNo }) => ticketNo))
  return records.filter(
    (tx): tx is OfflineSale =>
      tx.txType === 'SELL' && localDay(tx.occurredAt) === today && !pulled.has(`TK${tx.ticketNo}`),
  )
}

/** Adds today's sales in `records` to the used allowances. */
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

export const loadUnfinishedSale = (userId: Id | null): SaleLine | undefined =>
  load('hh_open').find((one) => one.userId === userId)?.line

export function saveUnfinishedSale(userId: Id | null, line?: SaleLine): void {
  const others = load('hh_open').filter((one) => one.userId !== userId)
  save('hh_open', line ? [...others, { userId, line }] : others)
}

/*
 * A pull stores its lists unchanged, and the machine's own records are added each time the lists are read. So a sale
 * or a check only stores one short record, and a pull can replace both lists at any time.
 */
export const loadTickets = () => withUses(load('hh_tickets'), [...load('hh_booked'), ...loadTx()])
export const loadQuota = () => withSales(load('hh_quota'), loadTx())

export function ticketsValidToday(tickets: readonly OfflineTicket[]): OfflineTicket[] {
  const today = formatDate()
  return tickets.filter(
    ({ validFrom, validTo }) => (validFrom ?? today) <= today && (validTo ?? today) >= today,
  )
}

/** Converting this many records takes only a few milliseconds. */
const CHUNK_SIZE = 1000

/**
 * Converts a long list to JSON in chunks. All at once would block a slow handheld for a second, and with it the next
 * check.
 */
export async function stringifyInChunks(list: readonly object[]): Promise<string> {
  const chunks: string[] = []
  for (let from = 0; from < list.length; from += CHUNK_SIZE) {
    chunks.push(JSON.stringify(list.slice(from, from + CHUNK_SIZE)).slice(1, -1))
    await new Promise((resolve) => setTimeout(resolve))
  }
  return `[${chunks.join()}]`
}

/**
 * Stores the lists of a pull. `requestedAt` is the service's time of the request: later records may be missing in
 * the lists and are kept. `text` is the JSON of the tickets, if it exists already.
 */
export function savePulled(
  tickets: readonly OfflineTicket[],
  quotas: readonly OfflineQuota[],
  requestedAt = serviceNow(),
  text = JSON.stringify(tickets),
): void {
  transaction(['hh_tickets', 'hh_quota', 'hh_booked'], () => {
    save('hh_tickets', tickets, text)
    cache.set('hh_tickets', { text, list: tickets }) // The next scan doesn't have to parse it.
    save('hh_quota', quotas)
    const since = utcText(requestedAt)
    save(
      'hh_booked',
      load('hh_booked').filter(({ occurredAt }) => occurredAt >= since),
    )
  })
}

export function appendBooked(...added: OfflineTx[]): void {
  try {
    save('hh_booked', [...load('hh_booked'), ...added])
  } catch {
    // The service has these records, so work can continue when the storage is full.
  }
}

/** Returns the number of today's tickets for an ID number: pulled ones and those that this machine has sold. */
export function ticketCountToday(certNo: string): number {
  const today = formatDate()
  const pulled = load('hh_tickets').filter((row) => row.certNo === certNo && row.validFrom === today)
  return newSales([...load('hh_booked'), ...loadTx()])
    .filter((tx) => tx.certNo === certNo)
    .reduce((sum, { qty }) => sum + qty, pulled.length)
}

/**
 * Assigns records from earlier versions, which have no user, to the current one. Otherwise the service would book
 * them to the user who uploads them later.
 */
export function setMissingUser(userId: number | null): void {
  const all = loadTx()
  if (all.some((tx) => !tx.userId))
    save(
      'hh_tx',
      all.map((tx) => ({ ...tx, userId: tx.userId ?? userId })),
    )
}

/** Stores all the new records or, after an error, none of them. Returns the total number of records. */
export function appendTx(...added: OfflineTx[]): number {
  const all = [...loadTx(), ...added]
  save('hh_tx', all)
  return all.length
}

/**
 * Removes the uploaded records, but not those that were added during the upload. Their sales and entries still count
 * until the next pull contains them.
 */
export function removeTx(uploaded: readonly OfflineTx[]): void {
  const uploadedIds = new Set(uploaded.map(({ clientTxId }) => clientTxId))
  transaction(['hh_quota', 'hh_tx', 'hh_booked'], () => {
    save('hh_quota', withSales(load('hh_quota'), uploaded))
    save(
      'hh_tx',
      loadTx().filter(({ clientTxId }) => !uploadedIds.has(clientTxId)),
    )
    save('hh_booked', [...load('hh_booked'), ...uploaded])
  })
}

export const newClientTxId = (deviceId: Id | undefined, count = 0, now = Date.now()): string =>
  `HH${deviceId || 0}-${now}-${count}`

export interface TicketSearch {
  /** A ticket number, an order number, or the text of a QR code. */
  ticketNo?: string
  certNo?: string
  phone?: string
  /** Limits the search to this order, for a visitor with several ones. */
  orderNo?: string
}

export const usesLeft = ({ usedCount = 0, maxUseCount = 1 }: OfflineTicket): number => maxUseCount - usedCount

/** Whether a ticket that is valid today still opens the gate. A ticket for several days does so once per day. */
const canEnter = (row: OfflineTicket, today: string): boolean =>
  usesLeft(row) > 0 && (row.usedOn !== today || row.validFrom === row.validTo)

/** The tickets of order "W1" have the numbers "TKW1", "TKW1-2", "TKW1-3" and so on. */
const isTicketOf = (orderNo: string, { ticketNo }: OfflineTicket): boolean =>
  ticketNo.split('-')[0] === `TK${orderNo}`

/**
 * Searches the stored tickets for one that is valid today, and prefers one with uses left. `group` has all tickets
 * that open the gate together: tickets of one order share a QR code. `count` is the number of valid tickets found,
 * with and without uses left.
 */
export function matchOffline({ ticketNo = '', certNo = '', phone = '', orderNo = '' }: TicketSearch) {
  const searched = { code: ticketNo.trim(), certNo: certNo.trim(), phone: phone.trim() }
  const number = searched.code.toUpperCase() // Ticket numbers are often typed in lower case.
  const hasCode = (row: OfflineTicket) =>
    !!number &&
    ([row.ticketNo, row.qrcode].includes(searched.code) || row.ticketNo === number || isTicketOf(number, row))
  const hasHolder = (row: OfflineTicket) =>
    (!!searched.certNo && row.certNo === searched.certNo) ||
    (!!searched.phone && row.phone === searched.phone)
  const isInOrder = (row: OfflineTicket) => !orderNo || isTicketOf(orderNo, row)
  const matches = loadTickets().filter((row) => (hasCode(row) || hasHolder(row)) && isInOrder(row))

  const validTickets = ticketsValidToday(matches)
  const today = formatDate()
  const usableTickets = validTickets.filter((row) => canEnter(row, today))
  const ticket = usableTickets[0] ?? validTickets[0]
  const hasSameCode = ({ qrcode }: OfflineTicket) => !!qrcode && qrcode === ticket?.qrcode
  const group = usableTickets.filter((row) => row === ticket || hasSameCode(row))
  const hit = group.length > 0
  return { hit, ticket, group, usedUp: !!ticket && !hit, count: validTickets.length }
}

/** Returns undefined for a type without a limit. Ids are compared as texts, because they can be text or number. */
export function quotaLeft(rows: readonly OfflineQuota[], ticketTypeId: Id): number | undefined {
  const row = rows.find((one) => String(one.ticketTypeId) === String(ticketTypeId))
  return row && Math.max(0, (row.totalQty ?? 0) - (row.usedQty ?? 0))
}
