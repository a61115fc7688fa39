import type { SpeakOptions } from '@/core/lib/speech'

/** Speech rate and pitch for some groups of visitors, by words in the ticket type. The first match is used. */
const VOICE_PROFILES = [
  { words: /儿童|亲子|学生/, rate: 0.85, pitch: 1.5 },
  { words: /老人|长者|优待|敬老|军人|残疾/, rate: 0.78, pitch: 1.05 },
  { words: /年卡|会员|次卡/, rate: 0.95, pitch: 1.2 },
]
const DEFAULT_VOICE = { rate: 1, pitch: 1.15 }

export function voiceFor(ticketType: string): SpeakOptions {
  const { rate, pitch } = VOICE_PROFILES.find(({ words }) => words.test(ticketType)) ?? DEFAULT_VOICE
  return { soft: true, rate, pitch }
}
