/*
 * Checks the pure functions behind the monitor page: merging the summary's lists, judging a
 * device's state and filling the figure cards.
 */
import { expect, it } from 'vitest'
import type { Device } from '@/core/records/devices'
import { devicesIn, figuresOf, isAbnormal } from './monitor'

const device = (deviceId: number | string, rest: Partial<Device> = {}): Device => ({
  deviceId,
  type: 'gate',
  online: true,
  ...rest,
})

// Ids are compared as text, so 1 and '1' are the same device. The offline list is read first,
// which is why its entry with the location wins.
it('lists a device only once when it is both offline and faulty, with the data of the offline list', () => {
  const summary = {
    offlineList: [device(1, { location: '东大门' })],
    faultList: [device('1'), device(2)],
    paperList: [device(2)],
  }
  expect(devicesIn(summary)).toEqual([device(1, { location: '东大门' }), device(2)])
})

it.each<[Partial<Device>, boolean]>([
  [{}, false],
  [{ online: false }, true],
  [{ faultCode: 'S001' }, true],
  [{ paperStatus: 2 }, true],
  [{ paperStatus: 0 }, false],
])('tells whether the state %o is abnormal', (state, abnormal) => {
  expect(isAbnormal(device(1, state))).toBe(abnormal)
})

it('shows 0 for missing counts, and no figures before the summary is loaded', () => {
  expect(figuresOf({}).map(({ value }) => value)).toEqual([0, 0, 0, 0, 0])
  // Without a threshold in the summary, the hint falls back to 90 seconds.
  expect(figuresOf({})[1]!.hint).toBe('心跳超过 90 秒未上报')
  expect(figuresOf()[2]!.value).toBeUndefined()
})
