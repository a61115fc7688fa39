import { expect, it } from 'vitest'
import type { DeviceCountsReply } from '@/core/records/devices'
import { deviceCounts, onlineShare } from './deviceCounts'

it.each<[string, DeviceCountsReply, string[]]>([
  [
    'in tables, also unknown types and those that nobody reports online',
    { byType: { gate: 4, kiosk: 2, pc: 0 }, onlineByType: { gate: 3 }, total: 6 },
    ['闸机 3/4 75%', 'kiosk 0/2 0%', '售票电脑 0/0 0%'],
  ],
  ['in a table of the other name', { totalByType: { printer: 1 } }, ['打印机 0/1 0%']],
  ['all together', { total: 12, online: 9 }, ['全部设备 9/12 75%']],
  ['all together, beside an empty table', { byType: {}, total: 12, online: 9 }, ['全部设备 9/12 75%']],
  [
    'kind by kind',
    [{ label: '闸机', name: 'x', total: 2, online: 1 }, { type: '水泵', count: 4 }, { online: 0 }],
    ['闸机 1/2 50%', '水泵 0/4 0%', '设备 3 0/0 0%'],
  ],
  ['not at all', {}, []],
  ['without a reply', null, []],
])('shows devices that are counted %s', (_form, reply, shown) => {
  const texts = deviceCounts(reply).map(
    (count) => `${count.label} ${count.online}/${count.total} ${onlineShare(count)}%`,
  )
  expect(texts).toEqual(shown)
})
