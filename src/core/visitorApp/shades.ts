import { channels, digitsOf, gradient } from './colours'

/** Moves a colour towards black (amount down to -1) or white (up to 1). */
export function mixColor(colour: string, amount: number): string {
  const digits = digitsOf(colour)
  if (!digits) return amount > 0 ? '#4aa88a' : '#1f5f4a'
  const target = amount < 0 ? 0 : 255
  const mixed = channels(digits).map((channel) => Math.round((target - channel) * Math.abs(amount) + channel))
  return '#' + mixed.map((channel) => channel.toString(16).padStart(2, '0')).join('')
}

/** A colour for words: on its own tint, most would be too faint. */
export const inkOf = (colour: string) => mixColor(colour, -0.38)

/** What belongs to a main colour, so that words and grounds of the visitor app go with it. */
export const shadesOf = (colour: string, accent: string) => ({
  primaryDark: inkOf(colour),
  headerBg: gradient(160, `${mixColor(colour, -0.55)} 0%`, `${colour} 62%`, `${mixColor(colour, 0.18)} 100%`),
  bg: gradient(135, `${mixColor(colour, -0.5)} 0%`, `${colour} 50%`, `${accent} 100%`),
})
