import { regionTable } from '../../src/core/lib/regions'

/*
 * The codes that a tenant gets from its name and region. The pinyin order of the language tells the
 * initial: it is that of the last first character that doesn't come after the one asked for.
 */
const LETTERS = 'ABCDEFGHJKLMNOPQRSTWXYZ'
const FIRST_OF_LETTER = [...'阿八嚓哒妸发旮哈讥咔垃妈拏噢妑七呥仨他穵夕丫帀']
const byPinyin = new Intl.Collator('zh-Hans-CN-u-co-pinyin')

function initialOf(character: string): string {
  if (/[a-z\d]/i.test(character)) return character.toUpperCase()
  if (!/\p{Script=Han}/u.test(character)) return ''
  return LETTERS[FIRST_OF_LETTER.findLastIndex((first) => byPinyin.compare(first, character) <= 0)] ?? ''
}

export const initialsOf = (name: string, most = Infinity): string =>
  [...name].map(initialOf).join('').slice(0, most)

/** The official numbers of the provinces, in the order of the region table. */
const PROVINCES = [
  ...[11, 12, 13, 14, 15, 21, 22, 23, 31, 32, 33, 34, 35, 36, 37, 41, 42, 43, 44, 45, 46, 50],
  ...[51, 52, 53, 54, 61, 62, 63, 64, 65, 81, 82, 71],
]

/** "3302": province and city by their numbers; 00 stands for what isn't known. */
export function regionCodeOf(province: string, city: string): string {
  const at = regionTable.findIndex(({ name }) => name === province)
  const cityNumber = (regionTable[at]?.cities.indexOf(city) ?? -1) + 1
  return `${PROVINCES[at] ?? '00'}${String(cityNumber).padStart(2, '0')}`
}

/** What stands for a customer in the names of its databases. */
export const databaseInitials = (openedAs: string): string => initialsOf(openedAs, 6) || 'JQ'

/** "CWYXGJ_MAIN_20260331"; the purpose is MAIN, BAK, or that of a terminal. */
export const databaseNameOf = (openedAs: string, purpose: string, builtOn: string): string =>
  [databaseInitials(openedAs), purpose, builtOn.replaceAll('-', '')].join('_')
