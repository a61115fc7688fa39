/*
 * Builds the options of two bar charts: the number of reviews per rating, and the share of bad
 * reviews per topic. Each bar gets its own colour from ratingColour or topicColour, which depend
 * on nothing but their argument.
 */
import type { SentimentTopicStat } from '@/core/records/sentiment'
import type { ChartOption } from '@/core/ui/charts'

const RED = '#c52a2a'
const AMBER = '#e3a53a'
const TEAL = '#0d9488'
const LIGHT_TEAL = '#8fd0c8'

const STAR_COLOURS = new Map([
  ['1', RED],
  ['2', RED],
  ['3', AMBER],
])

/** `key` begins with the number of stars, such as "2" or "2星". */
export const ratingColour = (key: string): string => STAR_COLOURS.get(key.charAt(0)) ?? TEAL

/**
 * A limit belongs to the higher group: 60 is red, 59.9 and 30 are amber, 29.9 is light teal. The
 * checks must run from the highest limit down.
 */
export function topicColour(negRatio: number): string {
  if (negRatio >= 60) return RED
  return negRatio >= 30 ? AMBER : LIGHT_TEAL
}

/**
 * The bars follow the key order of the distribution. Without an argument the chart has no bars.
 */
export function ratingChart(distribution: Record<string, number> = {}): ChartOption {
  const ratings = Object.entries(distribution)
  return {
    grid: { top: 28 },
    tooltip: { trigger: 'axis' },
    xAxis: { type: 'category', data: ratings.map(([key]) => key) },
    yAxis: { type: 'value', minInterval: 1 },
    series: {
      name: '评论数',
      type: 'bar',
      barWidth: '46%',
      label: { show: true, position: 'top' },
      data: ratings.map(([key, count]) => ({
        value: count,
        itemStyle: { color: ratingColour(key), borderRadius: [4, 4, 0, 0] },
      })),
    },
  }
}

export function topicChart(topics: SentimentTopicStat[]): ChartOption {
  // The axis and the series must both use this list, as their entries are matched by position.
  const mentioned = topics.filter(({ count }) => count > 0)
  return {
    // Leaves space for the label next to a full bar.
    grid: { top: 8, right: 96 },
    tooltip: { trigger: 'axis', axisPointer: { type: 'shadow' } },
    xAxis: { type: 'value', min: 0, max: 100, axisLabel: { formatter: '{value}%' } },
    yAxis: {
      type: 'category',
      inverse: true,
      data: mentioned.map(({ topic }) => topic),
      axisLabel: { width: 96, overflow: 'truncate' },
    },
    series: {
      name: '负面占比（%）',
      type: 'bar',
      barWidth: 14,
      data: mentioned.map(({ count, negRatio }) => ({
        value: negRatio,
        itemStyle: { color: topicColour(negRatio), borderRadius: 7 },
        label: { show: true, position: 'right', formatter: `${negRatio}% (${count}条)` },
      })),
    },
  }
}
