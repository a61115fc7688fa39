/*
 * Tests the sentiment API through the demo service: one work order per review, the permission
 * check, and the 30-day window of the overview. The second test moves its own clock forward, so
 * that the seeded comments drop out of the window.
 */
import { expect, it } from 'vitest'
import { callAs, passwordOf } from '#testing'
import { sentimentApi } from '@/core/api/sentiment'
import { createDemoService } from '../index'

const DAY = 86_400_000

it('creates only one work order for a review, and refuses users without the permission', async () => {
  await callAs('manager')
  const { recentComments = [] } = await sentimentApi.overview()
  const { commentId, content } = recentComments.find(({ label }) => label === 'neg')!
  await sentimentApi.createWorkflow({ commentId, content, dept: '运营部' })
  // The department differs on purpose: the refusal depends on the commentId alone.
  await expect(sentimentApi.createWorkflow({ commentId, content, dept: '后勤部' })).rejects.toThrow(
    '该评论已转为工单',
  )
  await callAs('seller01')
  // Even reading the list is refused, as the permission covers the whole area.
  await expect(sentimentApi.workflowList()).rejects.toThrow('没有该操作的权限')
})

it('counts only the comments of the last 30 days, and has no average without comments', async () => {
  // The service reads the time through a closure over this variable, so adding to it moves the
  // clock of the running service.
  let now = new Date('2027-03-09T20:00:00').getTime()
  const service = createDemoService({ password: passwordOf, now: () => now })
  await callAs('manager', service)
  const { total, positive = 0, neutral = 0, negative = 0 } = await sentimentApi.overview()
  expect(total).toBeGreaterThan(0)
  expect(positive + neutral + negative).toBe(total)
  // The window includes today, so after 29 days it begins on the original day and only that day's
  // comments remain.
  now += 29 * DAY
  await callAs('manager', service)
  const later = await sentimentApi.overview()
  expect(later.total).toBeLessThan(total!)
  // One more day moves the start past the original day, which leaves no comments at all.
  now += DAY
  await callAs('manager', service)
  const none = await sentimentApi.overview()
  expect([none.total, none.negRatio, none.avgScore]).toEqual([0, 0, undefined])
  expect(await sentimentApi.topics()).toEqual({ topics: [] })
})
