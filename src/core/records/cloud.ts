import type { Cents } from '@/core/lib/money'

/** The platform's current version, as texts to show. */
export interface PlatformVersionInfo {
  versionText: string
  /** The versions of all system lines. */
  lineText: string
  latestTitle: string
  logTotal: number
}

/** A part of the platform that is upgraded separately. */
export interface UpgradeSystem {
  key: string
  name: string
}

export const UPGRADE_SYSTEMS: readonly UpgradeSystem[] = [
  { key: 'ticket', name: '智慧景区票务系统' },
  { key: 'ecommerce', name: '电商平台（含实名制预约）' },
]

/** Options for the selects of the operations centre. */
export interface CloudDicts {
  scenicTypes?: Record<string, string>
  serviceItems?: string[]
  upgradeSystems?: readonly UpgradeSystem[]
}

/** A setting for the whole platform. The service defines which settings there are. */
export interface PlatformParam {
  configKey: string
  configName: string
  configValue: string
  /** "int" for a whole number; any other value means text. */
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
  /** 1 enabled; any other value disabled. */
  status: number
  statusDesc: string
  lastLoginTime?: string
}

export interface CentreAccountList {
  items: CentreAccount[]
  /** The role of all these accounts. */
  roleId?: number
  roleCode?: string
  roleName?: string
  permCount?: number
}

/**
 * Labels for the device type of a sign-in: on the user's account page and in the login records. Unknown codes
 * are shown unchanged.
 */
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
  /** Text: this computer, the local network or a public network. */
  location?: string
  loginTime: string
  /** Missing until the user signs out. */
  logoutTime?: string
  durationText?: string
  /** 1 successful; any other value failed. */
  result: number
  resultDesc: string
  failReason?: string
}

/** A month's value. `name` is the month, like "2026-01". */
export interface MonthPoint {
  name: string
  value: number
}

/** Figures of the whole platform. Trends begin with the oldest month; revenue in them is in cents. */
export interface PlatformDashboard {
  /** Number of tenants. */
  userCount?: number
  /** Number of accounts on the whole platform, also of visitors. */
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

/** Target of an upgrade of all system lines. */
export const ALL_SYSTEMS = 'all'

/** A tenant with the system lines that it subscribes to, and their versions. */
export interface UpgradeTenantRow {
  tenantId: number
  tenantName: string
  scenicIdNo?: string
  tenantCode?: string
  systemKeys?: string[]
  systems?: UpgradeSystem[]
  ticketVersion?: string
  ecVersion?: string
  /** Result of the last upgrade; missing if there was none. */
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

/** Counts are numbers of tenants. */
export interface UpgradeIssueResult {
  total: number
  success: number
  failed: number
  failedNames?: string[]
  /** The new version, if the service sends it. */
  toVer?: string
}

/** An upgrade of one tenant. */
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

/** A release of the platform, or an upgrade of tenants. */
export interface VersionLogEntry {
  id: number
  changeText: string
  targetName: string
  /** "MULTI" if it concerns several system lines or tenants. */
  scope: string
  scopeText: string
  title: string
  itemCount: number
  hasDetail: boolean
  items?: string[]
  tenantCount?: number
  /** "OTA" for an upgrade of tenants. */
  source: string
  sourceText: string
  releaseTime?: string
  operator: string
}

/** A stand-alone installation in a park. It reports only these figures, no business data. */
export interface EdgeNode {
  node_name: string
  node_code: string
  tenant_name?: string
  app_version: string
  /** True after three missed heartbeats. */
  offline_flag?: boolean | number
  db_table_count?: number
  db_size_mb?: number
  order_count?: number
  check_count?: number
  last_heartbeat_at?: string
  last_backup_at?: string
  last_backup_file?: string
}
