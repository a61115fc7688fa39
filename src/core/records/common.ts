/*
 * Types that end in `…Write` are what the client sends to create or change a record. Types that end in `…Query`
 * are filters and other query parameters.
 *
 * Fields of records have the same endings everywhere. Unless a comment says otherwise:
 * - `…Time`, `…At`: date-time like "2027-01-31 08:05:09"; show it with `formatDateTime`
 * - `…Date`: date like "2027-01-31"
 * - `openTime`: opening hours as free text, like "08:00-18:00"
 * - `…Cent`: whole cents; `…Yuan`: yuan, as a number or as a text with two decimals
 * - `…Desc`, `…Text`: a label that can be shown to users
 * - `…Mask`: partly hidden, like "139****0007"
 */

/** Services send ids as numbers or as texts. */
export type Id = string | number

/** A mobile phone number without blanks, like "13900000007". */
export const MOBILE_PATTERN = /^1[3-9]\d{9}$/

/** Looks up a code in a table; undefined for an unknown one. Also safe for codes like "constructor". */
export const fromTable = <T>(
  table: Readonly<Record<string, T>>,
  code: Id | null | undefined,
): T | undefined => (Object.hasOwn(table, code ?? '') ? table[code ?? ''] : undefined)

interface CodeEntry {
  text: string
  /** Moves the entry to the end. Objects sort numeric keys, so "停用" (0) would come before "启用" (1). */
  last?: true
}

/** The codes of a table with their labels, in the order for a select. Numeric codes become numbers again. */
export const codesOf = (table: Readonly<Record<Id, string | CodeEntry>>): Array<[Id, string]> =>
  Object.entries(table)
    .map(([code, entry]) => [code, typeof entry === 'string' ? { text: entry } : entry] as const)
    .sort(([, a], [, b]) => Number(!!a.last) - Number(!!b.last))
    .map(([code, { text }]) => [/^\d+$/.test(code) ? Number(code) : code, text])

/** Page of a list of the main services. */
export interface PageQuery {
  /** Starts at 1. */
  pageNo: number
  pageSize: number
}

export interface Page<T> {
  rows: T[]
  /** Number of rows on all pages. */
  total: number
}

/** Page of a list of the commerce services. */
export interface EcPageQuery {
  /** Starts at 1. */
  page: number
  size: number
}

export interface EcPage<T> {
  list: T[]
  /** Number of rows on all pages. */
  total: number
}
