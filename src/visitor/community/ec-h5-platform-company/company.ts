const INTRO_LENGTH = 60

/** The start of the introduction on one line, for the header of the page. */
export function shortIntro(intro = ''): string {
  const characters = [...intro.replace(/\s+/g, ' ').trim()]
  return characters.length > INTRO_LENGTH
    ? `${characters.slice(0, INTRO_LENGTH).join('')}…`
    : characters.join('')
}

/** Some texts already begin with "有效期至", because the placeholder of the admin form does. */
export const validityText = (until: string): string => `有效期至 ${until.replace(/^\s*有效期至[\s:：]*/, '')}`
