/** Chinese keyboards can type digits and letters in full width, which no service finds: "１２Ｘ" gives "12X". */
export const halfWidth = (typed: string): string => typed.normalize('NFKC')

/** People copy their number with blanks, and write its last letter small. */
export const plainCertNo = (typed: string): string => halfWidth(typed).replace(/\s/g, '').toUpperCase()

/** A time of day as people type it (9, 930, 9：30) as "09:30"; empty when it is none. */
export function plainTime(typed: string): string {
  const [, hour, minute, atOnce = ''] = /^(\d\d?)(?:[:：](\d?\d?)|(\d\d))?$/.exec(typed.trim()) ?? []
  if (!hour) return ''
  const time = [hour, minute ?? atOnce].map((part) => part.padStart(2, '0')).join(':')
  return time < '24:00' && time.slice(3) < '60' ? time : ''
}
