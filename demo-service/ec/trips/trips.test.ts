import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { modelUses } from '#demo/cloud/tokenLedger'
import { points } from '#demo/ec/guide/pointBook'
import { ecTripApi } from '@/core/api/ec/trips'

it('leads nobody to a closed door, tells nobody whose plan it is, and enters its work into the ledger', async () => {
  const { world } = await callAs('tourist01')
  const lighthouse = points(world.tenant(1)).where(({ name }) => name === '老灯塔')[0]!
  lighthouse.status = 0
  const plan = await ecTripApi.plan({
    destination: '澄湾',
    startDate: '2027-03-08', // A Monday, on which the museum rests.
    days: 8,
    transport: 'TRAIN',
    mustVisit: ['博物馆'],
    visitorKey: 'a phone',
    preference: { budgetLevel: 'ECONOMY', pace: 'TIGHT', likeTags: ['滑雪'] },
  })
  const days = plan!.itinerary!.map(({ nodes }) => nodes.map(({ title }) => title))
  expect(days.flat()).not.toContain('老灯塔')
  expect(days.map((titles) => titles.includes('地质博物馆')).filter(Boolean).length).toBeGreaterThan(0)
  expect([...days[0]!, ...days[7]!]).not.toContain('地质博物馆')
  expect(plan!.droppedTags).toEqual(['滑雪'])
  expect(JSON.stringify(plan)).not.toContain('a phone')
  expect(modelUses(world.platform).all().at(-1)).toMatchObject({ module: 'TRIP', visitorKey: 'a phone' })
})
