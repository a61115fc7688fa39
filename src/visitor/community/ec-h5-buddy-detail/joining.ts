import type { Id } from '@/core/records/common'
import type { BuddyPostDetail, BuddyStatus } from '@/core/records/ec/buddies'
import { placesLeft } from '../shared/buddies/buddyTexts'

const OPEN: BuddyStatus = 0

/** The user who views a post. */
interface Viewer {
  userId: Id | null
  displayName: string
}

const isSame = (a: Id | null | undefined, b: Id | null | undefined) =>
  a !== null && a !== undefined && Number(a) === Number(b)

export const isAuthor = (userId: Id | null, post: BuddyPostDetail): boolean => isSame(userId, post.userId)

/** Two users can have the same name, so it is compared only where the service sends no user id. */
export const hasJoined = ({ userId, displayName }: Viewer, { joiners = [] }: BuddyPostDetail): boolean =>
  userId !== null &&
  joiners.some((one) => (one.userId ? isSame(one.userId, userId) : one.userName === displayName))

/** Undefined if the user can join. */
export function reasonNotToJoin(viewer: Viewer, post: BuddyPostDetail, joined: boolean): string | undefined {
  if (isAuthor(viewer.userId, post)) return '我发起的'
  if (joined) return '已报名'
  if (post.status !== OPEN) return post.statusText || '已结束'
  return placesLeft(post) ? undefined : '已满员'
}
