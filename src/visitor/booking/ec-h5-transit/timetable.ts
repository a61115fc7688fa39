import { listIn } from '@/core/lib/listIn'
import type { TransitDeparture, TransitLine, TransitStop } from '@/core/records/ec/bookings'

/** The stops in the order of the line, each with the number to show. */
export const stopsOf = ({ stopsJson }: TransitLine): Array<{ number: number; name: string }> =>
  listIn<TransitStop>(stopsJson)
    .sort((a, b) => (a.seq ?? 0) - (b.seq ?? 0))
    .map(({ seq, name }, index) => ({ number: seq || index + 1, name }))

export const departuresOf = ({ schedulesJson }: TransitLine): TransitDeparture[] =>
  listIn<TransitDeparture>(schedulesJson)
