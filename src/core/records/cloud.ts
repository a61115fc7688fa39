/** The platform's own version, made up of those of its system lines. */
export interface PlatformVersionInfo {
  versionText: string
  lineText: string
  latestTitle: string
  logTotal: number
}
