import type { Id } from '../common'

/** A visitor's review, as those who answer it read it. */
export interface Review {
  id: Id
  userName?: string
  /** Up to five stars. */
  score?: number
  content?: string
  images?: string[]
  createTime?: string
  /** 2: hidden from visitors. */
  status?: number
  /** What it is about: the shop, or one of its products. */
  bizType?: string
  targetName?: string
  /** The same for the office, which reads reviews of products only. */
  productName?: string
  replied?: boolean | number
  replyName?: string
  replyContent?: string
  replyTime?: string
}

/** How many reviews the products of a category have. */
export interface ReviewCount {
  categoryCode: string
  total: number
  /** Still without a reply. */
  pending: number
}
