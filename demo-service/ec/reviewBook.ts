/*
 * Keeps the shop's reviews, beginning with a seeded set, and the rules for showing and answering
 * them. A review stores only the kind and id of its target, so `reviewForStaff` looks up the name
 * each time staff read it. `replyTo` writes the answer into the review itself, and the staff's
 * view derives its `replied` flag from that text.
 */
import type { VisitorComment, CommentedKind } from '../../src/core/records/ec/bookings'
import type { Review as AnswerableReview } from '../../src/core/records/ec/reviews'
import type { Call } from '../core/call'
import { withMessage, text } from '../core/input'
import { sceneryOf } from '../core/scenery'
import { records, type Scope } from '../core/world'
import { merchants } from './merchants/merchantBook'
import { products } from './products/productBook'

export interface Review extends Omit<VisitorComment, 'commentId'> {
  commentId: number
  bizType: CommentedKind | 'MERCHANT'
  bizId: string
  userId?: number
  createTime: string
  images?: string[]
  /** 2: hidden from visitors. */
  status: number
  replyName?: string
  replyContent?: string
  replyTime?: string
}

type Seed = [
  bizType: Review['bizType'],
  bizId: string,
  userName: string,
  score: number,
  content: string,
  photos?: string[],
]

/**
 * The order matters: `createTime` is derived from the position, 20 hours apart. With 11 rows the
 * first is 220 hours old and the last 20.
 */
const SEEDS: Seed[] = [
  ['PRODUCT', '1', '潮生', 5, '鱼肉厚实不死咸，蒸十分钟就能上桌。'],
  ['PRODUCT', '1', '小满妈妈', 4, '礼盒体面，送长辈合适，就是冰袋化得有点快。'],
  ['PRODUCT', '2', '阿澄', 5, '露营带着很方便，开水一冲就是一碗鲜汤。'],
  ['MERCHANT', '1', '北纬三十', 5, '阿婆会教怎么泡发，还多塞了一把虾皮。', ['晒场', '码头']],
  ['PRODUCT', '5', '苏未', 5, '颜色比照片更耐看，客人都问在哪买的。'],
  ['MERCHANT', '3', '老吴', 4, '院子干净，早餐的鱼片粥值得早起。'],
  ['PRODUCT', '8', '北纬三十', 5, '五点被海浪叫醒，推窗就是日出。'],
  ['PRODUCT', '8', '老吴', 3, '景色没话说，周末隔音差一些。'],
  ['PRODUCT', '9', '小满妈妈', 5, '老师很有耐心，孩子一路拎着风铃回家。'],
  ['SHOW', '5', '苏未', 5, '老师傅的鼓点一响，全场都安静了。'],
  ['TRANSIT', '1', '老吴', 4, '上行坐海那一侧，风景更好。'],
]

export const reviews = records<Review>(
  'commentId',
  (scope) =>
    SEEDS.map(([bizType, bizId, userName, score, content, photos], index) => ({
      bizType,
      bizId,
      userName,
      score,
      content,
      status: 1,
      images: photos?.map(sceneryOf),
      createTime: scope.time(-(SEEDS.length - index) * 20 * 3600_000),
    })),
  '评价不存在',
)

/**
 * Anything but 2 is shown, so a new status would be visible to visitors unless it is added here.
 */
export const isShown = ({ status }: Review): boolean => status !== 2

/** A review with the fields of the staff's lists, such as the name of the product or merchant. */
export function reviewForStaff(scope: Scope, review: Review): AnswerableReview {
  const { commentId, bizType, bizId } = review
  const targetName =
    bizType === 'MERCHANT'
      ? merchants(scope).find(bizId)?.merchantName
      : products(scope).find(bizId)?.productName
  // For a merchant's review `productName` holds the merchant's name too. Both names are undefined
  // if the target can't be found, and the review is still listed.
  return { ...review, id: commentId, targetName, productName: targetName, replied: !!review.replyContent }
}

/** Replaces an earlier reply. */
export function replyTo(call: Call, review: Review, replyName: string): void {
  const { content } = call.read({ content: withMessage('回复内容须为 1 到 500 字', text(500)) })
  // Changes the object it is given, so a copy such as the result of `reviewForStaff` would not
  // keep the reply.
  Object.assign(review, { replyName, replyContent: content, replyTime: call.scope.time() })
}
