import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** The texts themselves travel. */
export const GUIDE_CERT_TYPES = ['导游证', '讲解员证'] as const

/** What the office is offered; a guide may speak others. */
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

/** The parts of a day for which a guide can be booked; the texts themselves travel. */
export const GUIDE_SERVICE_SLOTS = ['上午 08:00 - 12:00', '下午 13:00 - 17:00', '全天 08:00 - 17:00'] as const

/** "08:00" and "12:00" of such a part. */
export const guideHours = (serviceTime: string) => ({
  from: serviceTime.slice(-13, -8),
  to: serviceTime.slice(-5),
})

export interface TourGuideWrite {
  name: string
  staffNo: string
  /** Yuan for each person and service. */
  price: number
  rating: number
  serviceCount: number
  status: number
  certType?: string
  certNo?: string
  /** With commas between them. */
  languages?: string
  phone?: string
  avatar?: string
  certImage?: string
  intro?: string
}

/** A guide as the office and visitors read one. */
export interface TourGuideProfile extends Partial<TourGuideWrite> {
  guideId: Id
  languageList?: string[]
}

export interface GuideOrderWrite {
  guideId: Id
  contactName: string
  phone: string
  /** "2027-01-31" */
  serviceDate: string
  /** One of `GUIDE_SERVICE_SLOTS`. */
  serviceTime: string
  /** How many people come along. */
  qty: number
  remark: string
}

/** A visitor's own booking of a guide. */
export interface GuideOrder extends GuideOrderWrite {
  orderNo: string
  guideName: string
  amountYuan: Yuan
  createTime: string
}
