import type { Settings } from '../src/core/settings'
import { people } from './accounts/people'
import { callerOf, setDemoPasswords, sessions, users, type Session } from './accounts/users'
import { areas, orderListeners } from './areas'
import { createFetch } from './core/service'
import { World, type Table } from './core/world'
import { addOrderListeners } from './orders/orderEvents'
import { assignAdmin } from './tenants/tenantAdmin'
import { whyClosed, tenants } from './tenants/tenantBook'
import { OUTSIDE_PATH } from './weather/outsidePath'

export interface DemoOptions {
  /** Milliseconds since 1970; the machine's clock when left out. */
  now?: () => number
  /** The password for a user name. A random one is made when this returns none. */
  password?: (username: string) => string | undefined
  /** Receives the SMS that a real service would send. */
  sendSms?: (line: string) => void
  /** For how many days back sales are seeded. A year fills every report, but takes longer to start. */
  pastDays?: number
  /** For how many hours simulated visitors go on buying tickets and entering the park. */
  hoursAhead?: number
  /** The previous service, which this one replaces. Its users stay signed in. */
  previousService?: { world: Pick<World, 'secretKey'>; sessions: Table<Session> }
}

/** Creates a platform service with seeded records in memory, for development, tests and demonstrations. */
export function createDemoService({
  now = () => Date.now(),
  password,
  sendSms = () => {},
  pastDays,
  hoursAhead,
  previousService,
}: DemoOptions = {}) {
  const world = new World({ now }, sendSms, pastDays, hoursAhead, previousService?.world.secretKey)
  addOrderListeners(world.platform, orderListeners)
  // The newest tenant has no administrator yet, so that the operator can assign one.
  for (const tenant of tenants(world.platform).where(({ createdOn }) => createdOn < world.platform.day(-50)))
    if (!tenant.adminId) assignAdmin(world.platform, tenant, {})
  const passwords = setDemoPasswords(world.platform, password)
  const signedIn = sessions(world.platform)
  // Drops the sessions of accounts that don't exist here. They were registered later, and their ids will be reused.
  for (const session of previousService?.sessions.all() ?? [])
    if (users(world.platform).find(session.userId)) signedIn.add(session)
  const { fetch, route } = createFetch({
    world,
    areas,
    callerOf: (token) => callerOf(world.platform, token),
    whyClosed,
  })

  const settings = {
    demoAccounts: people.map(({ card }) => ({ ...card, password: passwords.get(card.username)! })),
    footNote: '演示环境 · 数据每日重建',
    defaultPlace: { name: '澄湾', district: '宁波市', street: '澄湾镇', lng: 121.94, lat: 30.13 },
    forecastService: OUTSIDE_PATH,
    placeNameService: OUTSIDE_PATH,
    serviceHotline: '0574-66180000',
    tripDestinations: ['澄湾', '宁波', '舟山'],
  } satisfies Partial<Settings>

  return { fetch, route, world, settings, sessions: signedIn }
}

export type DemoService = ReturnType<typeof createDemoService>
