/*
 * Checks one small plan as clipboard text and as lines for the picture, and also the height and
 * pixel ratio that the picture derives from them.
 */
import { expect, it } from 'vitest'
import type { TripPlanRecord } from '@/core/records/ec/trips'
import { heightOf, ratioFor } from './planPicture'
import { planAsLines, planAsText } from './planTexts'

const plan: TripPlanRecord = {
  planId: 1,
  planNo: 'XC1',
  planTitle: '澄湾 1 日行程',
  destination: '澄湾',
  startDate: '2027-03-06',
  dayCount: 1,
  transport: 'WALK',
  transportText: '徒步',
  score: 88,
  totalKm: 2.5,
  estCostCent: 12_050,
  modelVersion: 1,
  itinerary: [
    {
      day: 1,
      date: '2027-03-06',
      weekday: '周六',
      theme: '看海',
      nodes: [
        { period: '上午', title: '潮音洞', priceCent: 0, durationMin: 30 },
        { period: '下午', title: '老灯塔', priceCent: 4_000, durationMin: 45 },
      ],
    },
  ],
}
/**
 * Has no levelText, so its level appears as "提示".
 */
const notice = { no: 1, level: 'high', typeText: '天气', title: '带伞', content: '雨'.repeat(45) }

it('planAsText lists the days and the notices', () => {
  expect(planAsText({ ...plan, notices: [notice] })).toBe(`澄湾 1 日行程（XC1）
2027-03-06 出发 · 1 天 · 徒步 · 适配度 88
约 2.5 km · 预算 ¥121

D1 2027-03-06 周六｜看海
  上午 潮音洞｜30分钟
  下午 老灯塔（¥40）｜45分钟

【注意事项提醒】
1. [提示] 带伞
   ${'雨'.repeat(45)}
`)
})

it('planAsLines shows no price for free items, and wraps long notices', () => {
  const lines = planAsLines(plan)
  // Margins 56, title 34, five lines of 26 and three of 20 (two gaps and the closing note): 56 +
  // 34 + 130 + 60 = 280.
  expect(heightOf(lines)).toBe(280)
  expect(lines.map(({ text }) => text).slice(4, 7)).toEqual([
    'D1  2027-03-06 周六  看海',
    '  上午  潮音洞',
    '  下午  老灯塔  ¥40',
  ])
  const pieces = planAsLines({ ...plan, notices: [notice] }).filter(({ text }) => text.startsWith('  雨'))
  // 45 characters split into 30 and 15, each with two spaces of indent.
  expect(pieces.map(({ text }) => text.length)).toEqual([32, 17])
})

it('ratioFor is the ratio of the screen, or lower where a phone would create an empty picture', () => {
  // So short a picture stays below both limits, and the screen's ratio applies.
  expect(ratioFor(280, 3)).toBe(3)
  // Here the pixel limit decides, at a ratio of about 1.44; at a height of 40,000 it is the side
  // limit, at about 0.41.
  const height = 6000
  const ratio = ratioFor(height, 3)
  expect(640 * height * ratio ** 2).toBeLessThanOrEqual(4096 ** 2)
  expect(ratioFor(40_000, 3) * 40_000).toBeLessThanOrEqual(16_384)
})
