/** A list as services send it: a plain array, or a page that holds its rows under one of four names. */
export type PageReply<Row> =
  | Row[]
  | {
      rows?: Row[] | null
      list?: Row[] | null
      items?: Row[] | null
      records?: Row[] | null
      total?: number
      /** Present if the service chose the page or its size itself. */
      page?: number
      size?: number
    }
  | null
  | undefined

/** The rows of a response; empty if it has none. */
export function pageRows<Row>(reply: PageReply<Row>): Row[] {
  const rows = Array.isArray(reply) ? reply : (reply?.rows ?? reply?.list ?? reply?.items ?? reply?.records)
  return Array.isArray(rows) ? rows : []
}

type LoadPage<Row> = (page: number) => Promise<PageReply<Row>>

/** Loads one page after the other, until it has all rows. */
async function* loadPages<Row>(load: LoadPage<Row>): AsyncGenerator<Row[]> {
  let loadedCount = 0
  for (let page = 1; ; page++) {
    const reply = await load(page)
    const rows = pageRows(reply)
    yield rows
    loadedCount += rows.length
    const total = Array.isArray(reply) ? 0 : (reply?.total ?? 0)
    if (!rows.length || loadedCount >= total) return
  }
}

/** Loads all pages of a list, for a select that has to offer every row. */
export async function loadAllRows<Row>(load: LoadPage<Row>): Promise<Row[]> {
  const all: Row[] = []
  for await (const rows of loadPages(load)) all.push(...rows)
  return all
}

/** Loads pages until one contains the row, for records that can't be loaded by their id. */
export async function findRow<Row>(
  load: LoadPage<Row>,
  matches: (row: Row) => boolean,
): Promise<Row | undefined> {
  for await (const rows of loadPages(load)) {
    const found = rows.find(matches)
    if (found) return found
  }
}
