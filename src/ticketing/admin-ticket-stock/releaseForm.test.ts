import { expect, it } from 'vitest'
import { channelSum, followChannels, newForm, splitEvenly } from './releaseForm'

const formWith = (channels: string[], qtyPerDay?: number) => ({ ...newForm(), channels, qtyPerDay })
const seven = ['a', 'b', 'c', 'd', 'e', 'f', 'g']

it.each([
  [1200, [172, 172, 172, 171, 171, 171, 171]],
  [5, [1, 1, 1, 1, 1, 0, 0]],
])('splits %i tickets over seven channels', (qty, parts) => {
  const form = formWith(seven, qty)
  splitEvenly(form)
  expect(seven.map((code) => form.quantities[code])).toEqual(parts)
})

it('keeps typed quantities while channels come and go', () => {
  const form = formWith(['window'], 1200)
  const tick = (...channels: string[]) => {
    form.channels = channels
    followChannels(form)
    return channels.map((code) => form.quantities[code])
  }
  expect(tick('window')).toEqual([1200])
  expect(tick('window', 'self')).toEqual([1200, 0])
  expect(tick('self')).toEqual([1200]) // Nothing was left, so the other one takes all.
  expect(tick('self', 'window')).toEqual([1200, 1200]) // What it had before.
  expect(channelSum(form)).toBe(2400)

  form.qtyPerDay = undefined
  splitEvenly(form)
  expect(channelSum(form)).toBe(2400)
})
