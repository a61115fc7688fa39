const SHORT = 60

/** The introduction in one line, for the head of the page. */
export function shortIntro(intro = ''): string {
  const letters = [...intro.replace(/\s+/g, ' ').trim()]
  return letters.length > SHORT ? `${letters.slice(0, SHORT).join('')}…` : letters.join('')
}

/** The office's field suggests these words, so that some write them and some don't. */
export const validityText = (until: string): string => `有效期至 ${until.replace(/^\s*有效期至[\s:：]*/, '')}`
