/** Numbers and codes of records travel as either. */
export type Id = string | number

/** A mobile phone's number, without blanks. */
export const MOBILE_PATTERN = /^1[3-9]\d{9}$/

/** What a code table holds for a code that came as data; undefined for a code that it doesn't know. */
export const fromTable = <T>(
  table: Readonly<Record<string, T>>,
  code: Id | null | undefined,
): T | undefined => (Object.hasOwn(table, code ?? '') ? table[code ?? ''] : undefined)

/**
 * The codes of a table with their names, in its order. Objects keep whole numbers as texts and sort them; here
 * they are numbers again, and on (1) stands before off (0).
 */
export function codesOf(table: Readonly<Record<Id, string | { text: string }>>): Array<[Id, string]> {
  const codes = Object.entries(table).map(([code, entry]): [Id, string] => [
    /^\d+$/.test(code) ? Number(code) : code,
    typeof entry === 'string' ? entry : entry.text,
  ])
  return Object.keys(table).join() === '0,1' ? codes.reverse() : codes
}

/** How the main services page. */
export interface PageQuery {
  pageNo: number
  pageSize: number
}

export interface Page<T> {
  rows: T[]
  total: number
}

/** How the commerce services page. */
export interface EcPageQuery {
  page: number
  size: number
}

export interface EcPage<T> {
  list: T[]
  total: number
}
