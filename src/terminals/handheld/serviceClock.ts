/*
 * A machine's clock can be wrong by a day, and without a network it would find no ticket that is good today.
 * The service's clock stands on every reply; the difference is kept for the time without one.
 */
import { formatDate } from '@/core/lib/dates'
import { storageGet, storageSet } from '@/core/lib/storage'

const KEY = 'hh_clock_ahead'
/** A slow line is no wrong clock. */
const LEAST_MS = 60_000

/** Sends a call as usual and looks at the time on its reply. */
export const noteServiceTime: typeof fetch = async (...call) => {
  const reply = await fetch(...call)
  const ahead = Date.now() - Date.parse(reply.headers.get('date') ?? '')
  if (!Number.isNaN(ahead)) storageSet(KEY, String(Math.abs(ahead) < LEAST_MS ? 0 : ahead))
  return reply
}

/** Milliseconds since 1970 as the service counts them. */
export const serviceNow = (): number => Date.now() - (Number(storageGet(KEY)) || 0)

export const serviceDay = (): string => formatDate(serviceNow())
