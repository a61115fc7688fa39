import { channels, digitsOf, gradient } from './colours'

/**
 * Makes a colour darker (`amount` from 0 to -1) or lighter (from 0 to 1). A colour that isn't written as six hex digits
 * gives a default green.
 */
export function mixColor(colour: string, amount: number): string {
  const digits = digitsOf(colour)
  if (!digits) return amount > 0 ? '#4aa88a' : '#1f5f4a'
  const target = amount < 0 ? 0 : 255
  const mixed = channels(digits).map((channel) => Math.round((target - channel) * Math.abs(amount) + channel))
  return '#' + mixed.map((channel) => channel.toString(16).padStart(2, '0')).join('')
}

/** A darker version for text, which has enough contrast on a light background of the same colour. */
export const textColourOf = (colour: string) => mixColor(colour, -0.38)

/** The other colours of a skin, calculated from its main colour. */
export const shadesOf = (colour: string, accent: string) => ({
  primaryDark: textColourOf(colour),
  headerBg: gradient(160, `${mixColor(colour, -0.55)} 0%`, `${colour} 62%`, `${mixColor(colour, 0.18)} 100%`),
  bg: gradient(135, `${mixColor(colour, -0.5)} 0%`, `${colour} 50%`, `${accent} 100%`),
})
