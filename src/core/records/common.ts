/** Numbers and codes of records travel as either. */
export type Id = string | number

/** A mobile phone's number, without blanks. */
export const MOBILE_PATTERN = /^1[3-9]\d{9}$/

/** What a code table holds for a code that came as data; undefined for a code that it doesn't know. */
export const fromTable = <T>(
  table: Readonly<Record<string, T>>,
  code: Id | null | undefined,
): T | undefined => (Object.hasOwn(table, code ?? '') ? table[code ?? ''] : undefined)

interface CodeEntry {
  text: string
  /** Stands behind the others: objects sort whole numbers, and "停用" (0) would come before "启用" (1). */
  last?: true
}

/** The codes of a table with their names, in its order; whole numbers, which objects keep as texts, are numbers again. */
export const codesOf = (table: Readonly<Record<Id, string | CodeEntry>>): Array<[Id, string]> =>
  Object.entries(table)
    .map(([code, entry]) => [code, typeof entry === 'string' ? { text: entry } : entry] as const)
    .sort(([, a], [, b]) => Number(!!a.last) - Number(!!b.last))
    .map(([code, { text }]) => [/^\d+$/.test(code) ? Number(code) : code, text])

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
