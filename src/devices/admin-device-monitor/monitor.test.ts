import { expect, it } from 'vitest'
import type { Device } from '@/core/records/devices'
import { devicesBehind, figuresOf, isAbnormal } from './monitor'

const device = (deviceId: number | string, rest: Partial<Device> = {}): Device => ({
  ...{ deviceId, type: 'gate', online: true },
  ...rest,
})

it('lists a device once that is both silent and faulty, as the list of silent ones has it', () => {
  const summary = {
    offlineList: [device(1, { location: '东大门' })],
    faultList: [device('1'), device(2)],
    paperList: [device(2)],
  }
  expect(devicesBehind(summary)).toEqual([device(1, { location: '东大门' }), device(2)])
})

it.each<[Partial<Device>, boolean]>([
  [{}, false],
  [{ online: false }, true],
  [{ faultCode: 'S001' }, true],
  [{ paperStatus: 2 }, true],
  [{ paperStatus: 0 }, false],
])('knows whether something is wrong with %o', (state, abnormal) => {
  expect(isAbnormal(device(1, state))).toBe(abnormal)
})

it('tells “none” from “not known”', () => {
  expect(figuresOf({}).map(({ value }) => value)).toEqual([0, 0, 0, 0, 0])
  expect(figuresOf({})[1]!.hint).toBe('心跳超过 90 秒未上报')
  expect(figuresOf()[2]!.value).toBeUndefined()
})
