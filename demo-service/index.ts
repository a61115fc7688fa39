import type { Settings } from '../src/core/settings'
import { accountArea, callerOf, givePasswords } from './accounts/accounts'
import { backgroundArea } from './backgrounds/backgrounds'
import { cardArea } from './cards/cards'
import { checkArea } from './checks/checks'
import type { Area } from './core/call'
import { fileArea } from './core/files'
import { createFetch } from './core/service'
import { World } from './core/world'
import { appearanceArea } from './ec/appearance/appearance'
import { deviceArea } from './devices/devices'
import { sceneryArea } from './core/scenery'
import { bookingArea } from './ec/bookings/bookings'
import { couponArea } from './ec/coupons/coupons'
import { merchantArea } from './ec/merchants/merchants'
import { shopOrderArea } from './ec/orders/orders'
import { paymentArea } from './ec/orders/payments'
import { productArea } from './ec/products/products'
import { ticketShopArea } from './ec/tickets/tickets'
import { visitorArea } from './ec/visitors/visitors'
import { travellerArea } from './travellers/travellers'
import { orderArea } from './orders/orders'
import { pending } from './pending'
import { people } from './accounts/people'
import { refundArea } from './refunds/refunds'
import { releaseArea } from './stock/release'
import { saleModeArea } from './saleModes/saleModes'
import { reportArea } from './reports/reports'
import { scenicArea } from './scenic/scenic'
import { scheduleArea } from './rota/rota'
import { shiftArea } from './shifts/shifts'
import { stockArea } from './stock/stock'
import { stockAlertArea } from './stock/stockAlerts'
import { tenantArea } from './tenants/tenants'
import { ticketArea } from './tickets/tickets'

/** The areas of the service, each in the file that bears the name of its records and calls. */
const areas: Area[] = [
  fileArea,
  accountArea,
  scenicArea,
  ticketArea,
  stockArea,
  releaseArea,
  stockAlertArea,
  orderArea,
  refundArea,
  checkArea,
  deviceArea,
  shiftArea,
  travellerArea,
  sceneryArea,
  merchantArea,
  productArea,
  visitorArea,
  couponArea,
  bookingArea,
  ticketShopArea,
  shopOrderArea,
  paymentArea,
  saleModeArea,
  cardArea,
  reportArea,
  scheduleArea,
  tenantArea,
  backgroundArea,
  appearanceArea,
]

export interface DemoOptions {
  /** Milliseconds since 1970; the machine's clock when left out. */
  now?: () => number
  /** The password of a user name; where it gives none, one is made. */
  password?: (username: string) => string | undefined
  /** Receives SMS codes and whatever else would leave the service. */
  tell?: (line: string) => void
  /** How far back the seeded sales go: a year fills every report, but takes its time. */
  pastDays?: number
}

/** A platform service with seeded records in memory, for every screen, test and demonstration. */
export function createDemoService({
  now = () => Date.now(),
  password,
  tell = () => {},
  pastDays,
}: DemoOptions = {}) {
  const world = new World({ now }, tell, pastDays)
  const given = givePasswords(world, password)
  const { fetch, route } = createFetch({
    world,
    areas,
    pending,
    callerOf: (token) => callerOf(world, token),
  })

  const settings = {
    demoAccounts: people.map(({ username, role, desc, to, tagType }) => ({
      username,
      role,
      desc,
      to,
      tagType,
      password: given.get(username)!,
    })),
    footNote: '演示环境 · 数据每日重建',
    defaultPlace: { name: '澄湾' },
  } satisfies Partial<Settings>

  return { fetch, route, world, settings }
}

export type DemoService = ReturnType<typeof createDemoService>
