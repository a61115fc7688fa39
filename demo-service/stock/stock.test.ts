/*
 * Tests quotas, low-stock alerts and the channel reconciliation by calling the API client against
 * a demo service. Each test starts with a new service, a manager signed in and a clock that stands
 * at ten in the morning of a fixed day. The expected dates and numbers rest on the seeded data,
 * above all on one evening two days later whose quota of 240 lies below the alert threshold of
 * 500.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { createDemoService } from '#demo/index'
import { callAs, passwordOf } from '#testing'
import { stockApi } from '@/core/api/stock'
import { ticketTypeApi } from '@/core/api/tickets'
import { users } from '../accounts/users'
import { ticketTypes } from '../tickets/ticketTypes'

/**
 * The ids are picked for how the seeded types count stock: by slot, by day, without a limit, and
 * one that belongs to another area.
 */
const ADULT = 1
const NIGHT = 6
const YEAR_CARD = 7
const CLIFF_WALK = 8
const TODAY = '2027-03-09'

/**
 * The service reads the clock through a function, so a test can move time by changing this
 * variable.
 */
let now: number
let service: ReturnType<typeof createDemoService>

beforeEach(async () => {
  now = new Date(`${TODAY}T10:00:00`).getTime()
  service = await callAs('manager', createDemoService({ password: passwordOf, now: () => now }))
})

/**
 * Equal to the rule a scope starts with, so each test that spreads it changes just the field it is
 * about.
 */
const rule = { threshold: 500, enabled: 1, smsEnabled: 1, extraPhones: '' } as const
const quota = (ticketTypeId: number, slot: string, total = 700) => ({
  scenicId: 1,
  date: TODAY,
  ticketTypeId,
  slot,
  total,
})

describe('a quota', () => {
  it.each([
    ['the whole day of a type with slots', ADULT, 'ALL', '「成人票」分时段计数，请选择具体时段'],
    ['a slot of a type that counts by day', NIGHT, 'A-08:00-12:00', '「夜游潮音」按日计数，请选择 ALL'],
    ['a type without a limit', YEAR_CARD, 'ALL', '「家庭年卡」不限量，无需配置配额'],
    ['a type of another area', CLIFF_WALK, 'A-08:00-12:00', '该票型不属于所选景区'],
  ])('is refused for %s', async (_, type, slot, msg) => {
    await expect(stockApi.config(quota(type, slot))).rejects.toMatchObject({ msg })
  })

  // Tests both sides of the limit: one ticket fewer than sold plus reserved is refused, exactly
  // that number is accepted.
  it('can’t be lower than the number of tickets that are already sold', async () => {
    const { sold, reserved } = (await stockApi.quota(quota(ADULT, 'A-08:00-12:00')))!
    const setTotal = (total: number) => stockApi.config(quota(ADULT, 'A-08:00-12:00', total))
    await expect(setTotal(sold! + reserved! - 1)).rejects.toThrow('配额不能更小')
    await setTotal(sold! + reserved!)
  })

  // With its channels limited, the type drops out of the offer for a given day but stays in the
  // offer without a date. The quota must still be accepted; a refusal would reject the last call
  // and fail the test.
  it('can be set for a type that only an external platform sells', async () => {
    ticketTypes(service.world.tenant(1)).change(NIGHT, { channelLimitJson: '["ota_meituan"]' })
    const offered = async (query: object) =>
      (await ticketTypeApi.onSale({ scenicId: 1, ...query })).some(
        ({ ticketTypeId }) => ticketTypeId === NIGHT,
      )
    expect([await offered({}), await offered({ date: TODAY })]).toEqual([true, false])
    await stockApi.config(quota(NIGHT, 'ALL'))
  })

  // The night type counts by day, so a single slot has a total of 0 and `left` becomes -1. Without
  // a slot, the whole-day quota is found.
  it('is shown as missing, not as sold out, when it was never set', async () => {
    const day = { scenicId: 1, ticketTypeId: NIGHT, date: TODAY }
    expect(await stockApi.quota({ ...day, slot: 'A-08:00-12:00' })).toMatchObject({ total: 0, left: -1 })
    expect((await stockApi.quota(day))!.left).toBeGreaterThan(0)
  })

  // Each change removes a different reason for the alert. With 240 tickets at most, a threshold of
  // 100 is met again, while a total of 900 clears the threshold of 500.
  it.each([
    ['was raised', () => stockApi.config({ ...quota(NIGHT, 'ALL', 900), date: '2027-03-11' })],
    ['is enough for a lower threshold', () => stockApi.alertSaveRule({ ...rule, threshold: 100 })],
    ['is for a type that is no longer on sale', () => ticketTypeApi.toggleStatus(NIGHT, 0)],
    [
      'is for a day that has passed',
      async () => {
        // Three days later it is 12 March, one day after the date of the alert.
        now += 3 * 86_400_000
        await callAs('manager', service)
      },
    ],
  ])('has no alert any more when it %s', async (_, change) => {
    const low = async () =>
      (await stockApi.alertList({ scenicId: 1, onlyPending: 0 })).map(({ date }) => date)
    // No scan is called here, because listing the alerts scans first.
    expect(await low()).toEqual(['2027-03-11'])
    await change()
    expect(await low()).toEqual([])
  })

  // The phones must be cleared before the first listing, since that is when the alert is created
  // and its SMS would go out.
  it('reports no SMS for its alert while there is no phone number to send it to', async () => {
    for (const user of users(service.world.platform).where(({ roleCode }) => roleCode === 'SCENIC_ADMIN'))
      user.phone = ''
    const [alert] = await stockApi.alertList({ scenicId: 1, onlyPending: 1 })
    expect(alert).toMatchObject({ notified: false, receivers: '' })
    await expect(stockApi.alertResend(alert!.id)).rejects.toThrow('没有可接收短信的手机号')

    await stockApi.alertSaveRule({ ...rule, extraPhones: '13905770021' })
    await stockApi.alertResend(alert!.id)
    // Sending the SMS doesn't acknowledge the alert, so it still shows up among the pending ones.
    expect(await stockApi.alertList({ scenicId: 1, onlyPending: 1 })).toMatchObject([{ notified: true }])
  })

  // The explicit scan is needed because polling doesn't scan within the first minute, and the
  // clock stands still here.
  it('gives no alert while alerts are switched off', async () => {
    await stockApi.alertScan({})
    expect(await stockApi.alertPending({ urgentOnly: 0 })).toHaveLength(1)
    await stockApi.alertSaveRule({ ...rule, enabled: 0 })
    expect(await stockApi.alertPending({ urgentOnly: 0 })).toEqual([])
  })
})

it('lists the order that is missing on one side of the reconciliation', async () => {
  // The difference is placed on the day before the fixed date, so yesterday lacks one order and
  // today matches.
  const { matched, ticketSide, ecSide, diffs } = await stockApi.channelReconcile({ date: '2027-03-08' })
  expect([matched, ticketSide!.orderCount! - ecSide!.orderCount!]).toEqual([false, 1])
  // The pattern rejects an order with zero tickets or with an amount that starts with 0.
  expect(diffs).toEqual([
    expect.stringMatching(/^订单 [A-Z]+\d+（[1-9]\d* 张，¥[1-9][\d.]*）在电商平台没有记录$/),
  ])
  expect(await stockApi.channelReconcile({ date: TODAY })).toMatchObject({ matched: true, diffs: [] })
})
