import { citiesOf, provinceNames } from './regions'

export interface AddressParts {
  /** A short name of the region table, such as 浙江. */
  province: string
  /** The full name of one of its cities, such as 杭州市. */
  city: string
  district: string
  town: string
  detail: string
}

const PROVINCE_SUFFIX = /^(省|市|自治区|特别行政区|壮族自治区|回族自治区|维吾尔自治区)/
const CITY_SUFFIX = /(市|地区|自治州|特别行政区|林区)$/
/** The first of these that stands near the front decides, not the one that stands first. */
const DISTRICT_MARKS = ['自治县', '自治旗', '林区', '新区', '区', '县', '市']
const TOWN_MARKS = ['街道办事处', '苏木', '民族乡', '镇', '乡', '街道']
/** A mark further back belongs to the rest of the address. */
const LONGEST_NAME = 12

export const emptyAddress = (): AddressParts => ({
  province: '',
  city: '',
  district: '',
  town: '',
  detail: '',
})

/** Splits an address text; what can't be told apart stays whole in `detail`. */
export function parseAddress(text: string | null | undefined): AddressParts {
  const parts = emptyAddress()
  let rest = (text ?? '').trim()

  parts.province = provinceNames().find((name) => rest.startsWith(name)) ?? ''
  rest = rest.slice(parts.province.length)
  if (parts.province) rest = rest.replace(PROVINCE_SUFFIX, '').trimStart()

  for (const city of citiesOf(parts.province)) {
    const written = [city, city.replace(CITY_SUFFIX, '')].find((name) => rest.startsWith(name))
    if (!written) continue
    parts.city = city
    rest = rest.slice(written.length).trimStart()
    break
  }

  ;[parts.district, rest] = cutAfterMark(rest, DISTRICT_MARKS)
  ;[parts.town, parts.detail] = cutAfterMark(rest, TOWN_MARKS)
  return parts
}

function cutAfterMark(text: string, marks: string[]): [name: string, rest: string] {
  for (const mark of marks) {
    const place = text.indexOf(mark)
    if (place < 1 || place > LONGEST_NAME) continue
    const end = place + mark.length
    return [text.slice(0, end).trim(), text.slice(end).trim()]
  }
  return ['', text]
}

export const joinAddress = ({ province, city, district, town, detail }: Partial<AddressParts>): string =>
  [province, city, district, town, detail].filter((part) => part?.trim()).join('')
