import type { SensitiveWord } from '../../../src/core/records/ec/nearby'
import { records, type Place } from '../../core/world'

export interface Word extends SensitiveWord {
  id: number
}

type Line = [word: string, category: Word['category'], level: Word['level'], remark?: string]

const LINES: Line[] = [
  ['博彩', 'GAMBLE', 'BLOCK'],
  ['赌场', 'GAMBLE', 'BLOCK'],
  ['麻将', 'GAMBLE', 'REVIEW', '可能是正规棋牌室，看语境'],
  ['色情', 'PORN', 'BLOCK'],
  ['按摩', 'PORN', 'REVIEW', '正规足疗、推拿可以放行'],
  ['毒品', 'DRUG', 'BLOCK'],
  ['枪支', 'VIOLENCE', 'BLOCK'],
  ['废物', 'ABUSE', 'REVIEW'],
  ['包治百病', 'OTHER', 'REVIEW', '夸大功效'],
]

export const words = records<Word>(
  'id',
  () =>
    LINES.map(([word, category, level, remark = '']) => ({
      ...{ word, category, level, remark },
      matchType: 'CONTAIN',
      status: 1,
    })),
  '该词不存在或已删除',
)

/** Letters of full and half width, large and small, are the same. */
const plain = (text: string) => text.normalize('NFKC').trim().toLowerCase()

/** The words in force that texts hit, those that block first. */
export function hitsIn(place: Place, texts: string[]): Word[] {
  const given = texts.map(plain)
  return words(place)
    .where(({ status, matchType, word }) => {
      const wanted = plain(word)
      return (
        !!status && given.some((text) => (matchType === 'EXACT' ? text === wanted : text.includes(wanted)))
      )
    })
    .sort((a, b) => Number(b.level === 'BLOCK') - Number(a.level === 'BLOCK'))
}
