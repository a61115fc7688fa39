export const gradient = (degrees: number, ...stops: string[]) =>
  `linear-gradient(${degrees}deg, ${stops.join(', ')})`

/** The background at the top of the visitor app, in the default skin. */
export const DEFAULT_HEADER = gradient(160, '#123E31 0%', '#2E8B6F 62%', '#3FA981 100%')

/** The hex digits of a colour such as "#123E31". Undefined for any other format. */
export const digitsOf = (colour: string | undefined) => /^\s*#?([\da-f]{6})\s*$/i.exec(colour ?? '')?.[1]

/** Red, green and blue, from 0 to 255. */
export const channels = (digits: string) =>
  [0, 2, 4].map((start) => parseInt(digits.slice(start, start + 2), 16))
