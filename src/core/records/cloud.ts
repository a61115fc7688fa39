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
