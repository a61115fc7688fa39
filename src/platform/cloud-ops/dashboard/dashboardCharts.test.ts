/*
 * Checks the chart options without drawing them: conversion of cents, choice of months, and the
 * cases that give no chart.
 */
import { expect, it } from 'vitest'
import type { ChartOption } from '@/core/ui/charts'
import { commerceChart, deviceChart, monthLabel, revenueChart } from './dashboardCharts'

/**
 * The amounts are in cents: 50,000 gives 0.05, and 987,654 gives 0.99 after rounding.
 */
const months = ['2026-11', '2026-12', '2027-01'].map((name, at) => ({
  name,
  value: [50_000, 987_654, 0][at]!,
}))
const axisOf = (chart?: ChartOption) => (chart?.xAxis as { data: string[] }).data
/**
 * Returns one data list per series. `flat` allows for both a single series and an array of them.
 */
const dataOf = (chart?: ChartOption) => [chart?.series].flat().map((one) => (one as { data: unknown[] }).data)

it.each([
  [1, ['27/01'], [0]],
  [3, ['26/11', '26/12', '27/01'], [0.05, 0.99, 0]],
  [12, ['26/11', '26/12', '27/01'], [0.05, 0.99, 0]],
])('shows the last %i months in units of 10,000 yuan', (count, labels, amounts) => {
  const chart = commerceChart({ ecRevenueTrend: months }, count)
  expect([axisOf(chart), dataOf(chart)]).toEqual([labels, [amounts]])
})

it('takes the months from the series that has data, and draws nothing without any', () => {
  const chart = revenueChart({ ticketRevenueTrend: [], ecRevenueTrend: months }, 1)
  // Tickets have no data, so the label comes from commerce. The ticket series stays, but empty.
  expect([axisOf(chart), dataOf(chart)]).toEqual([['27/01'], [[], [0]]])
  expect(revenueChart({}, 3)).toBeUndefined()
  expect(monthLabel('一月')).toBe('一月')
})

it('leaves device types without online devices out of the chart', () => {
  const deviceTypePie = [
    { name: '闸机', online: 3, total: 4 },
    { name: '手持机', online: 0, total: 2 },
  ]
  expect(dataOf(deviceChart({ deviceTypePie }))).toEqual([[{ name: '闸机', value: 3 }]])
  // Only the type without online devices is left, so there is nothing to draw.
  expect(deviceChart({ deviceTypePie: deviceTypePie.slice(1) })).toBeUndefined()
})
