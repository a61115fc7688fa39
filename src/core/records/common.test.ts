import { expect, it } from 'vitest'
import { ENABLED_STATUS } from '@/core/ui/statusTable'
import { codesOf } from './common'
import { TENANT_STATUS } from './tenants'

it.each([
  [ENABLED_STATUS, [1, 0]],
  [TENANT_STATUS, [0, 1]],
  [{ 0: '待支付', 1: '已支付', 5: '已取消' }, [0, 1, 5]],
  [{ '': '全部', GOLD: { text: '金卡' } }, ['', 'GOLD']],
])('codesOf gives the codes of %o as numbers and texts, in the order for a select', (table, codes) => {
  expect(codesOf(table).map(([code]) => code)).toEqual(codes)
})
