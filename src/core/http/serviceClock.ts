/*
 * A machine's clock can be wrong, even by a day. An offline handheld would then reject today's tickets, and a
 * phone would book the wrong day. Every response has the service's time in its "Date" header; the difference
 * is stored, so that it also corrects the clock offline.
 */
import { storageGetJson, storageSetJson } from '@/core/lib/storage'

const KEY = 'service_clock'
/** A smaller difference is network delay, not a wrong clock. */
const TOLERANCE_MS = 60_000

/** As it is in local storage, so the names can't change. */
interface Clock {
  /** Milliseconds that the machine's clock is ahead of the service's; negative when it is behind. */
  ahead: number
  /** The service's time at its last response, in milliseconds since 1970. It can't be earlier now. */
  heard: number
}

const UNKNOWN: Clock = { ahead: 0, heard: 0 }

const saveClock = (ahead: number) => storageSetJson(KEY, { ahead, heard: Date.now() - ahead })

/**
 * Called with every response. One that took over a minute is ignored: the machine may have slept meanwhile,
 * and the response would be hours old.
 */
export function noteServiceTime({ headers }: Response, sentAt = Date.now()): void {
  const ahead = Date.now() - Date.parse(headers.get('date') ?? '')
  if (Number.isNaN(ahead) || Date.now() - sentAt > TOLERANCE_MS) return
  saveClock(Math.abs(ahead) < TOLERANCE_MS ? 0 : ahead)
}

/** The service's current time in milliseconds since 1970. */
export function serviceNow(): number {
  const { ahead, heard } = storageGetJson<Clock>(KEY) ?? UNKNOWN
  const now = Date.now() - ahead
  if (now >= heard) return now
  // The machine's clock was set back since the last response: trust it, but never go behind that response.
  const corrected = Math.max(Date.now(), heard)
  saveClock(Date.now() - corrected)
  return corrected
}
