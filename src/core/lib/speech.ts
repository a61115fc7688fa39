import { storageGet, storageSet } from './storage'

const ENABLED_KEY = 'tp_speech_enabled'

export interface SpeakOptions {
  lang?: string
  rate?: number
  pitch?: number
  volume?: number
  /** Slower and higher, as the terminals announce results. */
  soft?: boolean
  /** False uses the browser's default voice instead of a female one. */
  female?: boolean
  /** Speaks even if speech is turned off on this machine. */
  force?: boolean
}

const MALE =
  /yunxi|yunyang|yunye|kangkang|yunxiang|liang[- ]?wei|daniel|alex|fred|diego|thomas|male|男声|男性/
const KNOWN_FEMALE =
  /ting[- ]?ting|mei[- ]?jia|sin[- ]?ji|xiaoxiao|yaoyao|huihui|jiajia|hanhan|xiaoyi|xiaoxuan|xiaohan|xiaomeng|xiaoni|xiaobei|xiaoshuang|lili|meili|shanshan|tingyu|yaoni|yiwei/
const FEMALE_WORD = /female|woman|girl|女声|女性|女士/

const engine = (): SpeechSynthesis | undefined => globalThis.speechSynthesis

const isChinese = ({ lang, name }: SpeechSynthesisVoice) =>
  /^zh|cmn|chinese/i.test(lang) || /chinese|中文|普通话|国语/i.test(name)

function genderScore({ name, voiceURI }: SpeechSynthesisVoice): number {
  const names = `${name}\n${voiceURI}`.toLowerCase()
  if (MALE.test(names.replace(/female/g, ''))) return -1
  if (KNOWN_FEMALE.test(names)) return 3
  return FEMALE_WORD.test(names) ? 2 : 1
}

function localeScore({ lang }: SpeechSynthesisVoice): number {
  if (/^zh-cn|hans|cmn/i.test(lang)) return 3
  return /^zh-(tw|hk)/i.test(lang) ? 2 : 1
}

const preferredVoice = (voices: SpeechSynthesisVoice[] = []): SpeechSynthesisVoice | undefined =>
  voices
    .filter(isChinese)
    .sort((a, b) => genderScore(b) - genderScore(a) || localeScore(b) - localeScore(a))[0]

/** The voice that `speak` uses; empty if the browser has no Chinese voice. */
export const preferredVoiceName = (): string => preferredVoice(engine()?.getVoices())?.name ?? ''

export const isSpeechEnabled = (): boolean => storageGet(ENABLED_KEY) !== '0'

/** Turns speech on or off on this machine. Turning it off also stops the current announcement. */
export function setSpeechEnabled(enabled: boolean): void {
  storageSet(ENABLED_KEY, enabled ? '1' : '0')
  if (!enabled) engine()?.cancel()
}

/** Stops the current announcement and speaks the text. Returns whether the browser accepted it. */
export function speak(text: string | number | null | undefined, options: SpeakOptions = {}): boolean {
  const speech = engine()
  const words = String(text ?? '')
  if (!words || !speech || !(options.force || isSpeechEnabled())) return false
  try {
    speech.cancel()
    const utterance = new SpeechSynthesisUtterance(words)
    utterance.lang = options.lang ?? 'zh-CN'
    utterance.rate = options.rate ?? (options.soft ? 0.92 : 1)
    utterance.pitch = options.pitch ?? (options.soft ? 1.25 : 1.15)
    utterance.volume = options.volume ?? 1
    const voice = options.female === false ? undefined : preferredVoice(speech.getVoices())
    if (voice) {
      utterance.voice = voice
      utterance.lang = voice.lang || utterance.lang
    }
    speech.speak(utterance)
    return true
  } catch {
    return false
  }
}

/** Makes the browser load its voices. Some browsers do so only after the first call of `getVoices`. */
export function warmVoices(): void {
  try {
    engine()?.getVoices()
  } catch {
    // `speak` then uses the default voice.
  }
}

/**
 * Speaks a silent text. Browsers only let a page speak after it has first spoken during a click or key press,
 * so screens call this while they handle one.
 */
export function unlockSpeech(): void {
  warmVoices()
  try {
    const speech = engine()
    if (!speech) return
    const silence = new SpeechSynthesisUtterance('\u3000')
    silence.volume = 0
    silence.rate = 10
    speech.speak(silence)
  } catch {
    // `speak` returns false if speech doesn't work.
  }
}

/**
 * Calls back at once if voices are loaded, otherwise whenever their list changes. Returns a function that
 * stops this.
 */
export function onVoicesReady(callback: () => void): () => void {
  const speech = engine()
  if (!speech) return () => {}
  if (speech.getVoices().length) {
    callback()
    return () => {}
  }
  const ready = () => callback()
  speech.addEventListener?.('voiceschanged', ready)
  return () => speech.removeEventListener?.('voiceschanged', ready)
}
