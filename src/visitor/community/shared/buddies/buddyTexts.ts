import type { BuddyPost } from '@/core/records/ec/buddies'

type Places = Partial<Pick<BuddyPost, 'expectNum' | 'joinedNum'>>

/** Taken places in percent. */
export const filledPercent = ({ expectNum, joinedNum }: Places): number =>
  Math.min(100, Math.round(((joinedNum ?? 0) / (expectNum || 1)) * 100))

export const placesLeft = ({ expectNum = 0, joinedNum = 0 }: Places): number =>
  Math.max(0, expectNum - joinedNum)

export const placesText = (post: Places): string =>
  placesLeft(post) ? `还差 ${placesLeft(post)} 人` : '已满员'

/** The first character of a name, which may be an emoji. */
export const avatarOf = (name = ''): string => [...name.trim()][0] ?? '游'

/** In whole yuan; '' without a budget. */
export const budgetText = ({ budgetYuan }: Pick<BuddyPost, 'budgetYuan'>): string =>
  budgetYuan ? `¥${Math.round(budgetYuan)}` : ''
