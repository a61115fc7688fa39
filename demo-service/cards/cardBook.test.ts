/*
 * Checks the life of a card against a world with its own clock: activation, last valid day,
 * entries of family members, and the link between seeded cards and ticket orders. Each test starts
 * a fresh park, so the changes it makes to cards and products don't reach the next one. Cards are
 * picked by their properties instead of their numbers, because they come from the seeds.
 */
import { expect, it } from 'vitest'
import { activateCard, cards, countCardEntry, whyCardRefused } from './cardBook'
import { World } from '../core/world'
import { orderBook } from '../orders/orderBook'
import { daysFrom, totalSales } from '../reports/salesSums'
import { ticketTypes } from '../tickets/ticketTypes'

const DAY_MS = 86_400_000

/**
 * The world reads `now` through a closure, so `advanceDays` moves the time of a scope that already
 * exists.
 */
function startPark() {
  let now = new Date('2027-03-01T09:30').getTime()
  const scope = new World({ now: () => now }, () => {}).tenant(1)
  const advanceDays = (days: number) => {
    now += days * DAY_MS
  }
  return { scope, advanceDays }
}

it('admits a card from its activation until its last day', () => {
  const { scope, advanceDays } = startPark()
  const card = cards(scope).where((one) => !one.activateTime && one.status === 1 && one.validDays === 90)[0]!
  expect(whyCardRefused(scope, card)).toContain('未激活')

  const { validEnd } = activateCard(scope, { cardNo: card.cardNo, activateMode: 'GATE', gateId: 1 })
  // The day of activation counts: 1 March plus 89 days is 29 May, the 90th day. One day later the
  // card is refused.
  expect(validEnd).toBe('2027-05-29')
  expect(whyCardRefused(scope, card)).toBeUndefined()
  advanceDays(89)
  expect(whyCardRefused(scope, card)).toBeUndefined()
  advanceDays(1)
  expect(whyCardRefused(scope, card)).toContain('到期')
})

it('admits only the registered members of a family card and counts their entries', () => {
  const { scope } = startPark()
  const card = cards(scope).where(
    (one) => one.members.length > 1 && one.status === 1 && !!one.activateTime,
  )[0]!
  // Copied before the entry, because `countCardEntry` changes the member in place.
  const { certNo, usedTimes } = card.members[1]!
  expect(whyCardRefused(scope, card, '110105199001010000')).toContain('不是本卡的登记成员')
  expect(whyCardRefused(scope, card, certNo)).toBeUndefined()
  const visitors = () => totalSales(scope, daysFrom(scope.day())).checkQty
  const before = visitors()
  countCardEntry(scope, card, certNo)
  expect([card.members[1]!.usedTimes, visitors()]).toEqual([usedTimes + 1, before + 1])
})

it('has a ticket order for the latest card sold at the window, so that reports include it', () => {
  const { scope } = startPark()
  const { orderNo, cardNo, priceCent, purchaseTime } = cards(scope).where(
    ({ saleChannel }) => saleChannel === 'window',
  )[0]!
  expect(orderBook(scope).find(orderNo!)).toMatchObject({
    amountCent: priceCent,
    createTime: new Date(purchaseTime).getTime(),
    tickets: [{ ticketNo: cardNo }],
  })
})

it('seeds the ticket orders also when a card product has been renamed before', () => {
  const { scope } = startPark()
  const { cardProductName } = cards(scope).where(({ orderNo }) => !!orderNo)[0]!
  const [product] = ticketTypes(scope).where(({ name }) => name === cardProductName)
  // The card keeps the product name from its sale, so after this change the two names differ when
  // the order book is first read.
  ticketTypes(scope).change(product!.ticketTypeId, { name: '亲子年卡' })
  expect(orderBook(scope).orders.length).toBeGreaterThan(0)
})
