/*
 * Checks trip planning through the client's API, from the request to the returned plan. The cases
 * cover closed places, notices about them, repeated sights and rain. They depend on the demo
 * park's guide texts and on real weekdays, so changing a date or a place's introduction can change
 * the expected result.
 */
import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { modelUses } from '#demo/cloud/tokenLedger'
import { guidePoints } from '#demo/ec/guide/pointBook'
import { ecTripApi } from '@/core/api/ec/trips'

/**
 * 滑雪 is not among the supported tags, which the first test needs for `droppedTags`. TIGHT asks for
 * up to four visits a day.
 */
const wish = {
  destination: '澄湾',
  transport: 'TRAIN' as const,
  mustVisit: ['博物馆'],
  visitorKey: 'a phone',
  preference: { budgetLevel: 'ECONOMY' as const, pace: 'TIGHT' as const, likeTags: ['滑雪'] },
}

it('leaves out closed places, hides the visitor’s key, and records the use of the model', async () => {
  const { world } = await callAs('tourist01')
  const lighthouse = guidePoints(world.tenant(1)).where(({ name }) => name === '老灯塔')[0]!
  // Only places with status 1 can be planned, so this takes the lighthouse out of the choice.
  lighthouse.status = 0
  const plan = await ecTripApi.plan({
    ...wish,
    startDate: '2027-03-08', // A Monday: the museum is closed.
    days: 8,
  })
  const days = plan!.itinerary!.map(({ nodes }) => nodes.map(({ title }) => title))
  expect(days.flat()).not.toContain('老灯塔')
  // Makes sure that the museum is planned at all. Otherwise the next check would pass without
  // proving anything.
  expect(days.map((titles) => titles.includes('地质博物馆')).filter(Boolean).length).toBeGreaterThan(0)
  // Eight days from a Monday end on a Monday, so the first and the last day are both closing days.
  expect([...days[0]!, ...days[7]!]).not.toContain('地质博物馆')
  expect(plan!.droppedTags).toEqual(['滑雪'])
  expect(JSON.stringify(plan)).not.toContain('a phone')
  // The key is kept in the record of model use although the visitor's copy of the plan omits it.
  expect(modelUses(world.platform).all().at(-1)).toMatchObject({ module: 'TRIP', visitorKey: 'a phone' })
})

// The second case adds a Tuesday, on which the museum is open, so the notice must disappear.
it.each([
  ['2027-03-08', 1, ['「地质博物馆」当天闭馆']], // A Monday.
  ['2027-03-08', 2, []],
  ['2027-03-09', 1, []],
])(
  'explains why a museum is missing if it is closed on all days: from %s, days: %i',
  async (startDate, days, expectedTitles) => {
    await callAs('tourist01')
    const plan = await ecTripApi.plan({ ...wish, startDate, days })
    const titles = plan!.notices!.map(({ title }) => title)
    expect(titles.filter((title) => title?.includes('闭馆'))).toEqual(expectedTitles)
  },
)

it('repeats no sight while others are left, even if one is closed on a day', async () => {
  await callAs('tourist01')
  const preference = { ...wish.preference, pace: 'NORMAL' as const }
  const plan = await ecTripApi.plan({ ...wish, preference, startDate: '2027-01-02', days: 3 })
  const titles = plan!.itinerary!.flatMap(({ nodes }) => nodes.map(({ title }) => title))
  // NORMAL has three visits a day, so three days give nine. The third day, January 4, is a Monday,
  // when the museum is closed.
  expect(titles).toHaveLength(9)
  expect(new Set(titles).size).toBe(9)
})

it.each([1, 2, 3, 4, 5, 6, 7, 8, 9])(
  'plans places that close in the rain for dry days, from January %i on',
  async (day) => {
    await callAs('tourist01')
    const preference = { ...wish.preference, pace: 'NORMAL' as const, likeTags: ['自然风光'] }
    const plan = await ecTripApi.plan({ ...wish, preference, startDate: `2027-01-0${day}`, days: 3 })
    const days = plan!.itinerary!.map(({ weather, nodes }) => ({
      isWet: weather!.text!.includes('雨'),
      onPlatform: nodes.some(({ title }) => title === '悬崖玻璃平台'),
    }))
    // The platform may never fall on a wet day. The next line adds that it must be planned as soon
    // as one of the three days is dry, and that it is absent if all are wet.
    expect(days.some(({ isWet, onPlatform }) => onPlatform && isWet)).toBe(false)
    expect(days.some(({ onPlatform }) => onPlatform)).toBe(days.some(({ isWet }) => !isWet))
  },
)
