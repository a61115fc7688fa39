/** Chinese keyboards can type digits and letters in full width, which no service finds: "１２Ｘ" gives "12X". */
export const halfWidth = (typed: string): string => typed.normalize('NFKC')

/** Numbers are read out and copied in groups, with blanks between them. */
export const plainNumber = (typed: string): string => halfWidth(typed).replace(/\s/g, '')

/** People write the last letter of their ID number small. */
export const plainCertNo = (typed: string): string => plainNumber(typed).toUpperCase()

/** The entries of a list that was typed as one text, with any of the usual separators. */
export const entriesIn = (typed: string | null | undefined): string[] =>
  (typed ?? '')
    .split(/[,，、;；|]/)
    .map((entry) => entry.trim())
    .filter(Boolean)

/** A time of day as people type it (9, 930, 9：30) as "09:30"; empty when it is none. */
export function plainTime(typed: string): string {
  const [, hour, minute, atOnce = ''] = /^(\d\d?)(?:[:：](\d?\d?)|(\d\d))?$/.exec(typed.trim()) ?? []
  if (!hour) return ''
  const time = [hour, minute ?? atOnce].map((part) => part.padStart(2, '0')).join(':')
  return time < '24:00' && time.slice(3) < '60' ? time : ''
}
