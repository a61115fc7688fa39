import type { Cents } from '@/core/lib/money'
/** The platform's own version, made up of those of its system lines. */
export interface PlatformVersionInfo {
  versionText: string
  lineText: string
  latestTitle: string
  logTotal: number
}

/** A system line for which upgrades are issued. */
export interface UpgradeSystem {
  key: string
  name: string
}

export const UPGRADE_SYSTEMS: readonly UpgradeSystem[] = [
  { key: 'ticket', name: '智慧景区票务系统' },
  { key: 'ecommerce', name: '电商平台（含实名制预约）' },
]

/** The operations centre's choices. */
export interface CloudDicts {
  scenicTypes?: Record<string, string>
  serviceItems?: string[]
  upgradeSystems?: readonly UpgradeSystem[]
}

/** Something that the operator sets for all tenants. The service names them; the client knows none by its key. */
export interface PlatformParam {
  configKey: string
  configName: string
  configValue: string
  /** "int" for a whole number; anything else is text. */
  valueType: string
  minValue?: number
  maxValue?: number
  defaultValue: string
  remark?: string
  isDefault: boolean
}

/** An account of the operations centre itself. */
export interface CentreAccount {
  userId: number
  username: string
  realName?: string
  phoneMask?: string
  roleName: string
  /** 1 in use. */
  status: number
  statusDesc: string
  lastLoginTime?: string
}

export interface CentreAccountList {
  items: CentreAccount[]
  /** The role that all of them have. */
  roleId?: number
  roleCode?: string
  roleName?: string
  permCount?: number
}

/** Where somebody signed in; a code without a name is shown as it is, as are the terminals of the login pages. */
export const TERMINAL_CODES: Readonly<Record<string, { ofAccount?: string; ofRecord: string }>> = {
  pc: { ofAccount: 'PC 端', ofRecord: '电脑端' },
  kiosk: { ofAccount: '自助机', ofRecord: '自助机' },
  handheld: { ofAccount: '手持机', ofRecord: '手持机' },
  h5: { ofAccount: '移动端 H5', ofRecord: '移动端' },
  app: { ofRecord: 'APP' },
  cloud: { ofRecord: '云端运营' },
}

export interface LoginRecord {
  username?: string
  realName?: string
  terminal?: string
  ip?: string
  /** This machine, the local network or a public one. */
  location?: string
  loginTime: string
  /** Missing while the session goes on. */
  logoutTime?: string
  durationText?: string
  /** 1 when it went through. */
  result: number
  resultDesc: string
  failReason?: string
}

/** A month and what it came to: "2026-01". */
export interface MonthPoint {
  name: string
  value: number
}

/** The whole platform's figures. Money is in cents, a trend's oldest month stands first. */
export interface PlatformDashboard {
  /** Customers of the platform. */
  userCount?: number
  userAccountCount?: number
  ticketRevenueCent?: Cents
  ecRevenueCent?: Cents
  serviceFeeCent?: Cents
  deviceOnline?: number
  deviceTotal?: number
  newUserTrend?: MonthPoint[]
  ticketRevenueTrend?: MonthPoint[]
  ecRevenueTrend?: MonthPoint[]
  scenicTypePie?: Array<{ name: string; value: number }>
  scenicTypeCompare?: Array<{ name: string; ticketCent: Cents; ecCent: Cents }>
  ecProductPie?: Array<{ name: string; value: number }>
  deviceTypePie?: DeviceTypeCount[]
}

export interface DeviceTypeCount {
  name: string
  online: number
  total: number
}

/** The target of an upgrade of all system lines. */
export const ALL_SYSTEMS = 'all'

/** A customer of the platform with the system lines that it subscribes to, and the version of each. */
export interface UpgradeTenantRow {
  tenantId: number
  tenantName: string
  scenicIdNo?: string
  tenantCode?: string
  systemKeys?: string[]
  systems?: UpgradeSystem[]
  ticketVersion?: string
  ecVersion?: string
  /** How its last upgrade ended. */
  lastStatus?: number
  lastStatusDesc?: string
  lastTargetDesc?: string
  lastTime?: string
}

export interface UpgradeRequest {
  tenantIds: number[]
  /** The key of a system line, or `ALL_SYSTEMS`. */
  target: string
}

/** Counted by customer. */
export interface UpgradeIssueResult {
  total: number
  success: number
  failed: number
  failedNames?: string[]
  /** The version reached, when the service names one. */
  toVer?: string
}

/** An upgrade of one customer. */
export interface UpgradeRecord {
  tenantName: string
  scenicIdNo?: string
  targetDesc?: string
  fromVer?: string
  toVer?: string
  status: number
  statusDesc: string
  operator: string
  startTime: string
  finishTime?: string
}

/** A change of the platform's version: a release, or an upgrade that was issued. */
export interface VersionLogEntry {
  id: number
  changeText: string
  targetName: string
  /** "MULTI" when it concerns several system lines or customers. */
  scope: string
  scopeText: string
  title: string
  itemCount: number
  hasDetail: boolean
  items?: string[]
  tenantCount?: number
  /** "OTA" for an upgrade that was issued. */
  source: string
  sourceText: string
  releaseTime?: string
  operator: string
}

/** A stand-alone installation in a scenic area, as it reports itself. Only figures leave the area. */
export interface EdgeNode {
  node_name: string
  node_code: string
  tenant_name?: string
  app_version: string
  /** Set by the service after three missed heartbeats. */
  offline_flag?: boolean | number
  db_table_count?: number
  db_size_mb?: number
  order_count?: number
  check_count?: number
  last_heartbeat_at?: string
  last_backup_at?: string
  last_backup_file?: string
}
