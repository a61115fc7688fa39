export const gradient = (degrees: number, ...stops: string[]) =>
  `linear-gradient(${degrees}deg, ${stops.join(', ')})`

/** Behind the strip at the top of the visitor app, in its default skin. */
export const DEFAULT_HEADER = gradient(160, '#123E31 0%', '#2E8B6F 62%', '#3FA981 100%')

/** The six digits of a colour, when it has exactly these. */
export const digitsOf = (colour: string | undefined) => /^\s*#?([\da-f]{6})\s*$/i.exec(colour ?? '')?.[1]

export const channels = (digits: string) =>
  [0, 2, 4].map((start) => parseInt(digits.slice(start, start + 2), 16))
