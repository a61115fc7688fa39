import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'
import type { BuddyPostWrite } from './buddies'

export const DRIVE_DIFFICULTY = { EASY: '轻松', MEDIUM: '适中', HARD: '挑战' } as const
export type DriveDifficulty = keyof typeof DRIVE_DIFFICULTY

export interface DriveRouteWrite {
  routeName: string
  routeCode?: string
  startCity?: string
  endCity?: string
  totalKm: number
  driveHours: number
  bestSeason?: string
  difficulty: DriveDifficulty
  coverImage?: string
  summary?: string
  content?: string
  /** The organiser; empty if it is the platform itself. */
  merchantName?: string
  contactPhone?: string
  address?: string
  sortOrder: number
  /** 1 if visitors can see it. */
  status: 0 | 1
}

export interface DriveRoute extends DriveRouteWrite {
  id: Id
  difficultyDesc: string
  /** Number of people who signed up for activities on the route. */
  signupCount: number
  viewCount: number
}

export const DRIVE_ACTIVITY_STATUS = { 1: '报名中', 2: '已成行', 3: '已结束', 4: '已取消' } as const
export type DriveActivityStatus = keyof typeof DRIVE_ACTIVITY_STATUS

export interface DriveActivityWrite {
  activityTitle: string
  /** The route of the activity; it can have none. */
  routeId?: Id | null
  /** Number of places. */
  quota: number
  /** "2027-01-31 08:30:00", like the two below. */
  startTime: string
  endTime: string
  signupDeadline?: string
  /** Per person; 0 for free. */
  feeYuan: Yuan
  gatherPoint?: string
  /** The leader. */
  contactName?: string
  contactPhone?: string
  content?: string
  status: DriveActivityStatus
}

export interface DriveActivity extends DriveActivityWrite {
  id: Id
  statusDesc: string
  /** Number of people who signed up and didn't cancel. */
  joined: number
  remain: number
  signupOpen: boolean
  viewCount: number
  /** Taken from the route, like the two below. */
  coverImage?: string
  merchantName?: string
  route?: { routeName: string }
}

export const DRIVE_ACTIVITY_SCOPES = { upcoming: '报名中', past: '已结束', all: '全部' } as const
export type DriveActivityScope = keyof typeof DRIVE_ACTIVITY_SCOPES

export const COMPANION_RELATIONS = ['家人', '朋友', '同事', '孩子', '长辈', '其他'] as const

export interface DriveCompanion {
  name: string
  relation: (typeof COMPANION_RELATIONS)[number]
  phone: string
}

export interface DriveSignupWrite {
  activityId: Id
  contactName: string
  contactPhone: string
  /** The service stores it masked. */
  idCard?: string
  peopleCount: number
  carCount: number
  carPlate?: string
  needCarPool?: 0 | 1
  companions?: DriveCompanion[]
  emergencyContact?: string
  emergencyPhone?: string
  foodPref?: string
  remark?: string
}

export interface DriveSignupReceipt {
  tip: string
  /** The visitor shows it at the meeting point. */
  signupNo: string
}

export const DRIVE_SIGNUP_STATUS = { 0: '待确认', 1: '已确认', 2: '已取消' } as const
export type DriveSignupStatus = keyof typeof DRIVE_SIGNUP_STATUS

/** A signup as the office sees it. */
export interface DriveSignup extends DriveSignupWrite {
  id: Id
  signupNo: string
  status: DriveSignupStatus
  statusDesc: string
  signupTime: string
}

/** A signup as the visitor sees it. */
export interface MyDriveSignup extends Pick<
  DriveSignup,
  'activityId' | 'status' | 'peopleCount' | 'carCount' | 'carPlate' | 'signupTime'
> {
  signupId: Id
  signupNo?: string
  /** Missing if the activity was deleted. */
  activity?: Pick<DriveActivity, 'id' | 'activityTitle' | 'startTime' | 'gatherPoint' | 'status'>
  /** For all people of the signup. */
  feeYuan: Yuan
}

export const DRIVE_SHARE_TYPES = { PHOTO: '自驾美图', GUIDE: '自驾攻略' } as const
export type DriveShareType = keyof typeof DRIVE_SHARE_TYPES

export const DRIVE_SHARE_STATUS = { 0: '待审核', 1: '已通过', 2: '已驳回' } as const
export type DriveShareStatus = keyof typeof DRIVE_SHARE_STATUS

export interface DriveShareWrite {
  shareType: DriveShareType
  title: string
  content: string
  /** Picture addresses: a list, or a list as JSON text. */
  imagesJson: string | string[] | null
  routeId: Id | null
  locationName: string
  lng: number | null
  lat: number | null
}

/** A visitor's report about a trip by car. Other visitors see it once it is approved. */
export interface DriveShare extends DriveShareWrite {
  id: Id
  shareTypeDesc: string
  authorName: string
  createTime: string
  viewCount: number
  likeCount: number
  status: DriveShareStatus
  statusDesc: string
}

/** A visitor's post to find other cars for a trip. `expectNum` is a number of cars. */
export type DriveBuddyWrite = Omit<BuddyPostWrite, 'genderLimit' | 'longitude' | 'latitude'>
