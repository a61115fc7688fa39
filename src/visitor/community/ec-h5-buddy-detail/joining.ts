import type { Id } from '@/core/records/common'
import type { BuddyPostDetail } from '@/core/records/ec/buddies'
import { placesLeft } from '../shared/buddies/buddyTexts'

/** Who looks at a post. */
interface Reader {
  userId: Id | null
  displayName: string
}

const isSame = (a: Id | null | undefined, b: Id | null | undefined) =>
  a !== null && a !== undefined && Number(a) === Number(b)

export const isAuthor = ({ userId }: Reader, post: BuddyPostDetail): boolean => isSame(userId, post.userId)

/** Two people can share a name: it decides only where the service doesn't say who it is. */
export const hasJoined = ({ userId, displayName }: Reader, { joiners = [] }: BuddyPostDetail): boolean =>
  userId !== null &&
  joiners.some((one) => (one.userId ? isSame(one.userId, userId) : one.userName === displayName))

/** Why somebody can't join a post; nothing when they can. */
export function obstacleTo(reader: Reader, post: BuddyPostDetail, joined: boolean): string | undefined {
  if (isAuthor(reader, post)) return '我发起的'
  if (joined) return '已报名'
  if (post.status !== 0) return post.statusText || '已结束'
  return placesLeft(post) ? undefined : '已满员'
}
