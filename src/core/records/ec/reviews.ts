import type { Id } from '../common'

/** A visitor's review, for those who reply to it. */
export interface Review {
  id: Id
  userName?: string
  /** Number of stars, up to 5. */
  score?: number
  content?: string
  images?: string[]
  createTime?: string
  /** 2 if hidden from visitors. */
  status?: number
  /** "MERCHANT" or "PRODUCT". `targetName` is the name of the shop or product. */
  bizType?: string
  targetName?: string
  /** The office gets `targetName` under this name. */
  productName?: string
  replied?: boolean | number
  replyName?: string
  replyContent?: string
  replyTime?: string
}

/** Number of reviews of a category's products. */
export interface ReviewCount {
  categoryCode: string
  total: number
  /** Reviews without a reply. */
  pending: number
}
