import type { Settings } from '../src/core/settings'
import { people } from './accounts/people'
import { callerOf, givePasswords, sessions, users, type Session } from './accounts/users'
import { areas, orderListeners } from './areas'
import { createFetch } from './core/service'
import { World, type Table } from './core/world'
import { listenToOrders } from './orders/orderNews'
import { assignAdmin } from './tenants/tenantAdmin'
import { closedFor, tenants } from './tenants/tenantBook'
import { OUTSIDE_PATH } from './weather/outsidePath'

export interface DemoOptions {
  /** Milliseconds since 1970; the machine's clock when left out. */
  now?: () => number
  /** The password of a user name; where it gives none, one is made. */
  password?: (username: string) => string | undefined
  /** Receives SMS codes and whatever else would leave the service. */
  tell?: (line: string) => void
  /** How far back the seeded sales go: a year fills every report, but takes its time. */
  pastDays?: number
  /** How long strangers go on buying and coming, so that the day passes while somebody looks. */
  hoursAhead?: number
  /** The service whose place it takes: who is signed in there stays so. */
  before?: { world: Pick<World, 'key'>; sessions: Table<Session> }
}

/** A platform service with seeded records in memory, for every screen, test and demonstration. */
export function createDemoService({
  now = () => Date.now(),
  password,
  tell = () => {},
  pastDays,
  hoursAhead,
  before,
}: DemoOptions = {}) {
  const world = new World({ now }, tell, pastDays, hoursAhead, before?.world.key)
  listenToOrders(world.platform, orderListeners)
  // The newest park still waits for its administrator.
  for (const tenant of tenants(world.platform).where(({ createdOn }) => createdOn < world.platform.day(-50)))
    if (!tenant.adminId) assignAdmin(world.platform, tenant, {})
  const given = givePasswords(world.platform, password)
  const signedIn = sessions(world.platform)
  // Whoever came later has no account here, and its number will be another's.
  for (const session of before?.sessions.all() ?? [])
    if (users(world.platform).find(session.userId)) signedIn.add(session)
  const { fetch, route } = createFetch({
    world,
    areas,
    callerOf: (token) => callerOf(world.platform, token),
    closedFor,
  })

  const settings = {
    demoAccounts: people.map(({ card }) => ({ ...card, password: given.get(card.username)! })),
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
