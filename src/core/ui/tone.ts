/** Colour with a meaning: each name has its variable and a soft ground in `tokens.css`. */
export type Tone = 'brand' | 'good' | 'warn' | 'bad' | 'info'

/** Hands a tone to the styles of a component, as `--tone` and `--tone-soft`. */
export const toneStyle = (tone: Tone | undefined) =>
  tone && { '--tone': `var(--${tone})`, '--tone-soft': `var(--${tone}-soft)` }
