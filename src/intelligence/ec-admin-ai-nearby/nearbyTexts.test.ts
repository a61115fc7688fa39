/*
 * Checks the texts for due days, times and run summaries, with missing and borderline input.
 */
import { expect, it } from 'vitest'
import type { NearbyRunResult } from '@/core/records/ec/nearby'
import { dueText, runText, timeText } from './nearbyTexts'

// Zero and negative days both count as due; only a missing number gives the dash.
it.each([
  [undefined, '—'],
  [null, '—'],
  [-3, '已到期'],
  [0, '已到期'],
  [12, '12 天'],
])('dueText shows %s days as "%s"', (days, text) => {
  expect(dueText(days)).toBe(text)
})

it('timeText shows a time up to its seconds', () => {
  expect(timeText('2026-05-01T08:30:15.123')).toBe('2026-05-01 08:30:15')
  expect(timeText('')).toBe('—')
})

// Omitted counts read as 0, blocked counts are added up (2 + 1 = 3), and degraded wins over
// simulated.
it.each<[NearbyRunResult, string]>([
  [{ merchantPassed: 8 }, '采集完成：商家 8 条入库，设施 0 条入库'],
  [
    { merchantPassed: 8, merchantBlocked: 2, facilityPassed: 3, facilityBlocked: 1, simulated: true },
    '采集完成：商家 8 条入库，设施 3 条入库，3 条被内容审核拦截（本次使用内置参考集，未配置大模型密钥）',
  ],
  [
    { degraded: true, simulated: true },
    '采集完成：商家 0 条入库，设施 0 条入库（⚠\uFE0F 已降级为参考集，非模型产出）',
  ],
])('runText summarises %j', (result, text) => {
  expect(runText(result)).toBe(text)
})
