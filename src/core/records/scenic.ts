import type { Id, PageQuery } from './common'

export interface ScenicArea {
  scenicId: number
  name: string
}

/** The park's data on the dashboard and at the top of the terminals. */
export interface ScenicInfoWrite {
  name: string
  address: string
  /** Free text, like "08:00-18:00". */
  openTime: string
  contactPhone: string
  /** 1 if the park has several entrances, else 0. */
  multiEntryFlag: number
}

export type ScenicInfo = { [field in keyof ScenicInfoWrite]?: ScenicInfoWrite[field] | null }

/** Any field may be missing. */
export interface Weather {
  /** False if the values are only placeholders. */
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
  /** 1 enabled, 0 disabled. */
  status: number
}

export interface ScenicGate {
  gateId: number
  scenicId: number
  /** "entry", "exit" or another key of `ScenicProfileDicts.gateTypes`. */
  gateType: string
  gateTypeDesc: string
  name: string
  location: string | null
  sortNo: number
  /** 1 enabled, 0 disabled. */
  status: number
}

/** A person who sells or checks tickets, with or without an account. */
export interface RosterStaff {
  staffId: number
  scenicId: number
  name: string
  dept: string | null
  staffNo: string | null
  phone: string | null
  /** A key of `ScenicProfileDicts.staffDuties`. */
  duty: string
  dutyDesc: string
  /** 1 on duty; any other value disabled. */
  status: number
}

export type ScenicGateWrite = Omit<ScenicGate, 'gateId' | 'gateTypeDesc'>
export type ScenicSpotWrite = Omit<ScenicSpot, 'spotId'>
export type RosterStaffWrite = Omit<RosterStaff, 'staffId' | 'dutyDesc'>

/** A scenic area as it is saved. Without `scenicId`, a new one is created. */
export interface ScenicProfileWrite {
  scenicId?: number
  name: string
  province: string | null
  city: string | null
  address: string | null
  /** Decimal degrees as typed, like `latitude`. */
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
  /** 1 enabled, 0 disabled. */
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
  /** Number of devices in the device list; `kioskCount` is what the office has typed. */
  kioskActual: number
  handheldActual: number
}

export interface ScenicProfileQuery extends PageQuery {
  keyword?: string
  status?: number
}

/** Labels by code, in the order for a select. */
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
  /** Refused rows; `line` is the row's number in the file. */
  failures: Array<{ line: number; name: string; reason: string }>
}

/** Missing counts are 0, a missing list is empty. */
export type StaffImportReply = { [field in keyof StaffImportResult]?: StaffImportResult[field] | null }
