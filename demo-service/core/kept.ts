/*
 * Most lists of the platform are only kept: paged, created, changed, removed. Each of these makes
 * the handler of one call, so that such a call is one line in its area.
 *
 *     ...allow('ticket:type:edit', {
 *       'POST /api/v1/ticket-type': addTo(ticketTypes, ticketType),
 *       'PUT /api/v1/ticket-type/{id}': changeIn(ticketTypes, ticketType),
 *       'PUT /api/v1/ticket-type/{id}/status': changeIn(ticketTypes, { status: flag }),
 *       'DELETE /api/v1/ticket-type/{id}': removeFrom(ticketTypes),
 *     })
 *
 * A record is named by the last parameter of the path, else by the request's field of its key, or `id`.
 */
import { formatDateTime } from '../../src/core/lib/dates'
import type { Call, Handler } from './call'
import type { Fields } from './input'
import { refuse } from './refusal'
import type { Table } from './world'

type Kept<T extends object> = (call: Call) => Table<T>

export interface ListOptions<T> {
  /** Fields in which the query's `keyword` is looked for. */
  search?: Array<keyof T & string>
  /** Fields that must equal the query's field of the same name, when it is given. */
  same?: Array<keyof T & string>
  /** The time that must lie between the query's days, under any of the names that they have. */
  time?: keyof T & string
  /** Whatever else decides. */
  only?: (row: T, call: Call) => boolean
  /** Newest first, unless the list has an order of its own. */
  order?: (a: T, b: T) => number
}

interface ViewOptions<T> extends ListOptions<T> {
  /** What the reader gets of a record. */
  view?: (row: T, call: Call) => unknown
}

/** As the records were added. */
export const asAdded = () => 0

/** By a field, the smallest first. */
export const by =
  <K extends string>(field: K) =>
  (a: Record<K, number | string>, b: Record<K, number | string>) =>
    a[field] < b[field] ? -1 : a[field] > b[field] ? 1 : 0

/** The rows that the call's filters leave, in their order. */
export function filtered<T extends object>(rows: T[], call: Call, options: ListOptions<T> = {}): T[] {
  const { search = [], same = [], time, only, order } = options
  const { keyword = '', ...query } = call.query
  const first = query.dateFrom || query.startDate || query.from
  const last = query.dateTo || query.endDate || query.to
  const wanted = keyword.trim().toLowerCase()
  const says = (value: unknown) =>
    String(value ?? '')
      .toLowerCase()
      .includes(wanted)
  const isBetween = (value: unknown) => {
    const day = formatDateTime(value as number | string).slice(0, 10)
    return (!first || day >= first) && (!last || day <= last)
  }
  const left = rows.filter(
    (row) =>
      (!wanted || search.some((field) => says(row[field]))) &&
      same.every((field) => !query[field] || String(row[field]) === query[field]) &&
      (!time || isBetween(row[time])) &&
      (!only || only(row, call)),
  )
  return order ? left.sort(order) : left.reverse()
}

/** One page in the caller's dialect: {rows, total} for pageNo, {list, total} for page. */
export function paged<T, View = T>(
  rows: T[],
  { query, commerce }: Call,
  view: (row: T) => View = (row) => row as never,
) {
  const number = Math.max(1, Number(query.pageNo ?? query.page) || 1)
  const size = Math.min(500, Math.max(1, Number(query.pageSize ?? query.size) || 20))
  const part = rows.slice((number - 1) * size, number * size).map(view)
  const total = rows.length
  const asCommerce = 'page' in query || 'size' in query || (commerce && !('pageNo' in query))
  return asCommerce ? { list: part, total } : { rows: part, total }
}

const rowsOf = <T extends object>(table: Kept<T>, call: Call, options: ViewOptions<T>) =>
  filtered(table(call).all(), call, options)

const viewFor =
  <T>({ view }: ViewOptions<T>, call: Call) =>
  (row: T): unknown =>
    view ? view(row, call) : row

export const pageOf =
  <T extends object>(table: Kept<T>, options: ViewOptions<T> = {}): Handler =>
  (call) =>
    paged(rowsOf(table, call, options), call, viewFor(options, call))

/** The whole list, unpaged. */
export const listOf =
  <T extends object>(table: Kept<T>, options: ViewOptions<T> = {}): Handler =>
  (call) =>
    rowsOf(table, call, options).map(viewFor(options, call))

/** Which record a call is about. */
function idFor<T extends object>(table: Table<T>, { params, input }: Call): unknown {
  return Object.values(params).at(-1) ?? input[table.key] ?? input.id
}

/** The record that a call is about. */
export const named = <T extends object>(table: Kept<T>, call: Call): T =>
  table(call).get(idFor(table(call), call))

export const recordOf =
  <T extends object>(table: Kept<T>, view: (row: T, call: Call) => unknown = (row) => row): Handler =>
  (call) =>
    view(named(table, call), call)

/** The fields that a screen writes, each with its reader. */
type Some<T> = Partial<Fields<NoInfer<T>>>

const written = <T extends object>(fields: Some<T>, call: Call) => call.read(fields as Fields<Partial<T>>)

type Start<T> = Partial<T> | ((call: Call) => Partial<T>)

/** What a new record starts with beside the fields that its screen sends. */
const startOf = <T>(start: Start<T>, call: Call) => (typeof start === 'function' ? start(call) : start)

export const addTo =
  <T extends object>(table: Kept<T>, fields: Some<T>, start: Start<T> = {}): Handler =>
  (call) =>
    table(call).add({ ...startOf(start, call), ...written<T>(fields, call) })

export const changeIn =
  <T extends object>(table: Kept<T>, fields: Some<T>): Handler =>
  (call) =>
    table(call).change(idFor(table(call), call), written<T>(fields, call))

/** For a call that both creates and changes: a record that has its id already is changed. */
export const saveIn = <T extends object>(table: Kept<T>, fields: Some<T>, start: Start<T> = {}): Handler => {
  const [add, change] = [addTo(table, fields, start), changeIn(table, fields)]
  return (call) => (idFor(table(call), call) ? change(call) : add(call))
}

export const removeFrom =
  <T extends object>(table: Kept<T>): Handler =>
  (call) =>
    table(call).remove(idFor(table(call), call))

/** How many records there are of each kind: `countsOf(cards, { total: () => true, frozen: isFrozen })`. */
export const countsOf =
  <T extends object, Kind extends string>(
    table: Kept<T>,
    kinds: Record<Kind, (row: T, call: Call) => boolean>,
  ): Handler =>
  (call) =>
    Object.fromEntries(
      Object.entries<(row: T, call: Call) => boolean>(kinds).map(([kind, fits]) => [
        kind,
        table(call).where((row) => fits(row, call)).length,
      ]),
    )

/** Moves a record on, where its state allows it: `stepIn(plans, { EFFECTIVE: 'PAUSED' })`. */
export const stepIn =
  <T extends { status: string | number }>(
    table: Kept<T>,
    steps: Partial<Record<T['status'], T['status']>>,
    otherwise = '当前状态不能执行该操作',
  ): Handler =>
  (call) => {
    const record = named(table, call)
    const next = new Map(Object.entries<T['status'] | undefined>(steps)).get(String(record.status))
    record.status = next ?? refuse(otherwise)
  }
