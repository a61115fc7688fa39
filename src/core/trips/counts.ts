import { NO_VALUE } from '@/core/lib/money'
import { fromTable } from '@/core/records/common'
import { TRIP_TRANSPORTS, type NamedCount, type TripFigures } from '@/core/records/ec/trips'

/** A code that is newer than this client stands for itself. */
export const transportText = (code: string | undefined): string =>
  fromTable(TRIP_TRANSPORTS, code) ?? (code || NO_VALUE)

export const transportCounts = ({ transportDist }: TripFigures): NamedCount[] =>
  (transportDist ?? []).map(({ code, cnt }) => ({ name: transportText(code), cnt }))
