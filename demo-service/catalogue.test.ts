import { readdirSync } from 'node:fs'
import { expect, it, vi } from 'vitest'
import { areas } from './areas'
import { createDemoService } from './index'

type Call = (...args: unknown[]) => Promise<unknown>

type Services = Record<string, Record<string, Call>>

/** Listed from the disk: the test runner caches `import.meta.glob`, which would miss new files. */
const files = readdirSync('src/core/api', { recursive: true, encoding: 'utf8' }).filter(
  (file) => file.endsWith('.ts') && !file.endsWith('.test.ts'),
)
const catalogue: Services[] = await Promise.all(
  files.map((file) => import(/* @vite-ignore */ `/src/core/api/${file}`)),
)

/** Makes every call of the client and returns their methods and paths. */
async function callsOfTheClient(): Promise<string[]> {
  const sent = new Set<string>()
  for (const service of catalogue.flatMap((services) => Object.values(services))) {
    for (const [key, call] of Object.entries(service)) {
      sent.add(await requestOf(call, 'ID'))
      // `save` creates a record without an id and changes one with an id.
      if (key === 'save') sent.add(await requestOf(call, { id: 'ID' }))
    }
  }
  return [...sent]
}

async function requestOf(call: Call, first: unknown): Promise<string> {
  let sent = ''
  const note = (method: string, path: string) => {
    sent = `${method} ${path.replace(/\?.*/, '')}`
  }
  // The upload with a progress bar uses XMLHttpRequest instead of fetch.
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
  await call(first, 'ID', 'ID', 'ID').catch(() => {})
  // An upload that can be cancelled takes an AbortSignal as its last argument, so 'ID' there made it fail.
  if (!sent) await call(first, 'ID').catch(() => {})
  return sent
}

/** Requests of browsers, session, payment page and weather that don't go through `src/core/api/`. */
const OTHER_REQUESTS = [
  'POST /api/v1/auth/refresh',
  'GET /api/v1/files/{id}',
  'GET /api/v1/files/scenery/{name}',
  'GET /api/v1/ec/pay/side/{payNo}',
  'POST /api/v1/ec/pay/side/{payNo}',
  'GET /api/v1/outside/v1/forecast',
  'GET /api/v1/outside/data/reverse-geocode-client',
]

it('answers only calls that the client makes', async () => {
  const { route } = createDemoService()
  const calls = await callsOfTheClient()
  const nameOf = (sent: string) => route(...(sent.split(' ') as [string, string]))?.name
  const used = new Set([...calls.map(nameOf), ...OTHER_REQUESTS])
  const answered = areas.flatMap((area) => Object.keys(area))
  expect(answered.filter((name) => !used.has(name))).toEqual([])

  const missing = calls.filter((sent) => !nameOf(sent))
  console.log(
    `No screen makes ${missing.length} of the client's ${calls.length} calls; the demo service doesn't answer them`,
  )
  // Lists all calls: SHOW=calls npx vitest run demo-service/catalogue.test.ts
  if (process.env.SHOW === 'calls') {
    const rows = areas
      .flatMap((area) => Object.entries(area))
      .map(([name, { access }]) => `${name}: ${access}`)
    console.log([...rows, ...missing.map((sent) => `${sent}: missing`)].sort().join('\n'))
  }
})
