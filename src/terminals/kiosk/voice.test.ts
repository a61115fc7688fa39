/*
 * Runs `useVoice` against a stubbed speech API and a fake clock, and compares the texts that reach
 * `speak`.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { mountComposable } from '#testing/mountComposable'
import { useVoice } from './voice'

let spoken: string[]

beforeEach(() => {
  spoken = []
  const speak = ({ text }: { text: string }) => {
    // Blank texts make no sound, so they aren't recorded.
    if (text.trim()) spoken.push(text)
  }
  vi.stubGlobal('speechSynthesis', { speak, cancel: () => {}, getVoices: () => [] })
  vi.stubGlobal(
    'SpeechSynthesisUtterance',
    class {
      constructor(readonly text: string) {}
    },
  )
  vi.useFakeTimers()
  onTestFinished(() => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  })
})

it('useVoice greets once, waits for the end of the greeting, and can cancel a waiting text', () => {
  const { used: voice, leave } = mountComposable(useVoice)
  onTestFinished(leave)
  voice.greetOnce()
  voice.announce('第一步')
  // The greeting holds the next text back for 2800 ms: nothing at 2799, spoken one millisecond
  // later.
  vi.advanceTimersByTime(2799)
  expect(spoken).toEqual(['欢迎光临本景区，请触摸屏幕选择购票或取票。'])
  vi.advanceTimersByTime(1)
  expect(spoken.slice(1)).toEqual(['第一步'])

  // The second greeting stays silent even with a park name, so the next text doesn't wait.
  voice.greetOnce('澄湾')
  voice.announce('第二步')
  vi.advanceTimersByTime(0)
  expect(spoken.slice(2)).toEqual(['第二步'])

  voice.announce('第三步')
  voice.cancelAnnouncement()
  vi.advanceTimersByTime(5000)
  expect(spoken).toHaveLength(3)
})
