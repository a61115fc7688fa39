import { NO_VALUE } from '@/core/lib/money'
import { fromTable } from './common'

/** The name of a code; one that is newer than this client stands for itself. */
export const nameIn = (table: Readonly<Record<string, string>>, code: string | null | undefined): string =>
  fromTable(table, code) ?? (code || NO_VALUE)
