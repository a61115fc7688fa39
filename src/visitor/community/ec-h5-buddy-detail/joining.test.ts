/*
 * Checks the rules that decide whether a viewer can join a buddy post, and who counts as having
 * joined already. Each row changes one open post slightly.
 */
import { expect, it } from 'vitest'
import type { BuddyPostDetail } from '@/core/records/ec/buddies'
import { hasJoined, reasonNotToJoin } from './joining'

const viewer = { userId: 9, displayName: '叶初晴' }
const guest = { userId: null, displayName: '未登录' }
const open = { userId: 3, status: 0, expectNum: 3, joinedNum: 1 } as BuddyPostDetail

// The rows also fix the order of the reasons: being the author comes before a closed status, and
// so does having joined. The id '9' equals 9.
it.each<[Partial<BuddyPostDetail>, boolean, string | undefined]>([
  [{}, false, undefined],
  [{ userId: '9', status: 2 }, false, '我发起的'],
  [{ status: 2, statusText: '已结束' }, true, '已报名'],
  [{ status: 1, statusText: '已成行' }, false, '已成行'],
  [{ status: 2, statusText: '' }, false, '已结束'],
  [{ joinedNum: 3 }, false, '已满员'],
])('reasonNotToJoin a post with %o, already joined: %s, is "%s"', (post, joined, text) => {
  expect(reasonNotToJoin(viewer, { ...open, ...post }, joined)).toBe(text)
})

// A name counts only for a joiner without an id, and never for a guest.
it.each([
  [viewer, [{ userId: 9, userName: '晴天' }], true],
  [viewer, [{ userId: 12, userName: '叶初晴' }], false],
  [viewer, [{ userName: '叶初晴' }], true],
  [guest, [{ userName: '未登录' }], false],
])('hasJoined of %o among the joiners %o is %s', (who, joiners, joined) => {
  expect(hasJoined(who, { ...open, joiners })).toBe(joined)
})
