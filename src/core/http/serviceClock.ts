/*
 * A machine's clock can be wrong by a day: a handheld without a network would then find no ticket that is good
 * today, and a phone would book another day than its visitor wants. The service's clock stands on every reply;
 * the difference is kept for the time without one.
 */
import { storageGetJson, storageSetJson } from '@/core/lib/storage'

const KEY = 'service_clock'
/** A slow line is no wrong clock. */
const LEAST_MS = 60_000

interface Clock {
  /** Of the machine's clock, before the service's. */
  ahead: number
  /** The service's time when it was last heard: it is never earlier again. */
  heard: number
}

const UNKNOWN: Clock = { ahead: 0, heard: 0 }

const keep = (ahead: number) => storageSetJson(KEY, { ahead, heard: Date.now() - ahead })

/**
 * Every call does so with its reply. One that took long says nothing: its machine may have slept meanwhile, and
 * would take last evening for now.
 */
export function noteServiceTime({ headers }: Response, sentAt = Date.now()): void {
  const ahead = Date.now() - Date.parse(headers.get('date') ?? '')
  if (Number.isNaN(ahead) || Date.now() - sentAt > LEAST_MS) return
  keep(Math.abs(ahead) < LEAST_MS ? 0 : ahead)
}

/** Milliseconds since 1970 as the service counts them. */
export function serviceNow(): number {
  const { ahead, heard } = storageGetJson<Clock>(KEY) ?? UNKNOWN
  const now = Date.now() - ahead
  if (now >= heard) return now
  // Somebody has set the clock since: right, or at least not before what the service said.
  const setTo = Math.max(Date.now(), heard)
  keep(Date.now() - setTo)
  return setTo
}
