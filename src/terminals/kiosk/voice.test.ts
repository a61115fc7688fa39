import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { inScreen } from '#testing/inScreen'
import { useVoice } from './voice'

let spoken: string[]

beforeEach(() => {
  spoken = []
  const speak = ({ text }: { text: string }) => void (text.trim() && spoken.push(text))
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

it('greets the first visitor alone, lets the greeting end, and says nothing to one who has gone', () => {
  const { used: voice, leave } = inScreen(useVoice)
  onTestFinished(leave)
  voice.greetOnce()
  voice.announce('第一步')
  vi.advanceTimersByTime(2799)
  expect(spoken).toEqual(['欢迎光临本景区，请触摸屏幕选择购票或取票。'])
  vi.advanceTimersByTime(1)
  expect(spoken.slice(1)).toEqual(['第一步'])

  voice.greetOnce('澄湾')
  voice.announce('第二步')
  vi.advanceTimersByTime(0)
  expect(spoken.slice(2)).toEqual(['第二步'])

  voice.announce('第三步')
  voice.hush()
  vi.advanceTimersByTime(5000)
  expect(spoken).toHaveLength(3)
})
