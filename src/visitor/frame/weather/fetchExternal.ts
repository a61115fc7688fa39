import { queryText } from '@/core/http/transport'

/** Calls a service outside the platform: without the session's token, and with a short timeout. */
export async function fetchExternal<T>(address: string, timeoutMs: number, query: object): Promise<T> {
  const controller = new AbortController()
  const timer = setTimeout(() => controller.abort(), timeoutMs)
  try {
    const reply = await fetch(address + queryText(query), { signal: controller.signal })
    if (!reply.ok) throw new Error(`HTTP ${reply.status}`)
    return await reply.json()
  } finally {
    clearTimeout(timer)
  }
}
