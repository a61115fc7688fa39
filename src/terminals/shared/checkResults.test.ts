import { expect, it, onTestFinished, vi } from 'vitest'
import { inScreen } from '#testing/inScreen'
import type { VerifyResult } from '@/core/records/checks'
import { completed, useResults } from './checkResults'

it.each<[VerifyResult, VerifyResult]>([
  [{ valid: true }, { lightColor: 'green', resultDesc: '核验成功' }],
  [{}, { lightColor: 'red', resultDesc: '核验失败', valid: false }],
  [
    { valid: false, lightColor: 'yellow', resultDesc: '重复核验', remain: 0 },
    { lightColor: 'yellow', resultDesc: '重复核验', remain: 0 },
  ],
])('shows the reply %o as %o', (reply, shown) => {
  expect(completed(reply)).toMatchObject(shown)
})

it('counts every result and keeps the last forty', () => {
  const { used, leave } = inScreen(() => useResults(() => {}))
  for (let visitor = 1; visitor <= 39; visitor++) used.show({ valid: true, orderNo: `W${visitor}` })
  used.show({ lightColor: 'yellow' })
  used.show({ valid: false })
  expect(used.counts).toEqual({ total: 41, pass: 39, reject: 1 })
  expect(used.recent.value).toHaveLength(40)
  expect(used.recent.value.at(-1)?.orderNo).toBe('W2')

  leave()
  used.show({ valid: true })
  expect(used.counts.total).toBe(41)
})

it('shows each at once, but a refusal for a second when the next visitor may pass', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { used } = inScreen(() => useResults(() => {}))
  const light = () => [used.shown.value?.lightColor, used.isNew.value]
  used.show({ valid: true })
  used.show({ valid: false, lightColor: 'yellow' })
  expect(light()).toEqual(['yellow', true])
  used.show({ valid: false })
  expect(light()).toEqual(['red', true])
  vi.advanceTimersByTime(50)
  used.show({ valid: true })
  vi.advanceTimersByTime(900)
  expect(light()).toEqual(['red', true])
  vi.advanceTimersByTime(50)
  expect(light()).toEqual(['green', true])
  vi.advanceTimersByTime(1000)
  expect(light()).toEqual(['green', false])
})

it('keeps up with visitors who come once a second, though some replies came late and together', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { used } = inScreen(() => useResults(() => {}))
  const reply = (orderNo: string, valid = true) => {
    used.show({ valid, orderNo })
    return used.shown.value?.orderNo
  }
  reply('late, refused', false)
  reply('late 1')
  reply('late 2')
  vi.advanceTimersByTime(700)
  expect(reply('W1')).toBe('late, refused')
  vi.advanceTimersByTime(300)
  expect(used.shown.value?.orderNo).toBe('W1')
  for (const [visitor, valid] of [
    ['W2', true],
    ['refused', false],
    ['W3', true],
  ] as const) {
    vi.advanceTimersByTime(1000)
    expect(reply(visitor, valid)).toBe(visitor)
  }

  reply('refused', false)
  reply('W4')
  expect(reply('refused too', false)).toBe('refused too')
  vi.advanceTimersByTime(5000)
  expect(used.shown.value?.orderNo).toBe('refused too')
})

it('shows nobody the green light of the visitor before', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { used } = inScreen(() => useResults(() => {}))
  used.show({ valid: false, orderNo: 'refused' })
  used.show({ valid: true, orderNo: 'valid' })
  const answer = used.begin()
  vi.advanceTimersByTime(5000)
  expect(used.shown.value?.orderNo).toBe('refused')
  answer({ valid: false, orderNo: 'refused too' })
  expect(used.shown.value?.orderNo).toBe('refused too')
})
