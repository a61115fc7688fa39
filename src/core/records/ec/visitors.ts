import type { Id } from '../common'

/** What visitors can mark as a favourite, and what their browsing history records. */
export const TARGET_TYPES = { PRODUCT: '商品', POI: '点位', ROUTE: '路线' } as const
export type TargetType = keyof typeof TARGET_TYPES

/** A product, point or route as it is stored in the favourites and the browsing history. */
export interface VisitedItem {
  targetType: TargetType
  targetId: Id
  title: string
  coverImage: string | null
}

export interface FootprintItem extends VisitedItem {
  footprintId: Id
  browseTime: string
}

export interface FavoriteItem extends VisitedItem {
  favoriteId: Id
  createTime: string
}

/** A delivery address. */
export interface AddressWrite {
  receiverName: string
  receiverPhone: string
  province: string
  city: string
  district: string
  detailAddress: string
  isDefault: 0 | 1
}

export interface DeliveryAddress extends AddressWrite {
  addressId: Id
  fullAddress: string
}

export const GENDERS = { 0: '保密', 1: '男', 2: '女' } as const
export type Gender = keyof typeof GENDERS

/** 2 to 16 characters, without the blanks around them. */
export const NICKNAME_PATTERN = /^\s*\S[^]{0,14}\S\s*$/
export const NICKNAME_RULE = '昵称需为 2~16 个字'

export const USERNAME_PATTERN = /^[\w.-]{4,20}$/
export const USERNAME_RULE = '用户名需为 4~20 位字母、数字、下划线、点或短横线'

export const PASSWORD_PATTERN = /^(?=.*[A-Za-z])(?=.*\d)[A-Za-z\d]{8,20}$/
export const PASSWORD_RULE = '新密码需为 8~20 位且同时包含字母与数字'

/** A visitor's profile. Texts are empty if the visitor hasn't entered them. */
export interface ProfileWrite {
  nickname: string
  realName: string
  gender: Gender
  age: number | null
  interests: string
  /** Contact number; can differ from the one for signing in. */
  phone: string
  province: string
  city: string
  /** District and town as one text. `splitDistrict` splits it. */
  district: string
  address: string
  intro: string
}

export interface VisitorProfile extends ProfileWrite {
  username: string
  avatar: string
}

/** Levels of the daily check-in, independent of `MEMBER_LEVELS`. */
export const CHECKIN_LEVELS = {
  GOLD: { name: '金', mark: '🟡' },
  WOOD: { name: '木', mark: '🟢' },
  WATER: { name: '水', mark: '🔵' },
  FIRE: { name: '火', mark: '🔴' },
  EARTH: { name: '土', mark: '🟤' },
} as const
export type CheckinLevel = keyof typeof CHECKIN_LEVELS

export interface CheckinMember {
  points: number
  totalPoints: number
  checkinStreak: number
  todayChecked: boolean
  levelCode: CheckinLevel
}

export interface CheckinDay {
  checkinDate: string
}

export interface CheckinReply {
  account: CheckinMember
  pointsAwarded: number
}

export const SUGGESTION_TYPES = { SUGGEST: '建议', COMPLAINT: '投诉' } as const
export type SuggestionType = keyof typeof SUGGESTION_TYPES

export const SUGGESTION_STATUS = {
  0: '待处理',
  1: '处理中',
  2: '已处理',
  3: '已关闭',
} as const
export type SuggestionStatus = keyof typeof SUGGESTION_STATUS

/** A visitor's suggestion or complaint. */
export interface SuggestionWrite {
  type: SuggestionType
  title: string
  content: string
  /** How the park can reach the visitor. */
  contact?: string
}

export interface SuggestionReply {
  reply: string
  /** The new status of the suggestion. */
  status: SuggestionStatus
}

export interface SuggestionItem extends SuggestionWrite, Partial<SuggestionReply> {
  suggestionId: Id
  typeName: string
  statusName: string
  replyTime?: string
  createTime: string
}
