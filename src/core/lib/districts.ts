/* Kept apart from the region table, which is too large for visitors' phones. */

/**
 * Endings of district names, tried in this order. An earlier one in this list wins, even where another one
 * comes first in the text.
 */
export const DISTRICT_MARKS = ['自治县', '自治旗', '林区', '新区', '区', '县', '市']
export const TOWN_MARKS = ['街道办事处', '苏木', '民族乡', '镇', '乡', '街道']
/** An ending found later in the text belongs to the rest of the address. */
const LONGEST_NAME = 12

export function cutAfterMark(text: string, marks: string[]): [name: string, rest: string] {
  for (const mark of marks) {
    const position = text.indexOf(mark)
    if (position < 1 || position > LONGEST_NAME) continue
    const end = position + mark.length
    return [text.slice(0, end).trim(), text.slice(end).trim()]
  }
  return ['', text]
}

/**
 * A district's name ends at the first 区, 县, 市 or 旗; in short names with two of them, at the second: 红旗区, 津市市.
 */
const DISTRICT = /^(?:.[县市旗][区县市]|.+?[区县市旗])/

/**
 * Splits a text that holds district and town, as visitor profiles have it. Joined, both give the text again.
 */
export function splitDistrict(text: string): { district: string; town: string } {
  const [district] = DISTRICT.exec(text) ?? []
  if (district) return { district, town: text.slice(district.length) }
  const isTown = cutAfterMark(text, TOWN_MARKS)[0] === text
  return isTown ? { district: '', town: text } : { district: text, town: '' }
}
