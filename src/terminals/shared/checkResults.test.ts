/*
 * These tests pin down how a reply gets its defaults, how results are counted and listed, and when
 * each one reaches the screen. The composable is mounted through a helper that also returns
 * `leave`, which ends its scope. The timing tests switch to fake timers first, so the one-second
 * delay is advanced by hand, and real timers return when the test finishes.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { mountComposable } from '#testing/mountComposable'
import type { VerifyResult } from '@/core/records/checks'
import { resultWithDefaults, useCheckResults } from './checkResults'

// An empty reply must end up red and invalid, so that a missing field never lets a visitor in. The
// last row shows that a given light and text win over the defaults, and that a `remain` of 0 is
// kept.
it.each<[VerifyResult, VerifyResult]>([
  [{ valid: true }, { lightColor: 'green', resultDesc: '核验成功' }],
  [{}, { lightColor: 'red', resultDesc: '核验失败', valid: false }],
  [
    { valid: false, lightColor: 'yellow', resultDesc: '重复核验', remain: 0 },
    { lightColor: 'yellow', resultDesc: '重复核验', remain: 0 },
  ],
])('resultWithDefaults turns %o into %o', (reply, shown) => {
  expect(resultWithDefaults(reply)).toMatchObject(shown)
})

it('useCheckResults counts every result, and lists the last 40', () => {
  const { used, leave } = mountComposable(() => useCheckResults(() => {}))
  for (let visitor = 1; visitor <= 39; visitor++) used.addResult({ valid: true, orderNo: `W${visitor}` })
  // Yellow adds to the total only, so 39 green, 1 yellow and 1 red give 41 in all.
  used.addResult({ lightColor: 'yellow' })
  used.addResult({ valid: false })
  expect(used.counts).toEqual({ total: 41, pass: 39, reject: 1 })
  expect(used.recentEntries.value).toHaveLength(40)
  // The newest entry comes first, so the 41st result pushes out W1 and W2 becomes the last.
  expect(used.recentEntries.value.at(-1)?.orderNo).toBe('W2')

  leave()
  used.addResult({ valid: true })
  expect(used.counts.total).toBe(41)
})

it('useCheckResults shows each result at once, but a green one only after a refusal was visible for a second', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { used } = mountComposable(() => useCheckResults(() => {}))
  const light = () => [used.shownResult.value?.lightColor, used.isNew.value]
  used.addResult({ valid: true })
  used.addResult({ valid: false, lightColor: 'yellow' })
  expect(light()).toEqual(['yellow', true])
  used.addResult({ valid: false })
  expect(light()).toEqual(['red', true])
  vi.advanceTimersByTime(50)
  // The red result is 50 ms old here, so this green one has to wait. After 900 ms more, red has
  // been visible for 950 ms; the final 50 ms complete the second.
  used.addResult({ valid: true })
  vi.advanceTimersByTime(900)
  expect(light()).toEqual(['red', true])
  vi.advanceTimersByTime(50)
  expect(light()).toEqual(['green', true])
  vi.advanceTimersByTime(1000)
  // When the second is over, only `isNew` is cleared; the result itself stays on the screen.
  expect(light()).toEqual(['green', false])
})

it('useCheckResults shows each visitor’s result at once again after several late responses arrived together', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { used } = mountComposable(() => useCheckResults(() => {}))
  const reply = (orderNo: string, valid = true) => {
    used.addResult({ valid, orderNo })
    return used.shownResult.value?.orderNo
  }
  reply('late, refused', false)
  // Both wait behind the refusal, but there is one waiting place, so each later green result
  // replaces the one before and W1 finally takes it.
  reply('late 1')
  reply('late 2')
  vi.advanceTimersByTime(700)
  expect(reply('W1')).toBe('late, refused')
  vi.advanceTimersByTime(300)
  expect(used.shownResult.value?.orderNo).toBe('W1')
  for (const [visitor, valid] of [
    ['W2', true],
    ['refused', false],
    ['W3', true],
  ] as const) {
    // The full second lets `isNew` expire, so even W3, directly after a refusal, doesn't have to
    // wait.
    vi.advanceTimersByTime(1000)
    expect(reply(visitor, valid)).toBe(visitor)
  }

  reply('refused', false)
  reply('W4')
  // A new refusal is shown at once and discards the waiting W4, which therefore doesn't appear
  // later.
  expect(reply('refused too', false)).toBe('refused too')
  vi.advanceTimersByTime(5000)
  expect(used.shownResult.value?.orderNo).toBe('refused too')
})

it('useCheckResults drops a waiting green result when the next check starts', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { used } = mountComposable(() => useCheckResults(() => {}))
  used.addResult({ valid: false, orderNo: 'refused' })
  used.addResult({ valid: true, orderNo: 'valid' })
  const showResult = used.startCheck()
  vi.advanceTimersByTime(5000)
  expect(used.shownResult.value?.orderNo).toBe('refused')
  showResult({ valid: false, orderNo: 'refused too' })
  expect(used.shownResult.value?.orderNo).toBe('refused too')
})
