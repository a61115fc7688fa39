/*
 * Tests the comfort rating through the model's functions and through the public welcome route.
 * Each test opens its own service with a clock that stands still until the test moves it, so
 * samples fall due only when intended.
 */
import { expect, it } from 'vitest'
import { createDemoService } from '#demo/index'
import { modelUses } from '../../cloud/tokenLedger'
import { products } from '../products/productBook'
import { welcomeTexts } from '../appearance/looks'
import { cleanUp, collect, comfortModel, currentReading, KEEP_DAYS, train } from './comfortModel'

const HOUR = 3600_000

/**
 * Tenant 1 has a rating at once, because the first call fills in two days of samples. Tenant 2
 * starts without that history.
 */
function openPark(tenantId = 1) {
  const clock = { now: new Date('2027-05-02T12:00').getTime() }
  const { world, fetch } = createDemoService({ password: () => 'a-password', now: () => clock.now })
  const scope = world.tenant(tenantId)
  const marquee = async () => {
    const reply = await fetch(new Request('http://localhost/api/v1/ec/welcome/marquee'))
    return ((await reply.json()) as { data: { items: Array<{ content: string }> } }).data.items.map(
      ({ content }) => content,
    )
  }
  return { clock, scope, marquee }
}

it('rates a full park below an empty one', () => {
  const { clock, scope } = openPark()
  const noon = currentReading(scope)!
  // It is now 23:00 on the same day, so tickets checked in before 19:00 no longer count as
  // present.
  clock.now += 11 * HOUR
  const night = currentReading(scope)!
  expect(night.comfortScore).toBeGreaterThan(noon.comfortScore)
  expect(night.crowdLevel).toBeLessThan(noon.crowdLevel)
})

it('counts the product views of the shop', () => {
  const { clock, scope } = openPark()
  const before = currentReading(scope)!.ecView!
  products(scope).all()[0]!.viewCount += 50
  // A reading is reused for five minutes; six force a new one.
  clock.now += 6 * 60_000
  expect(currentReading(scope)!.ecView).toBeGreaterThanOrEqual(before + 50)
})

it('deletes only the samples that are older than the retention time', () => {
  const { clock, scope } = openPark()
  const kept = comfortModel(scope).samples.length
  expect(cleanUp({ scope })).toEqual({ deleted: 0, kept })
  // The first call after the jump adds two days of new samples, as many as at the start, so `kept`
  // is the same number again.
  clock.now += (KEEP_DAYS + 3) * 24 * HOUR
  expect(cleanUp({ scope })).toEqual({ deleted: kept, kept })
})

it('trains for the first time after 20 samples, and gives no rating before', () => {
  const { scope } = openPark(2)
  expect(currentReading(scope)).toBeUndefined()
  expect(train({ scope })).toMatchObject({ success: false })
  // The call of `currentReading` above already took the first sample.
  while (comfortModel(scope).samples.length < 19) collect({ scope })
  expect(comfortModel(scope).trainings).toEqual([])
  collect({ scope })
  expect(comfortModel(scope).trainings).toMatchObject([{ version: 1, triggerBy: 'AUTO', trainSamples: 20 }])
  // Without a new sample, `train` would refuse.
  collect({ scope })
  expect(train({ scope })).toMatchObject({ success: true, version: 2 })
  expect(currentReading(scope)!.comfortScore).toBeGreaterThan(0)
})

it('shows visitors the current rating and records each use, until the office rewrites the text', async () => {
  const { clock, scope, marquee } = openPark()
  // Ratings are logged under another scene, so the filter leaves them out.
  const uses = () => modelUses(scope).where(({ scene }) => scene === '欢迎页播报').length
  const first = (await marquee()).find((text) => text.startsWith('当前舒适度'))
  expect(first).toContain(`${currentReading(scope)!.comfortScore} 分`)
  clock.now += 11 * HOUR
  expect(await marquee()).not.toContain(first)
  // One use for each of the two requests.
  expect(uses()).toBe(2)

  const [text] = welcomeTexts(scope).where(({ type }) => type === 'COMFORT')
  text!.content = '今天很适合散步'
  expect(await marquee()).toContain('今天很适合散步')
  expect(uses()).toBe(2)
})
