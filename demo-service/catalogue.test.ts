import { readdirSync } from 'node:fs'
import { expect, it, vi } from 'vitest'
import { areas } from './areas'
import { createDemoService } from './index'

type Call = (...given: unknown[]) => Promise<unknown>

type Services = Record<string, Record<string, Call>>

/** Listed afresh: of a pattern, the test runner remembers the files that were there once. */
const files = readdirSync('src/core/api', { recursive: true, encoding: 'utf8' }).filter(
  (file) => file.endsWith('.ts') && !file.endsWith('.test.ts'),
)
const catalogue: Services[] = await Promise.all(
  files.map((file) => import(/* @vite-ignore */ `/src/core/api/${file}`)),
)

/** Makes every call of the client and notes its method and path. */
async function callsOfTheClient(): Promise<string[]> {
  const sent = new Set<string>()
  for (const service of catalogue.flatMap((services) => Object.values(services))) {
    for (const [key, call] of Object.entries(service)) {
      sent.add(await requestOf(call, 'ID'))
      // A record without an id is created, one that has its id is changed.
      if (key === 'save') sent.add(await requestOf(call, { id: 'ID' }))
    }
  }
  return [...sent]
}

async function requestOf(call: Call, given: unknown): Promise<string> {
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
  await call(given, 'ID', 'ID', 'ID').catch(() => {})
  // An upload that can be broken off takes a signal last, and nothing else in its place.
  if (!sent) await call(given, 'ID').catch(() => {})
  return sent
}

/** What browsers, the session, the payment side and the weather ask for without the client's calls. */
const ASKED_OTHERWISE = [
  'POST /api/v1/auth/refresh',
  'GET /api/v1/files/{id}',
  'GET /api/v1/files/scenery/{name}',
  'GET /api/v1/ec/pay/side/{payNo}',
  'POST /api/v1/ec/pay/side/{payNo}',
  'GET /api/v1/outside/v1/forecast',
  'GET /api/v1/outside/data/reverse-geocode-client',
]

it('answers only what the client asks for, under the same paths', async () => {
  const { route } = createDemoService()
  const calls = await callsOfTheClient()
  const nameOf = (sent: string) => route(...(sent.split(' ') as [string, string]))?.name
  const asked = new Set([...calls.map(nameOf), ...ASKED_OTHERWISE])
  const answered = areas.flatMap((area) => Object.keys(area))
  expect(answered.filter((name) => !asked.has(name))).toEqual([])

  const missing = calls.filter((sent) => !nameOf(sent))
  console.log(`${missing.length} of ${calls.length} calls are not answered by the demo service yet`)
  // For whoever builds the next ones: SHOW=calls npx vitest run demo-service/catalogue.test.ts
  if (process.env.SHOW === 'calls') {
    const rows = areas
      .flatMap((area) => Object.entries(area))
      .map(([name, { access }]) => `${name}: ${access}`)
    console.log([...rows, ...missing.map((sent) => `${sent}: missing`)].sort().join('\n'))
  }
})
