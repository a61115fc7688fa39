/*
 * Most lists of the platform are only kept: paged, created, changed, removed. Each of these makes
 * the handler of one call, so that such a call is one line in its area.
 *
 *     'GET /api/v1/ec/hanfu/page': pageOf(styles, { search: ['name'], same: ['status'] }),
 *     'POST /api/v1/ec/hanfu': addTo(styles, { status: 1 }),
 *     'PUT /api/v1/ec/hanfu/{id}': changeIn(styles),
 *     'DELETE /api/v1/ec/hanfu/{id}': removeFrom(styles),
 */
import type { Call, Handler } from './call'
import type { Scope, Table } from './world'

type Kept<T extends object> = (scope: Scope) => Table<T>

export interface ListOptions<T> {
  /** Fields in which the query's `keyword` is looked for. */
  search?: Array<keyof T & string>
  /** Fields that must equal the query's field of the same name, when it is given. */
  same?: Array<keyof T & string>
  /** Whatever else decides. */
  only?: (row: T, call: Call) => boolean
  /** Newest first, unless the list has an order of its own. */
  order?: (a: T, b: T) => number
  /** What the reader gets of a record. */
  view?: (row: T, call: Call) => unknown
}

/** The rows that the call's filters leave, in their order. */
export function filtered<T extends object>(rows: T[], call: Call, options: ListOptions<T> = {}): T[] {
  const { search = [], same = [], only, order } = options
  const keyword = call.query.keyword?.trim().toLowerCase()
  const left = rows.filter(
    (row) =>
      (!keyword ||
        search.some((field) =>
          String(row[field] ?? '')
            .toLowerCase()
            .includes(keyword),
        )) &&
      same.every((field) => !call.query[field] || String(row[field]) === call.query[field]) &&
      (!only || only(row, call)),
  )
  return order ? left.sort(order) : left.reverse()
}

/** One page in the caller's dialect: {rows, total} for pageNo, {list, total} for page. */
export function paged<T>(
  rows: T[],
  { query }: Pick<Call, 'query'>,
): { total: number; rows?: T[]; list?: T[] } {
  const commerce = 'page' in query || 'size' in query
  const number = Math.max(1, Number(query.pageNo ?? query.page) || 1)
  const size = Math.min(500, Math.max(1, Number(query.pageSize ?? query.size) || 10))
  const part = rows.slice((number - 1) * size, number * size)
  return commerce ? { list: part, total: rows.length } : { rows: part, total: rows.length }
}

const viewed = <T, R>(rows: T[], call: Call, view?: (row: T, call: Call) => R) =>
  view ? rows.map((row) => view(row, call)) : rows

export const pageOf =
  <T extends object>(table: Kept<T>, options: ListOptions<T> = {}): Handler =>
  (call) => {
    const page = paged(filtered(table(call.scope).all(), call, options), call)
    if (page.rows) page.rows = viewed(page.rows, call, options.view) as T[]
    if (page.list) page.list = viewed(page.list, call, options.view) as T[]
    return page
  }

/** The whole list, unpaged. */
export const listOf =
  <T extends object>(table: Kept<T>, options: ListOptions<T> = {}): Handler =>
  (call) =>
    viewed(filtered(table(call.scope).all(), call, options), call, options.view)

export const oneOf =
  <T extends object>(table: Kept<T>, parameter = 'id'): Handler =>
  (call) =>
    table(call.scope).get(call.params[parameter] ?? call.query[parameter])

export const addTo =
  <T extends object>(table: Kept<T>, defaults: Partial<T> | ((call: Call) => Partial<T>) = {}): Handler =>
  (call) =>
    table(call.scope).add({
      ...(typeof defaults === 'function' ? defaults(call) : defaults),
      ...given<T>(call),
    })

export const changeIn =
  <T extends object>(table: Kept<T>, parameter = 'id'): Handler =>
  (call) =>
    table(call.scope).change(call.params[parameter] ?? given(call)[parameter], given<T>(call))

export const removeFrom =
  <T extends object>(table: Kept<T>, parameter = 'id'): Handler =>
  (call) =>
    table(call.scope).remove(call.params[parameter])

/** The body's fields; a browser leaves out what has no value, so null means "cleared". */
const given = <T>(call: Call) => call.body() as Partial<T> & Record<string, unknown>
