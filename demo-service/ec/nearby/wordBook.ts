/*
 * Keeps the list of sensitive words and finds those that occur in given texts. Texts and words are
 * normalised in the same way before they are compared, and the sorted result lets a caller take
 * its first entry as the most severe.
 */
import type { SensitiveWord } from '../../../src/core/records/ec/nearby'
import { records, type ScopeOrCall } from '../../core/world'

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
      word,
      category,
      level,
      remark,
      matchType: 'CONTAIN',
      status: 1,
    })),
  '该词不存在或已删除',
)

/** Ignores case, and whether characters have full or half width. */
const normalise = (text: string) => text.normalize('NFKC').trim().toLowerCase()

/** The active words that occur in the texts, blocking ones first. */
export function hitsIn(scopeOrCall: ScopeOrCall, texts: string[]): Word[] {
  const plainTexts = texts.map(normalise)
  return words(scopeOrCall)
    .where(({ status, matchType, word }) => {
      const plainWord = normalise(word)
      // An EXACT word has to equal one whole text, while others may stand anywhere in it. Each
      // text is searched by itself, so a word split between a name and an intro isn't found.
      const isHit = (text: string) => (matchType === 'EXACT' ? text === plainWord : text.includes(plainWord))
      return !!status && plainTexts.some(isHit)
    })
    .sort((a, b) => Number(b.level === 'BLOCK') - Number(a.level === 'BLOCK'))
}
