/*
 * Handlers for the usual calls of a list: page, add, change, remove and others. Each function makes the
 * handler of one call, which then takes one line in its area:
 *
 *     ...allow('ticket:type:edit', {
 *       'POST /api/v1/ticket-type': addTo(ticketTypes, ticketType),
 *       'PUT /api/v1/ticket-type/{id}': changeIn(ticketTypes, ticketType),
 *       'PUT /api/v1/ticket-type/{id}/status': changeIn(ticketTypes, { status: flag }),
 *       'DELETE /api/v1/ticket-type/{id}': removeFrom(ticketTypes),
 *     })
 *
 * The record's id is the last parameter of the path; without one, the request's field of the table's key, or `id`.
 */
import { formatDateTime } from '../../src/core/lib/dates'
import type { Call, Handler } from './call'
import type { Fields } from './input'
import { refuse } from './refusal'
import type { Table } from './world'

type TableOf<T extends object> = (call: Call) => Table<T>

export interface ListOptions<T> {
  /** Fields that are searched for the query's `keyword`. */
  search?: Array<keyof T & string>
  /** Fields that must equal the query parameter of the same name, when it is set. */
  filterBy?: Array<keyof T & string>
  /** The field whose date must lie in the query's range: `dateFrom`/`dateTo`, `startDate`/`endDate` or `from`/`to`. */
  dateField?: keyof T & string
  /** Any further condition. */
  only?: (row: T, call: Call) => boolean
  /** Newest first by default. */
  order?: (a: T, b: T) => number
}

interface ViewOptions<T> extends ListOptions<T> {
  /** Converts a record to what the response shows of it. */
  view?: (row: T, call: Call) => unknown
}

/** Keeps the order in which records were added. */
export const asAdded = () => 0

/** Ascending by a field. */
export const by =
  <K extends string>(field: K) =>
  (a: Record<K, number | string>, b: Record<K, number | string>) => {
    if (a[field] < b[field]) return -1
    return a[field] > b[field] ? 1 : 0
  }

/** The rows that match the query, sorted. */
export function filtered<T extends object>(rows: T[], call: Call, options: ListOptions<T> = {}): T[] {
  const { search = [], filterBy = [], dateField, only, order } = options
  const { keyword = '', ...query } = call.query
  const first = query.dateFrom || query.startDate || query.from
  const last = query.dateTo || query.endDate || query.to
  const searchText = keyword.trim().toLowerCase()
  const contains = (value: unknown) =>
    String(value ?? '')
      .toLowerCase()
      .includes(searchText)
  const isBetween = (value: unknown) => {
    const day = formatDateTime(value as number | string).slice(0, 10)
    return (!first || day >= first) && (!last || day <= last)
  }
  const matching = rows.filter(
    (row) =>
      (!searchText || search.some((field) => contains(row[field]))) &&
      filterBy.every((field) => !query[field] || String(row[field]) === query[field]) &&
      (!dateField || isBetween(row[dateField])) &&
      (!only || only(row, call)),
  )
  return order ? matching.sort(order) : matching.reverse()
}

/**
 * One page: `{ list, total }` for requests with `page` or `size` and for commerce calls without `pageNo`,
 * `{ rows, total }` for all others.
 */
export function paged<T, View = T>(
  rows: T[],
  { query, isCommerce }: Call,
  view: (row: T) => View = (row) => row as never,
) {
  const number = Math.max(1, Number(query.pageNo ?? query.page) || 1)
  const size = Math.min(500, Math.max(1, Number(query.pageSize ?? query.size) || 20))
  const part = rows.slice((number - 1) * size, number * size).map(view)
  const total = rows.length
  const asCommerce = 'page' in query || 'size' in query || (isCommerce && !('pageNo' in query))
  return asCommerce ? { list: part, total } : { rows: part, total }
}

const rowsOf = <T extends object>(table: TableOf<T>, call: Call, options: ViewOptions<T>) =>
  filtered(table(call).all(), call, options)

const viewFor =
  <T>({ view }: ViewOptions<T>, call: Call) =>
  (row: T): unknown =>
    view ? view(row, call) : row

export const pageOf =
  <T extends object>(table: TableOf<T>, options: ViewOptions<T> = {}): Handler =>
  (call) =>
    paged(rowsOf(table, call, options), call, viewFor(options, call))

/** The whole list, unpaged. */
export const listOf =
  <T extends object>(table: TableOf<T>, options: ViewOptions<T> = {}): Handler =>
  (call) =>
    rowsOf(table, call, options).map(viewFor(options, call))

function idFor<T extends object>(table: Table<T>, { params, input }: Call): unknown {
  return Object.values(params).at(-1) ?? input[table.key] ?? input.id
}

/** The record whose id the request names. */
export const recordFrom = <T extends object>(table: TableOf<T>, call: Call): T =>
  table(call).get(idFor(table(call), call))

export const recordOf =
  <T extends object>(table: TableOf<T>, view: (row: T, call: Call) => unknown = (row) => row): Handler =>
  (call) =>
    view(recordFrom(table, call), call)

/** The fields that a screen writes, each with its reader. */
type FieldReaders<T> = Partial<Fields<NoInfer<T>>>

const fieldsOf = <T extends object>(fields: FieldReaders<T>, call: Call) =>
  call.read(fields as Fields<Partial<T>>)

type Defaults<T> = Partial<T> | ((call: Call) => Partial<T>)

/** Values of a new record for fields that its screen doesn't send. */
const defaultsOf = <T>(defaults: Defaults<T>, call: Call) =>
  typeof defaults === 'function' ? defaults(call) : defaults

export const addTo =
  <T extends object>(table: TableOf<T>, fields: FieldReaders<T>, defaults: Defaults<T> = {}): Handler =>
  (call) =>
    table(call).add({ ...defaultsOf(defaults, call), ...fieldsOf<T>(fields, call) })

export const changeIn =
  <T extends object>(table: TableOf<T>, fields: FieldReaders<T>): Handler =>
  (call) =>
    table(call).change(idFor(table(call), call), fieldsOf<T>(fields, call))

/** For calls that both create and change: a request with an id changes that record. */
export const saveIn = <T extends object>(
  table: TableOf<T>,
  fields: FieldReaders<T>,
  defaults: Defaults<T> = {},
): Handler => {
  const add = addTo(table, fields, defaults)
  const change = changeIn(table, fields)
  return (call) => (idFor(table(call), call) ? change(call) : add(call))
}

export const removeFrom =
  <T extends object>(table: TableOf<T>): Handler =>
  (call) =>
    table(call).remove(idFor(table(call), call))

/** Counts the records of each kind: `countsOf(cards, { total: () => true, frozen: isFrozen })`. */
export const countsOf =
  <T extends object, Kind extends string>(
    table: TableOf<T>,
    kinds: Record<Kind, (row: T, call: Call) => boolean>,
  ): Handler =>
  (call) =>
    Object.fromEntries(
      Object.entries<(row: T, call: Call) => boolean>(kinds).map(([kind, fits]) => [
        kind,
        table(call).where((row) => fits(row, call)).length,
      ]),
    )

/** Sets a record's next status, or refuses if there is none: `setNextStatus(plans, { EFFECTIVE: 'PAUSED' })`. */
export const setNextStatus =
  <T extends { status: string | number }>(
    table: TableOf<T>,
    steps: Partial<Record<T['status'], T['status']>>,
    otherwise = '当前状态不能执行该操作',
  ): Handler =>
  (call) => {
    const record = recordFrom(table, call)
    const next = new Map(Object.entries<T['status'] | undefined>(steps)).get(String(record.status))
    record.status = next ?? refuse(otherwise)
  }
