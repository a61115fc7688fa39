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
