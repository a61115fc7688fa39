import type { Id } from './common'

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

/** Without an id it is a new traveller, otherwise it takes the place of a saved one. */
export interface RealnameVisitorWrite {
  userId: Id
  id: number | null
  name: string
  certType: string
  certNo: string
  phone: string
  guardian: string
}

/** What a real-name booking must pass before its order is placed. */
export interface RealnameCheckRequest {
  /** Without a project nothing is limited. */
  projectId: number | null
  date: string
  qty: number
  passengers: Array<{
    name: string
    certNo: string
    certType?: string
    phone?: string
    guardian?: string
  }>
}

export interface RealnameCheck {
  pass: boolean
  message?: string
  visitorCount?: number
}
