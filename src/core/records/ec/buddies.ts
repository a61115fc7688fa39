import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** Visitors can only join posts with status 0. Posts with status 4 were hidden by a moderator. */
export const BUDDY_STATUS = {
  0: '招募中',
  1: '已成行',
  2: '已结束',
  3: '已取消',
  4: '已隐藏',
} as const
export type BuddyStatus = keyof typeof BUDDY_STATUS

export const GENDER_LIMITS = { ANY: '不限', MALE: '限男生', FEMALE: '限女生' } as const
export type GenderLimit = keyof typeof GENDER_LIMITS

export const BUDDY_SORTS = { near: '离我最近', active: '有新回复', new: '最新发布' } as const
export type BuddySort = keyof typeof BUDDY_SORTS

/** A visitor's post to find travel companions. */
export interface BuddyPostWrite {
  title: string
  /** Destination, or what to do there. */
  destName: string
  meetPoint?: string
  /** Position of the meeting point. Other visitors only get the distance to it. */
  longitude?: number
  latitude?: number
  /** "2027-01-31" */
  goDate?: string
  days: number
  /** Per person. */
  budgetYuan?: Yuan
  /** Number of companions wanted. */
  expectNum: number
  genderLimit: GenderLimit
  content?: string
  contactPhone?: string
}

/** `contactPhone` is missing if the user may not see it, and empty if there is none. */
export interface BuddyPost extends Omit<BuddyPostWrite, 'longitude' | 'latitude'> {
  id: Id
  userId: Id
  userName: string
  /** Distance from the requested position, like "1.2 km". */
  distanceText?: string
  joinedNum: number
  msgCount: number
  viewCount: number
  /** Picture addresses: a list, or a list as JSON text. */
  imagesJson?: string[] | string | null
  status: BuddyStatus
  statusText: string
  createTime: string
}

export interface BuddyPostPage {
  items?: BuddyPost[]
  list?: BuddyPost[]
  total?: number
}

export interface BuddyJoiner {
  userId?: Id
  userName: string
  phone?: string
}

/** 1 visible, 2 blocked by a moderator. */
export type BuddyMessageStatus = 1 | 2

export interface BuddyMessage {
  id: Id
  userId: Id
  userName: string
  msgType: 'TEXT' | 'VOICE'
  content?: string
  voiceUrl?: string
  voiceSeconds?: number
  status: BuddyMessageStatus
  createTime: string
}

export interface BuddyPostDetail extends BuddyPost {
  joiners?: BuddyJoiner[]
  messages?: BuddyMessage[]
}

export type BuddyMessageWrite = { postId: number } & (
  { msgType: 'TEXT'; content: string } | { msgType: 'VOICE'; voiceUrl: string; voiceSeconds: number }
)

export interface BuddyJoinRequest {
  postId: number
  userName: string
  phone?: string
  remark?: string
}

/** Address of an uploaded recording, under one of three names. */
export interface UploadedRecording {
  url?: string
  fileUrl?: string
  path?: string
}
