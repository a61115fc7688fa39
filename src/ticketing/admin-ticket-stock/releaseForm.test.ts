/*
 * Checks how a daily quantity is split over channels, and how quantities survive a changing
 * selection. The functions write into the form they are given, so each test reads its results from
 * form.quantities.
 */
import { expect, it } from 'vitest'
import { channelSum, updateQuantities, newForm, splitEvenly } from './releaseForm'

const formWith = (channels: string[], qtyPerDay?: number) => ({ ...newForm(), channels, qtyPerDay })
const seven = ['a', 'b', 'c', 'd', 'e', 'f', 'g']

// 1200 is 7 times 171 with a remainder of 3, so the first three channels get one more.
it.each([
  [1200, [172, 172, 172, 171, 171, 171, 171]],
  [5, [1, 1, 1, 1, 1, 0, 0]],
])('splits %i tickets over seven channels', (qty, parts) => {
  const form = formWith(seven, qty)
  splitEvenly(form)
  expect(seven.map((code) => form.quantities[code])).toEqual(parts)
})

it('keeps typed quantities when channels are selected and deselected', () => {
  const form = formWith(['window'], 1200)
  const selectChannels = (...channels: string[]) => {
    form.channels = channels
    updateQuantities(form)
    return channels.map((code) => form.quantities[code])
  }
  expect(selectChannels('window')).toEqual([1200])
  expect(selectChannels('window', 'self')).toEqual([1200, 0])
  expect(selectChannels('self')).toEqual([1200]) // The sum was 0, so the remaining channel gets everything.
  expect(selectChannels('self', 'window')).toEqual([1200, 1200]) // Its previous quantity.
  expect(channelSum(form)).toBe(2400)

  // Without a daily quantity the split returns early and leaves the typed values alone.
  form.qtyPerDay = undefined
  splitEvenly(form)
  expect(channelSum(form)).toBe(2400)
})
