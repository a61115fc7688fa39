/*
 * Pins the limits at which the chart colours change, and the omission of topics without reviews.
 * Colours are compared with each other and not with fixed values, so a shade can change without
 * touching the tests.
 */
import { expect, it } from 'vitest'
import { ratingColour, topicChart, topicColour } from './sentimentCharts'

it('colours a rating by its stars', () => {
  const [red, amber, teal] = ['1星', '3', '5'].map(ratingColour)
  expect(new Set([red, amber, teal]).size).toBe(3)
  expect(ratingColour('2')).toBe(red)
  expect(ratingColour('4星')).toBe(teal)
})

it('colours a topic by its share of bad reviews, and leaves out topics without reviews', () => {
  const [low, middle, high] = [29.9, 30, 60].map(topicColour)
  expect(new Set([low, middle, high]).size).toBe(3)
  expect(topicColour(59.9)).toBe(middle)
  const { yAxis } = topicChart([
    { topic: '排队', count: 2, negRatio: 50 },
    { topic: '停车', count: 0, negRatio: 0 },
  ])
  expect(yAxis).toMatchObject({ data: ['排队'] })
})
