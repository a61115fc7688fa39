/** The colours with a meaning. Each has a CSS variable in `tokens.css`, and a light one for backgrounds. */
export type Tone = 'brand' | 'good' | 'warn' | 'bad' | 'info'

/** Sets the CSS variables `--tone` and `--tone-soft` of an element. */
export const toneStyle = (tone: Tone | undefined) =>
  tone && { '--tone': `var(--${tone})`, '--tone-soft': `var(--${tone}-soft)` }
