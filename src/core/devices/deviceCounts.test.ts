/*
 * Checks that replies of different shapes become the same kind of device counts, and that the
 * online share is worked out from them. Each reply is turned into short texts, which are compared
 * in order.
 */
import { expect, it } from 'vitest'
import type { DeviceCountsReply } from '@/core/records/devices'
import { deviceCounts, onlineShare } from './deviceCounts'

// In the list, the third device has no name and gets its position, index 2 + 1. A total of 0 gives
// 0%, not NaN.
it.each<[string, DeviceCountsReply, string[]]>([
  [
    'with unknown types, and types without any device online',
    { byType: { gate: 4, kiosk: 2, pc: 0 }, onlineByType: { gate: 3 }, total: 6 },
    ['闸机 3/4 75%', 'kiosk 0/2 0%', '售票电脑 0/0 0%'],
  ],
  ['with the field name `totalByType`', { totalByType: { printer: 1 } }, ['打印机 0/1 0%']],
  ['with only a total', { total: 12, online: 9 }, ['全部设备 9/12 75%']],
  ['with a total and no types', { byType: {}, total: 12, online: 9 }, ['全部设备 9/12 75%']],
  [
    'as a list',
    [{ label: '闸机', name: 'x', total: 2, online: 1 }, { type: '水泵', count: 4 }, { online: 0 }],
    ['闸机 1/2 50%', '水泵 0/4 0%', '设备 3 0/0 0%'],
  ],
  ['without any field', {}, []],
  ['that is null', null, []],
])('device counts are read from a reply %s', (_form, reply, shown) => {
  // Puts label, counts and share in one text: 3 of 4 gates give "闸机 3/4 75%".
  const texts = deviceCounts(reply).map(
    (count) => `${count.label} ${count.online}/${count.total} ${onlineShare(count)}%`,
  )
  expect(texts).toEqual(shown)
})
