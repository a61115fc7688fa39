export const CERT_TYPES = {
  idcard: '身份证',
  passport: '护照',
  hk_mo: '台港澳居民',
  student: '学生证',
  other: '其他',
} as const

/** A saved traveller; the service hands out masks only. */
export interface RealnameVisitor {
  id: number | string
  nameMask: string
  certType: string
  certNoMask: string
  phoneMask?: string
  guardianMask?: string
  isMinor?: number
  useCount?: number
  lastUseTime?: string
}
