/*
 * Checks the rate and pitch that `voiceFor` picks for sample ticket types.
 */
import { expect, it } from 'vitest'
import { voiceFor } from './voices'

// 老人年卡 contains words of two profiles; its rate of 0.78 shows that the earlier one wins.
it.each([
  ['亲子票（两大一小）', 0.85, 1.5],
  ['老人年卡', 0.78, 1.05],
  ['次卡', 0.95, 1.2],
  ['成人票', 1, 1.15],
  ['', 1, 1.15],
])('voiceFor(%o) has the rate %f and the pitch %f', (ticketType, rate, pitch) => {
  expect(voiceFor(ticketType)).toEqual({ soft: true, rate, pitch })
})
