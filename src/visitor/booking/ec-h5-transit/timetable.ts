import type { TransitDeparture, TransitLine, TransitStop } from '@/core/records/ec/bookings'

/** Rows that come as a list or as its JSON text; none from anything else. */
function listIn<Row>(value: Row[] | string | null | undefined): Row[] {
  try {
    const list: unknown = typeof value === 'string' ? JSON.parse(value) : value
    return Array.isArray(list) ? list.filter(Boolean) : []
  } catch {
    return []
  }
}

/** In the line's order, each with the number to show. */
export const stopsOf = ({ stopsJson }: TransitLine): Array<{ number: number; name: string }> =>
  listIn<TransitStop>(stopsJson)
    .sort((a, b) => (a.seq ?? 0) - (b.seq ?? 0))
    .map(({ seq, name }, at) => ({ number: seq || at + 1, name }))

export const departuresOf = ({ schedulesJson }: TransitLine): TransitDeparture[] =>
  listIn<TransitDeparture>(schedulesJson)
