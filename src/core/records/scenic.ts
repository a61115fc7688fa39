import type { Id, PageQuery } from './common'

export interface ScenicArea {
  scenicId: number
  name: string
}

/** What the home board and the terminals' heads say about the scenic area. */
export interface ScenicInfoWrite {
  name: string
  address: string
  /** Free text, such as "08:00-18:00". */
  openTime: string
  contactPhone: string
  /** 1 with several entrances. */
  multiEntryFlag: number
}

export type ScenicInfo = { [field in keyof ScenicInfoWrite]?: ScenicInfoWrite[field] | null }

/** Any field may be missing. */
export interface Weather {
  /** False when the figures only stand in for real ones. */
  ok?: boolean
  /** An emoji. */
  icon?: string
  /** Degrees Celsius. */
  temp?: number | string | null
  text?: string
  city?: string
}

export interface ScenicSpot {
  spotId: number
  scenicId: number
  name: string
  sortNo: number
  status: number
}

export interface ScenicGate {
  gateId: number
  scenicId: number
  /** "entry", "exit" or another key of the dictionary gateTypes. */
  gateType: string
  gateTypeDesc: string
  name: string
  location: string | null
  sortNo: number
  status: number
}

/** Somebody who sells or checks tickets; needs no account of the system. */
export interface RosterStaff {
  staffId: number
  scenicId: number
  name: string
  dept: string | null
  staffNo: string | null
  phone: string | null
  /** A key of the dictionary staffDuties. */
  duty: string
  dutyDesc: string
  status: number
}

export type ScenicGateWrite = Omit<ScenicGate, 'gateId' | 'gateTypeDesc'>
export type ScenicSpotWrite = Omit<ScenicSpot, 'spotId'>
export type RosterStaffWrite = Omit<RosterStaff, 'staffId' | 'dutyDesc'>

/** What is saved of a scenic area; the service numbers one without an id. */
export interface ScenicProfileWrite {
  scenicId?: number
  name: string
  province: string | null
  city: string | null
  address: string | null
  longitude: string | null
  latitude: string | null
  category: string | null
  qualityLevel: string | null
  manageLevel: string | null
  openTime: string | null
  contactPhone: string | null
  multiEntryFlag: number
  kioskCount: number
  handheldCount: number
  status: number
}

export interface ScenicProfileRecord extends Partial<ScenicProfileWrite> {
  spots?: ScenicSpot[]
  gates?: ScenicGate[]
  staffs?: RosterStaff[]
}

export interface ScenicProfileRow extends ScenicProfileWrite {
  scenicId: number
  categoryDesc?: string
  qualityLevelDesc?: string
  manageLevelDesc?: string
  entryCount: number
  exitCount: number
  spotCount: number
  staffCount: number
  /** What the device ledger holds, beside the registered numbers. */
  kioskActual: number
  handheldActual: number
}

export interface ScenicProfileQuery extends PageQuery {
  keyword?: string
  status?: number
}

/** Labels by their codes, in the order in which they are offered. */
export type Dictionary = Record<string, string>

/** How many scenic areas the tenant has and may have. */
export interface ScenicQuota {
  current: number
  max: number
  canCreate: boolean
}

export interface ScenicProfileDicts {
  categories: Dictionary
  qualityLevels: Dictionary
  manageLevels: Dictionary
  gateTypes: Dictionary
  staffDuties: Dictionary
  quota?: Partial<ScenicQuota>
}

export interface StaffImportRow {
  name: string
  dept: string
  staffNo: string
  phone: string
  duty: string
}

export interface StaffImport {
  scenicId: Id
  items: StaffImportRow[]
}

export interface StaffImportResult {
  inserted: number
  updated: number
  fail: number
  /** The refused rows by their lines in the sheet. */
  failures: Array<{ line: number; name: string; reason: string }>
}

/** As services send it: what is missing counts as none. */
export type StaffImportReply = { [field in keyof StaffImportResult]?: StaffImportResult[field] | null }
