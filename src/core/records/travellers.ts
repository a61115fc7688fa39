import type { Id } from './common'

export const CERT_TYPES = {
  idcard: '身份证',
  passport: '护照',
  hk_mo: '台港澳居民',
  student: '学生证',
  other: '其他',
} as const

/** A saved traveller. Services only send masked names and numbers. */
export interface RealnameVisitor {
  id: number | string
  nameMask: string
  /** A code of `CERT_TYPES`. */
  certType: string
  certNoMask: string
  phoneMask?: string
  guardianMask?: string
  /** 1 if under 14. */
  isMinor?: number
  useCount?: number
  lastUseTime?: string
}

/** Creates a traveller if `id` is null; otherwise replaces the saved one. */
export interface RealnameVisitorWrite {
  userId: Id
  id: number | null
  name: string
  /** A code of `CERT_TYPES`. */
  certType: string
  certNo: string
  phone: string
  guardian: string
}

/** Checks the travellers of a real-name booking before it is made. */
export interface RealnameCheckRequest {
  /** Without a project, no limits apply. */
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
