const MIN_SECONDS = 12
const SECONDS_PER_CHARACTER = 0.55

/** How long the welcome texts need to move through the strip once. */
export const marqueeSeconds = (text: string): number =>
  Math.max(MIN_SECONDS, Math.round(SECONDS_PER_CHARACTER * text.length))
