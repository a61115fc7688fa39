import { expect, it, vi } from 'vitest'
import { createDemoService } from './index'
import { pending } from './pending'

type Call = (...given: unknown[]) => Promise<unknown>

const catalogue = import.meta.glob<Record<string, Record<string, Call>>>(
  ['@/core/api/**/*.ts', '!../src/core/api/**/*.test.ts'],
  { eager: true },
)

/** Makes every call of the client once and notes its method and path. */
async function callsOfTheClient(): Promise<Map<string, string>> {
  const calls = new Map<string, string>()
  for (const services of Object.values(catalogue)) {
    for (const [service, keys] of Object.entries(services)) {
      for (const [key, call] of Object.entries(keys)) {
        const sent = await requestOf(call)
        calls.set(`${service}.${key}`, sent)
      }
    }
  }
  return calls
}

async function requestOf(call: Call): Promise<string> {
  let sent = ''
  const note = (method: string, path: string) => (sent = `${method} ${path.replace(/\?.*/, '')}`)
  // The one upload that shows its progress goes another way.
  vi.stubGlobal(
    'XMLHttpRequest',
    class {
      upload = {}
      status = 200
      onload = () => {}
      open = note
      setRequestHeader() {}
      send = () => this.onload()
    },
  )
  vi.stubGlobal('fetch', async (path: string, init: RequestInit) => {
    note(init.method!, path)
    return Response.json({ code: 0 })
  })
  await call('ID', 'ID', 'ID', 'ID').catch(() => {})
  return sent
}

it('meets a route of the demo service with every call of the client', async () => {
  const { route } = createDemoService()
  const calls = await callsOfTheClient()
  const lost = [...calls].filter(([, sent]) => !route(...(sent.split(' ') as [string, string])))
  expect(lost).toEqual([])

  const waiting = [...calls.values()].filter((sent) => {
    const { name } = route(...(sent.split(' ') as [string, string]))!
    return pending.includes(name)
  })
  console.log(`${waiting.length} of ${calls.size} calls are not answered by the demo service yet`)
})
