import { nameIn } from '@/core/records/nameIn'
import { TRIP_TRANSPORTS, type NamedCount, type TripFigures } from '@/core/records/ec/trips'

/** A code that is newer than this client stands for itself. */
export const transportText = (code: string | undefined): string => nameIn(TRIP_TRANSPORTS, code)

export const transportCounts = ({ transportDist }: TripFigures): NamedCount[] =>
  (transportDist ?? []).map(({ code, cnt }) => ({ name: transportText(code), cnt }))
