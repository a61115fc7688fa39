import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** Whether a post still looks for people. Visitors can join only the first; the last is hidden by a moderator. */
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

/** What somebody writes who looks for companions. */
export interface BuddyPostWrite {
  title: string
  /** Where to, or what to do there. */
  destName: string
  meetPoint?: string
  /** Of the meeting point. Others are told how far it is, and no more. */
  longitude?: number
  latitude?: number
  /** "2027-01-31" */
  goDate?: string
  days: number
  /** For each person. */
  budgetYuan?: Yuan
  /** How many are looked for. */
  expectNum: number
  genderLimit: GenderLimit
  content?: string
  contactPhone?: string
}

/** `contactPhone` is missing for whoever may not see it, and empty when none was given. */
export interface BuddyPost extends Omit<BuddyPostWrite, 'longitude' | 'latitude'> {
  id: Id
  userId: Id
  userName: string
  /** From the place of who asked, in words. */
  distanceText?: string
  joinedNum: number
  msgCount: number
  viewCount: number
  /** Addresses, as a list or the JSON text of one. */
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

/** 2: blocked by a moderator. */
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

/** Where an uploaded recording is, under one of three names. */
export interface StoredSound {
  url?: string
  fileUrl?: string
  path?: string
}
