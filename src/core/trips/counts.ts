import { nameIn } from '@/core/records/nameIn'
import { TRIP_TRANSPORTS, type NamedCount, type TripFigures } from '@/core/records/ec/trips'

/** Returns the code itself if the client doesn't know it. */
export const transportText = (code: string | undefined): string => nameIn(TRIP_TRANSPORTS, code)

export const transportCounts = ({ transportDist }: TripFigures): NamedCount[] =>
  (transportDist ?? []).map(({ code, cnt }) => ({ name: transportText(code), cnt }))
