import { cutAfterMark, DISTRICT_MARKS, TOWN_MARKS } from './districts'
import { citiesOf, provinceNames } from './regions'

export interface AddressParts {
  /** Short name from the region table, like "浙江". */
  province: string
  /** Full name of a city of that province, like "杭州市". */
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

/** Splits an address into its parts. What isn't recognised stays in `detail`. */
export function parseAddress(text: string | null | undefined): AddressParts {
  let rest = (text ?? '').trim()

  const province = provinceNames().find((name) => rest.startsWith(name)) ?? ''
  rest = rest.slice(province.length)
  if (province) rest = rest.replace(PROVINCE_SUFFIX, '').trimStart()

  let city = ''
  for (const fullName of citiesOf(province)) {
    const writtenName = [fullName, fullName.replace(CITY_SUFFIX, '')].find((name) => rest.startsWith(name))
    if (!writtenName) continue
    city = fullName
    rest = rest.slice(writtenName.length).trimStart()
    break
  }

  const [district, afterDistrict] = cutAfterMark(rest, DISTRICT_MARKS)
  const [town, detail] = cutAfterMark(afterDistrict, TOWN_MARKS)
  return { province, city, district, town, detail }
}

export const joinAddress = ({ province, city, district, town, detail }: Partial<AddressParts>): string =>
  [province, city, district, town, detail].filter((part) => part?.trim()).join('')
