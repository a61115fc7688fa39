/**
 * Converts full-width characters, which Chinese keyboards can type but no service finds: "１２Ｘ" gives "12X".
 */
export const halfWidth = (typed: string): string => typed.normalize('NFKC')

/** Removes the blanks of numbers that were typed or copied in groups: "139 0000 0007" gives "13900000007". */
export const plainNumber = (typed: string): string => halfWidth(typed).replace(/\s/g, '')

/** An ID number with a capital "X" at the end, which users often type as "x". */
export const plainCertNo = (typed: string): string => plainNumber(typed).toUpperCase()

/** Splits a list that was typed as one text, with any of the separators , ， 、 ; ； | */
export const splitList = (typed: string | null | undefined): string[] =>
  (typed ?? '')
    .split(/[,，、;；|]/)
    .map((entry) => entry.trim())
    .filter(Boolean)

/** Reads a typed time of day: "9" gives "09:00", "930" and "9：30" give "09:30". Empty if it isn't valid. */
export function plainTime(typed: string): string {
  const match = /^(\d\d?)(?:[:：](\d?\d?)|(\d\d))?$/.exec(typed.trim())
  const [, hour, minute, minuteWithoutColon = ''] = match ?? []
  if (!hour) return ''
  const time = [hour, minute ?? minuteWithoutColon].map((part) => part.padStart(2, '0')).join(':')
  return time < '24:00' && time.slice(3) < '60' ? time : ''
}
