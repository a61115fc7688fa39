/*
 * Works out which databases a tenant has, how many rows its main tables hold and whether its
 * terminals are fully registered, and exports the databases as CSV. Nothing is stored here:
 * databasesOf derives it all from the tenant, its devices and its records on each call, and
 * databaseList formats that same result. The names build on openedAs and createdOn instead of the
 * current name, so renaming a tenant doesn't change them.
 */
import type { TableCount, TenantDbArchive } from '../../src/core/records/tenants'
import { DEVICE_TYPES, type DeviceType } from '../../src/core/records/devices'
import { BYTE_ORDER_MARK, csvText } from '../../src/core/lib/download'
import { users } from '../accounts/users'
import { cards } from '../cards/cardBook'
import type { Scope } from '../core/world'
import { devices, type DeviceRecord } from '../devices/deviceBook'
import { products } from '../ec/products/productBook'
import { orderBook } from '../orders/orderBook'
import { ticketTypes } from '../tickets/ticketTypes'
import type { Tenant } from './tenantBook'
import { databaseInitials, databaseNameOf } from './tenantCodes'

/** Terminals that sell or check tickets have a database of their own. This is the device's part of its name. */
const TERMINALS: Partial<Record<DeviceType, string>> = {
  gate: 'GATE',
  tripod: 'GATE',
  flap: 'GATE',
  swing: 'GATE',
  simple_gate: 'GATE',
  main_kiosk: 'KIOSK',
  self: 'KIOSK',
  handheld: 'HAND',
  face: 'FACE',
  pc: 'PC',
}

export const mainDatabase = ({ openedAs, createdOn }: Tenant) => databaseNameOf(openedAs, 'MAIN', createdOn)
export const backupDatabase = ({ openedAs, createdOn }: Tenant) => databaseNameOf(openedAs, 'BAK', createdOn)

/**
 * The later of the two dates counts. For a tenant created on 2027-01-05, a device online since
 * 2026-12-30 gives 2027-01-05, and one since 2027-02-01 gives its own date. A device without an
 * online time adds an empty string, which sorts first and never wins.
 */
function terminalDatabase(
  { openedAs, createdOn }: Tenant,
  { deviceId, type, mac, onlineTime }: DeviceRecord,
) {
  // A terminal that is older than the tenant got its database when the tenant was created.
  const builtOn = [createdOn, onlineTime?.slice(0, 10) ?? ''].sort().at(-1)!
  // Several device types share a word, so the device id tells them apart: gate 7 becomes GATE07,
  // and an id of 100 or more keeps all its digits.
  const purpose = TERMINALS[type as DeviceType] + String(deviceId).padStart(2, '0')
  return {
    typeDesc: DEVICE_TYPES[type as DeviceType],
    mac,
    dbName: databaseNameOf(openedAs, purpose, builtOn),
    dbCreatedAt: builtOn,
  }
}

/** The databases of a tenant. There are no warnings, because records without a tenant can't exist here. */
export function databasesOf({ world }: Scope, tenant: Tenant): Required<TenantDbArchive> {
  // Devices and records are read in the scope of the tenant in question, which needn't be the one
  // of the caller.
  const tenantScope = world.tenant(tenant.tenantId)
  const terminals = devices(tenantScope)
    .where(({ type }) => type in TERMINALS)
    .map((device) => terminalDatabase(tenant, device))
  // One terminal without a MAC is enough to make the whole result unhealthy and to change the tip.
  const missingMacCount = terminals.filter(({ mac }) => !mac).length
  const counts: TableCount[] = [
    { label: '票型', table: 'ticket_type', rows: ticketTypes(tenantScope).all().length },
    { label: '门票订单', table: 'ticket_order', rows: orderBook(tenantScope).orders.length },
    { label: '会员卡', table: 'member_card', rows: cards(tenantScope).all().length },
    { label: '商品', table: 'ec_product', rows: products(tenantScope).all().length },
    { label: '设备', table: 'device', rows: devices(tenantScope).all().length },
    {
      label: '账号',
      table: 'sys_user',
      rows: users(tenantScope).where(({ tenantId }) => tenantId === tenant.tenantId).length,
    },
  ]
  return {
    dbAbbr: databaseInitials(tenant.openedAs),
    dbCreatedAt: tenant.createdOn,
    mainDbName: mainDatabase(tenant),
    backupDbName: backupDatabase(tenant),
    healthy: !missingMacCount,
    healthTip: missingMacCount
      ? `${missingMacCount} 台终端没有登记 MAC，终端库无法核对`
      : '主库、备份库与终端库一一对应，没有不属于本景区的数据',
    terminalCount: terminals.length,
    terminals,
    counts,
    warnings: [],
  }
}

export function databaseList(scope: Scope, tenant: Tenant): string {
  const { mainDbName, backupDbName, dbCreatedAt, terminals } = databasesOf(scope, tenant)
  // The main and backup databases belong to no device, so their MAC column stays empty. Each row
  // must keep the order of the headings below.
  const lines = [
    ['主数据库（本地）', '', mainDbName, dbCreatedAt],
    ['备份数据库（云端）', '', backupDbName, dbCreatedAt],
    ...terminals.map(({ typeDesc, mac, dbName, dbCreatedAt: builtOn }) => [typeDesc, mac, dbName, builtOn]),
  ]
  // The byte order mark lets spreadsheet programs such as Excel recognise UTF-8, without which the
  // Chinese headings could be garbled.
  return BYTE_ORDER_MARK + csvText([['类型', 'MAC', '库名', '建库日期'], ...lines])
}
