import { formatYuan, type Figure } from '@/core/lib/money'
import { findRow, type PageReply } from '@/core/lib/paging'
import type { EcPageQuery, Id } from '@/core/records/common'

/** What the office looks for; each list has some of it. */
export interface CatalogueFilter {
  keyword?: string
  status?: number
  category?: string
  facilityType?: string
}

/** A list that the office keeps for visitors, as `CatalogueList` and `CatalogueDialog` know it. */
export interface Catalogue<Row, Form, Write> {
  /** What one of its records is called. */
  kind: string
  idOf: (row: Row) => Id
  formOf: (row?: Row) => Form
  writeOf: (form: Form) => Write
  page: (query: EcPageQuery & CatalogueFilter) => Promise<PageReply<Row>>
  create: (body: Write) => Promise<unknown>
  update: (id: Id, body: Write) => Promise<unknown>
  remove: (id: Id) => Promise<unknown>
}

/** A record as it is by now. It may have another name than in the list, so it is looked for among all. */
export const recordNow = <Row>(
  { page, idOf }: Pick<Catalogue<Row, never, never>, 'page' | 'idOf'>,
  row: Row,
): Promise<Row | undefined> =>
  findRow(
    (number) => page({ page: number, size: 100 }),
    (one) => idOf(one) === idOf(row),
  )

/** For a column whose head names the unit. */
export const amountText = (yuan: Figure): string => formatYuan(yuan).replace('¥', '')
