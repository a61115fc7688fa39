const SHORTEST_S = 12
const S_PER_CHARACTER = 0.55

/** How long the welcome texts take to pass once, so that long ones can be read as well. */
export const cycleSeconds = (text: string): number =>
  Math.max(SHORTEST_S, Math.round(S_PER_CHARACTER * (text.length || 10)))
