import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** Sent as these texts, not as codes. */
export const GUIDE_CERT_TYPES = ['导游证', '讲解员证'] as const

/** Languages to choose from. A guide can have others. */
export const GUIDE_LANGUAGES = [
  '普通话',
  '英语',
  '日语',
  '韩语',
  '粤语',
  '法语',
  '德语',
  '西班牙语',
  '俄语',
  '闽南语',
] as const

/** When a guide can be booked. Sent as these texts, not as codes. */
export const GUIDE_SERVICE_SLOTS = ['上午 08:00 - 12:00', '下午 13:00 - 17:00', '全天 08:00 - 17:00'] as const

/** Start and end of a service slot: "上午 08:00 - 12:00" gives "08:00" and "12:00". */
export const guideHours = (serviceTime: string) => ({
  from: serviceTime.slice(-13, -8),
  to: serviceTime.slice(-5),
})

export interface TourGuideWrite {
  name: string
  staffNo: string
  /** In yuan, per person and service. */
  price: number
  /** From 0 to 5. */
  rating: number
  serviceCount: number
  /** 1 enabled, 0 disabled. */
  status: number
  certType?: string
  certNo?: string
  /** Separated by commas. */
  languages?: string
  phone?: string
  avatar?: string
  certImage?: string
  intro?: string
}

/** A guide as office and visitors get it. */
export interface TourGuideProfile extends Partial<TourGuideWrite> {
  guideId: Id
  languageList?: string[]
}

export interface GuideOrderWrite {
  guideId: Id
  contactName: string
  phone: string
  /** Like "2027-01-31". */
  serviceDate: string
  /** One of `GUIDE_SERVICE_SLOTS`. */
  serviceTime: string
  /** Number of people. */
  qty: number
  remark: string
}

/** A visitor's booking of a guide. */
export interface GuideOrder extends GuideOrderWrite {
  orderNo: string
  guideName: string
  amountYuan: Yuan
  createTime: string
}
