import type { Comment, CommentWrite } from '../../../src/core/records/ec/bookings'
import { guests, signedIn, type Area } from '../../core/access'
import { key, oneOf, optional, saying, text, whole } from '../../core/input'
import { addTo, listOf } from '../../core/kept'
import { maskName } from '../../core/visitors'
import { records } from '../../core/world'

interface KeptComment extends Comment {
  bizType: CommentWrite['bizType']
  bizId: string
  userId?: number
  createTime: string
}

type Seed = [bizId: string, userName: string, score: number, content: string]

const PRODUCT_COMMENTS: Seed[] = [
  ['1', '潮生', 5, '鱼肉厚实不死咸，蒸十分钟就能上桌。'],
  ['1', '小满妈妈', 4, '礼盒体面，送长辈合适，就是冰袋化得有点快。'],
  ['2', '阿澄', 5, '露营带着很方便，开水一冲就是一碗鲜汤。'],
  ['5', '苏未', 5, '颜色比照片更耐看，客人都问在哪买的。'],
  ['8', '北纬三十', 5, '五点被海浪叫醒，推窗就是日出。'],
  ['8', '老吴', 3, '景色没话说，周末隔音差一些。'],
  ['9', '小满妈妈', 5, '老师很有耐心，孩子一路拎着风铃回家。'],
]

const comments = records<KeptComment>('commentId', (scope) =>
  PRODUCT_COMMENTS.map(([bizId, userName, score, content], i) => ({
    bizType: 'PRODUCT',
    bizId,
    userName,
    score,
    content,
    createTime: scope.time(-(PRODUCT_COMMENTS.length - i) * 20 * 3600_000),
  })),
)

const comment = {
  bizType: oneOf(['PRODUCT', 'SHOW', 'TRANSIT'] as const),
  bizId: key,
  content: saying('评价内容为 1 到 200 字', text(200)),
  score: optional(whole(1, 5)),
}

export const bookingArea: Area = {
  'GET /api/v1/ec/comment/list': guests(
    listOf(comments, { same: ['bizType', 'bizId'], view: ({ userId: _author, ...shown }) => shown }),
  ),
  'POST /api/v1/ec/comment/add': signedIn(
    addTo(comments, comment, ({ user, scope }) => ({
      userName: maskName(user.realName || user.username),
      userId: user.userId,
      createTime: scope.time(),
    })),
  ),
}
