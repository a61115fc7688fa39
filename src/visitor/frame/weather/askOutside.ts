import { queryText } from '@/core/http/transport'

/** Asks a host that is no part of the platform: it learns nothing of the session, and nobody waits long for it. */
export async function askOutside<T>(address: string, patienceMs: number, query: object): Promise<T> {
  const stop = new AbortController()
  const timer = setTimeout(() => stop.abort(), patienceMs)
  try {
    const reply = await fetch(address + queryText(query), { signal: stop.signal })
    if (!reply.ok) throw new Error(`HTTP ${reply.status}`)
    return await reply.json()
  } finally {
    clearTimeout(timer)
  }
}
