import { regionTable } from '../../src/core/lib/regions'

/*
 * Codes made from a tenant's name and region. To find the pinyin initial of a character, it is compared with the first
 * character of each letter in pinyin order: 澄 comes after 嚓 (C) and before 哒 (D), so its initial is C.
 */
const LETTERS = 'ABCDEFGHJKLMNOPQRSTWXYZ'
const FIRST_OF_LETTER = [...'阿八嚓哒妸发旮哈讥咔垃妈拏噢妑七呥仨他穵夕丫帀']
const byPinyin = new Intl.Collator('zh-Hans-CN-u-co-pinyin')

function initialOf(character: string): string {
  if (/[a-z\d]/i.test(character)) return character.toUpperCase()
  if (!/\p{Script=Han}/u.test(character)) return ''
  return LETTERS[FIRST_OF_LETTER.findLastIndex((first) => byPinyin.compare(first, character) <= 0)] ?? ''
}

export const initialsOf = (name: string, maxLetters = Infinity): string =>
  [...name].map(initialOf).join('').slice(0, maxLetters)

/** The official numbers of the provinces, in the order of the region table. */
const PROVINCES = [
  11, 12, 13, 14, 15, 21, 22, 23, 31, 32, 33, 34, 35, 36, 37, 41, 42, 43, 44, 45, 46, 50, 51, 52, 53, 54, 61,
  62, 63, 64, 65, 81, 82, 71,
]

/** The numbers of province and city, such as "3302". Unknown ones become "00". */
export function regionCodeOf(province: string, city: string): string {
  const at = regionTable.findIndex(({ name }) => name === province)
  const cityNumber = (regionTable[at]?.cities.indexOf(city) ?? -1) + 1
  return `${PROVINCES[at] ?? '00'}${String(cityNumber).padStart(2, '0')}`
}

/** The part of database names that stands for the tenant. */
export const databaseInitials = (openedAs: string): string => initialsOf(openedAs, 6) || 'JQ'

/** A database name, such as "CWYXGJ_MAIN_20260331". The purpose is MAIN, BAK or the name of a terminal. */
export const databaseNameOf = (openedAs: string, purpose: string, builtOn: string): string =>
  [databaseInitials(openedAs), purpose, builtOn.replaceAll('-', '')].join('_')
