import { NO_VALUE } from '@/core/lib/money'
import { fromTable } from './common'

/** The label of a code. An unknown code is returned unchanged, a missing one as "—". */
export const nameIn = (table: Readonly<Record<string, string>>, code: string | null | undefined): string =>
  fromTable(table, code) ?? (code || NO_VALUE)
