import { cutAfterMark, DISTRICT_MARKS, TOWN_MARKS } from './districts'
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

export const joinAddress = ({ province, city, district, town, detail }: Partial<AddressParts>): string =>
  [province, city, district, town, detail].filter((part) => part?.trim()).join('')
