/*
 * Tests speech by what reaches the queue of a fake engine. Each test gets a new engine as the
 * global `speechSynthesis`, which works because the code under test looks that global up at every
 * call and never keeps it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  isSpeechEnabled,
  onVoicesReady,
  preferredVoiceName,
  setSpeechEnabled,
  speak,
  unlockSpeech,
  type SpeakOptions,
} from './speech'

const voice = (name: string, lang: string) => ({ name, lang, voiceURI: name }) as SpeechSynthesisVoice

/**
 * Extends `EventTarget` so that a test can dispatch "voiceschanged". `cancel` empties the queue,
 * so what is left shows whether a text replaced the earlier ones or was added to them.
 */
class Engine extends EventTarget {
  voices: SpeechSynthesisVoice[] = []
  queue: SpeechSynthesisUtterance[] = []
  getVoices = () => this.voices
  speak = (utterance: SpeechSynthesisUtterance) => {
    this.queue.push(utterance)
  }
  cancel = () => {
    this.queue = []
  }
}

let engine: Engine

beforeEach(() => {
  engine = new Engine()
  vi.stubGlobal('speechSynthesis', engine)
  // Keeps only the text. The language, rate and other settings that `speak` assigns become plain
  // properties, which the tests can compare.
  vi.stubGlobal(
    'SpeechSynthesisUtterance',
    class {
      constructor(readonly text: string) {}
    },
  )
})

afterEach(() => vi.unstubAllGlobals())

// Gender counts before locale. "Female" contains "male", which is removed before the test for male
// names, so it scores 2 against 1 for Plain and -1 for Daniel. Equal voices keep their order
// because sorting is stable.
test.each([
  ['a known female voice', ['Kangkang zh-CN', 'Xiaoxiao zh-CN'], 'Xiaoxiao'],
  ['a voice called female, which is not male', ['Daniel zh-CN', 'Plain zh-CN', 'Female zh-CN'], 'Female'],
  ['a mainland voice among equal ones', ['Plain-HK zh-HK', 'Plain-CN zh-CN'], 'Plain-CN'],
  ['the first of two equal voices', ['One zh-CN', 'Two zh-CN'], 'One'],
  ['a male voice if there is no other', ['Samantha en-US', 'Kangkang zh-CN'], 'Kangkang'],
  ['no voice if none is Chinese', ['Samantha en-US'], ''],
])('preferredVoiceName prefers %s', (_, voices, chosen) => {
  engine.voices = voices.map((text) => voice(...(text.split(' ') as [string, string])))
  expect(preferredVoiceName()).toBe(chosen)
})

// The voice's own language replaces the default zh-CN, except with `female: false`, where no voice
// is chosen. Zeros must survive as given values, so the defaults may only replace null and
// undefined.
test.each<[SpeakOptions, object]>([
  [{}, { lang: 'zh-HK', rate: 1, pitch: 1.15, volume: 1 }],
  [{ soft: true }, { rate: 0.92, pitch: 1.25 }],
  [
    { soft: true, rate: 0, pitch: 0, volume: 0 },
    { rate: 0, pitch: 0, volume: 0 },
  ],
  [{ female: false }, { lang: 'zh-CN' }],
])('speak applies the options %j', (options, spoken) => {
  engine.voices = [voice('Sinji', 'zh-HK')]
  expect(speak('欢迎光临', options)).toBe(true)
  expect(engine.queue).toMatchObject([{ text: '欢迎光临', ...spoken }])
})

test('speak replaces the current text, unless the new one is empty', () => {
  speak('第一句')
  speak('第二句')
  expect(speak('')).toBe(false)
  expect(engine.queue).toMatchObject([{ text: '第二句' }])
  // The silent text is queued without cancelling, so it joins the second sentence: 1 + 1 = 2.
  unlockSpeech()
  expect(engine.queue).toHaveLength(2)
})

test('setSpeechEnabled(false) silences everything but forced texts', () => {
  speak('正在播报')
  setSpeechEnabled(false)
  expect(engine.queue).toEqual([])
  expect(speak('售票成功')).toBe(false)
  expect(speak('请注意', { force: true })).toBe(true)
  // Only the stored text "0" turns speech off; anything else counts as on.
  localStorage.setItem('tp_speech_enabled', 'false')
  expect(isSpeechEnabled()).toBe(true)
})

test('onVoicesReady calls back when voices have loaded, until it is stopped', () => {
  const ready = vi.fn()
  const stop = onVoicesReady(ready)
  expect(ready).not.toHaveBeenCalled()
  engine.dispatchEvent(new Event('voiceschanged'))
  expect(ready).toHaveBeenCalledOnce()
  stop()
  engine.dispatchEvent(new Event('voiceschanged'))
  expect(ready).toHaveBeenCalledOnce()
  // With voices already loaded, the callback runs during the call itself, without an event.
  engine.voices = [voice('Sinji', 'zh-HK')]
  onVoicesReady(ready)
  expect(ready).toHaveBeenCalledTimes(2)
})

test('a failing or missing speech engine throws no errors', () => {
  engine.speak = () => {
    throw new Error('not allowed')
  }
  expect(speak('你好')).toBe(false)
  expect(unlockSpeech).not.toThrow()
  vi.stubGlobal('speechSynthesis', undefined)
  expect(speak('你好')).toBe(false)
  expect(preferredVoiceName()).toBe('')
  // The setting is stored even when there is no engine to cancel.
  setSpeechEnabled(false)
  expect(isSpeechEnabled()).toBe(false)
})
