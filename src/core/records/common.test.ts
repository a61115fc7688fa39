import { expect, it } from 'vitest'
import { codesOf } from './common'

it.each([
  [{ 1: '启用', 0: '停用' }, [1, 0]],
  [{ 0: '待支付', 1: '已支付', 5: '已取消' }, [0, 1, 5]],
  [{ '': '全部', GOLD: { text: '金卡' } }, ['', 'GOLD']],
])('offers the codes of %o as numbers and texts, on before off', (table, codes) => {
  expect(codesOf(table).map(([code]) => code)).toEqual(codes)
})
