import { formatYuan, type NumberLike } from '@/core/lib/money'
import { findRow, type PageReply } from '@/core/lib/paging'
import type { EcPageQuery, Id } from '@/core/records/common'

/** Each list uses some of these filters. */
export interface CatalogueFilter {
  keyword?: string
  status?: number
  category?: string
  facilityType?: string
}

/** Describes a list of records, such as tour guides, for `CatalogueList` and `CatalogueDialog`. */
export interface Catalogue<Row, Form, Write> {
  /** What one record is called in titles and messages, such as "导游". */
  recordName: string
  idOf: (row: Row) => Id
  formOf: (row?: Row) => Form
  writeOf: (form: Form) => Write
  page: (query: EcPageQuery & CatalogueFilter) => Promise<PageReply<Row>>
  create: (body: Write) => Promise<unknown>
  update: (id: Id, body: Write) => Promise<unknown>
  remove: (id: Id) => Promise<unknown>
}

/** Loads the current version of a record. It is found by id, because its name may have changed. */
export const loadCurrentRecord = <Row>(
  { page, idOf }: Pick<Catalogue<Row, never, never>, 'page' | 'idOf'>,
  row: Row,
): Promise<Row | undefined> =>
  findRow(
    (pageNumber) => page({ page: pageNumber, size: 100 }),
    (one) => idOf(one) === idOf(row),
  )

/** An amount without "¥", for a column whose header names the unit. */
export const amountText = (yuan: NumberLike): string => formatYuan(yuan).replace('¥', '')
