/** What services answer for a list: the rows bare, or in a page under one of four names. */
export type PageReply<Row> =
  | Row[]
  | { rows?: Row[] | null; list?: Row[] | null; items?: Row[] | null; records?: Row[] | null; total?: number }
  | null
  | undefined

/** The rows of a reply. Anything that holds none counts as an empty list. */
export function pageRows<Row>(reply: PageReply<Row>): Row[] {
  const rows = Array.isArray(reply) ? reply : (reply?.rows ?? reply?.list ?? reply?.items ?? reply?.records)
  return Array.isArray(rows) ? rows : []
}

/** Every row of a list that comes in pages, for a choice that must offer them all. */
export async function everyRow<Row>(load: (page: number) => Promise<PageReply<Row>>): Promise<Row[]> {
  const rows: Row[] = []
  for (let page = 1; ; page++) {
    const reply = await load(page)
    const found = pageRows(reply)
    rows.push(...found)
    const total = Array.isArray(reply) ? 0 : (reply?.total ?? 0)
    if (!found.length || rows.length >= total) return rows
  }
}
