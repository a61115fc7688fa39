import type { RoleCode } from '../../src/core/records/accounts'
import { platformWide, remembered } from '../core/world'

/** What the permission points of a role can open: pages, and what is done on them. */
const MANAGEMENT = [
  'menu:scenic',
  'menu:dashboard',
  'menu:ticket',
  'menu:ticket:type',
  'menu:ticket:stock',
  'menu:ticket:shift',
  'menu:ticket:mode',
  'menu:ticket:schedule',
  'menu:order',
  'menu:order:list',
  'menu:order:refund',
  'menu:card',
  'menu:card:list',
  'menu:device',
  'menu:device:monitor',
  'menu:device:offline',
  'menu:repair:order',
  'menu:repair:staff',
  'menu:agency',
  'menu:ota',
  'menu:team:review',
  'menu:report',
  'menu:sentiment',
  'menu:system:ui',
  'menu:system:user',
] as const
const ACTIONS = [
  'agency:manage',
  'card:activate',
  'card:freeze',
  'card:issue',
  'card:refund',
  'device:activate',
  'device:cmd',
  'order:exchange',
  'order:refund:custom',
  'order:refund:full',
  'ota:manage',
  'repair:order:urge',
  'repair:staff:edit',
  'report:analysis',
  'report:export',
  'scenic:info:edit',
  'stock:quota:edit',
  'team:review',
  'ticket:channel:auth',
  'ticket:mode:edit',
  'ticket:type:edit',
  'ui:bg:manage',
] as const
const COMMERCE = [
  'ec:menu',
  'ec:report:view',
  'ec:product:manage',
  'ec:product:admin',
  'ec:order:verify',
  'ec:order:refund',
  'ec:merchant:manage',
  'ec:merchant:grant',
  'ec:guide:manage',
  'ec:tourguide:manage',
  'ec:hanfu:manage',
  'ec:facility:manage',
  'ec:appointment:manage',
  'ec:dist:manage',
  'ec:ai:manage',
  'ec:suggestion:manage',
  'ec:theme:manage',
  'ec:module:manage',
  'ec:buddy:manage',
  'ec:welcome:manage',
  'ec:skin:manage',
  'ec:drive:manage',
  'ec:comfort:manage',
  'ec:trip:manage',
  'ec:platform:info:manage',
  'menu:ec:ai:nearby',
  'member:account:manage',
  'annual:pass:manage',
  'realname:book:manage',
] as const

export type Permission = (typeof MANAGEMENT | typeof ACTIONS | typeof COMMERCE)[number]

/** What a call can ask of its caller. */
export type Right = RoleCode | Permission

/** Who sells tickets, and who stands at a counter or looks after those who do. */
export const SELLERS = ['SELLER', 'INSPECTOR', 'SCENIC_ADMIN'] as const
export const COUNTER = [...SELLERS, 'LEADER', 'FINANCE'] as const

/** The permission codes of each role; a change takes effect at the next sign-in. */
export const rolePermissions = platformWide(
  remembered(
    () =>
      new Map<string, string[]>([
        ['PLATFORM_ADMIN', []],
        ['SCENIC_ADMIN', [...MANAGEMENT, ...ACTIONS, ...COMMERCE]],
        [
          'FINANCE',
          [
            ...['menu:dashboard', 'menu:report', 'menu:order', 'menu:order:list', 'menu:order:refund'],
            ...['menu:ticket:shift', 'menu:agency', 'report:export', 'report:analysis'],
          ],
        ],
        ['LEADER', ['menu:dashboard', 'menu:report', 'order:refund:custom']],
        ['SELLER', ['order:refund:full', 'order:exchange', 'card:activate']],
        ['INSPECTOR', ['card:activate']],
        ['MERCHANT', []],
        ['AGENCY', ['menu:team:book']],
        ['MAINTAINER', []],
        ['KIOSK', []],
        ['VISITOR', []],
      ]),
  ),
)
