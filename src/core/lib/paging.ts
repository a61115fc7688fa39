/** What services answer for a list: the rows bare, or in a page under one of four names. */
export type PageReply<Row> =
  | Row[]
  | {
      rows?: Row[] | null
      list?: Row[] | null
      items?: Row[] | null
      records?: Row[] | null
      total?: number
      /** Where a service chooses them itself. */
      page?: number
      size?: number
    }
  | null
  | undefined

/** The rows of a reply. Anything that holds none counts as an empty list. */
export function pageRows<Row>(reply: PageReply<Row>): Row[] {
  const rows = Array.isArray(reply) ? reply : (reply?.rows ?? reply?.list ?? reply?.items ?? reply?.records)
  return Array.isArray(rows) ? rows : []
}

type LoadPage<Row> = (page: number) => Promise<PageReply<Row>>

async function* pagesOf<Row>(load: LoadPage<Row>): AsyncGenerator<Row[]> {
  let read = 0
  for (let page = 1; ; page++) {
    const reply = await load(page)
    const rows = pageRows(reply)
    yield rows
    read += rows.length
    const total = Array.isArray(reply) ? 0 : (reply?.total ?? 0)
    if (!rows.length || read >= total) return
  }
}

/** Every row of a list that comes in pages, for a choice that must offer them all. */
export async function everyRow<Row>(load: LoadPage<Row>): Promise<Row[]> {
  const all: Row[] = []
  for await (const rows of pagesOf(load)) all.push(...rows)
  return all
}

/** One row of such a list, for records that can't be asked for by themselves. Reads no further than needed. */
export async function findRow<Row>(
  load: LoadPage<Row>,
  fits: (row: Row) => boolean,
): Promise<Row | undefined> {
  for await (const rows of pagesOf(load)) {
    const found = rows.find(fits)
    if (found) return found
  }
}
