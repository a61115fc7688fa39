import { guests, signedIn, type Area } from '../../core/access'
import { key, oneOf, optional, saying, text, whole } from '../../core/input'
import { addTo, listOf } from '../../core/kept'
import { maskName } from '../../core/visitors'
import { isShown, reviews } from '../reviewBook'

const comment = {
  bizType: oneOf(['PRODUCT', 'SHOW', 'TRANSIT'] as const),
  bizId: key,
  content: saying('评价内容为 1 到 200 字', text(200)),
  score: optional(whole(1, 5)),
}

export const bookingArea: Area = {
  'GET /api/v1/ec/comment/list': guests(
    listOf(reviews, {
      same: ['bizType', 'bizId'],
      only: isShown,
      view: ({ userId: _author, ...shown }) => shown,
    }),
  ),
  'POST /api/v1/ec/comment/add': signedIn(
    addTo(reviews, comment, ({ user, scope }) => ({
      status: 1,
      userName: maskName(user.realName || user.username),
      userId: user.userId,
      createTime: scope.time(),
    })),
  ),
}
