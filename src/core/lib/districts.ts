/* District and town apart from the table of regions, which is large for a phone. */

/** The first of these that stands near the front decides, not the one that stands first. */
export const DISTRICT_MARKS = ['自治县', '自治旗', '林区', '新区', '区', '县', '市']
export const TOWN_MARKS = ['街道办事处', '苏木', '民族乡', '镇', '乡', '街道']
/** A mark further back belongs to the rest of the address. */
const LONGEST_NAME = 12

export function cutAfterMark(text: string, marks: string[]): [name: string, rest: string] {
  for (const mark of marks) {
    const place = text.indexOf(mark)
    if (place < 1 || place > LONGEST_NAME) continue
    const end = place + mark.length
    return [text.slice(0, end).trim(), text.slice(end).trim()]
  }
  return ['', text]
}

/** The first mark ends the name, except in short ones that have two, such as 红旗区 and 津市市. */
const DISTRICT = /^(?:.[县市旗][区县市]|.+?[区县市旗])/

/** Some records keep district and town in one text; joined again, it is the same. */
export function splitDistrict(text: string): { district: string; town: string } {
  const [district] = DISTRICT.exec(text) ?? []
  if (district) return { district, town: text.slice(district.length) }
  const isTown = cutAfterMark(text, TOWN_MARKS)[0] === text
  return isTown ? { district: '', town: text } : { district: text, town: '' }
}
