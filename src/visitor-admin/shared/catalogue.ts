import { formatYuan, type Figure } from '@/core/lib/money'
import type { PageReply } from '@/core/lib/paging'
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

/** For a column whose head names the unit. */
export const amountText = (yuan: Figure): string => formatYuan(yuan).replace('¥', '')
