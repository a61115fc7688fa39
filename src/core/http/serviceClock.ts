/*
 * A machine's clock can be wrong by a day: a handheld without a network would then find no ticket that is good
 * today, and a phone would book another day than its visitor wants. The service's clock stands on every reply;
 * the difference is kept for the time without one.
 */
import { dateOffset } from '@/core/lib/dates'
import { storageGet, storageSet } from '@/core/lib/storage'

const KEY = 'clock_ahead'
/** A slow line is no wrong clock. */
const LEAST_MS = 60_000

/** Every call does so with its reply. */
export function noteServiceTime({ headers }: Response): void {
  const ahead = Date.now() - Date.parse(headers.get('date') ?? '')
  if (!Number.isNaN(ahead)) storageSet(KEY, String(Math.abs(ahead) < LEAST_MS ? 0 : ahead))
}

/** Milliseconds since 1970 as the service counts them. */
export const serviceNow = (): number => Date.now() - (Number(storageGet(KEY)) || 0)

/** The park's date so many days from today. */
export const serviceDay = (ahead = 0): string => dateOffset(ahead, serviceNow())
