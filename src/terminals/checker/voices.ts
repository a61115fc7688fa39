import type { SpeakOptions } from '@/core/lib/speech'

/** Who is spoken to in another manner than others, by words of the ticket's type. The first that fits holds. */
const VOICE_PROFILES = [
  { words: /儿童|亲子|学生/, rate: 0.85, pitch: 1.5 },
  { words: /老人|长者|优待|敬老|军人|残疾/, rate: 0.78, pitch: 1.05 },
  { words: /年卡|会员|次卡/, rate: 0.95, pitch: 1.2 },
]
const ORDINARY = { rate: 1, pitch: 1.15 }

export function voiceFor(ticketType: string): SpeakOptions {
  const { rate, pitch } = VOICE_PROFILES.find(({ words }) => words.test(ticketType)) ?? ORDINARY
  return { soft: true, rate, pitch }
}
