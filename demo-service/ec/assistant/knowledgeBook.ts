import type { KnowledgeEntry, KnowledgeFeedRecord } from '../../../src/core/records/ec/assistant'
import { records, type Scope } from '../../core/world'
import { feedSeeds, knowledgeSeeds } from './knowledgeSeeds'
import { wordsOf } from './words'

export interface Knowledge extends Omit<KnowledgeEntry, 'id' | 'kbCode' | 'hitCount' | 'statusText'> {
  id: number
  tags?: string
}

export const knowledge = records<Knowledge>('id', knowledgeSeeds, '知识条目不存在或已删除')

/** The log of everything that was fed to the assistant, also of failures. */
export const feeds = records<KnowledgeFeedRecord>('id', feedSeeds)

const headOf = ({ title, tags }: Knowledge) => [title, tags].join().toLowerCase()
const bodyOf = ({ category, summary, content }: Knowledge) =>
  [category, summary, content].join().toLowerCase()

/** All words by which an entry can be found. */
export const keywordsOf = (scope: Scope): Set<string> =>
  new Set(
    knowledge(scope)
      .all()
      .flatMap((entry) => wordsOf(`${headOf(entry)}\n${bodyOf(entry)}`)),
  )

/** Words in title or tags count more than others, single characters less or nothing. */
function scoreOf(entry: Knowledge, terms: string[]): number {
  const head = headOf(entry)
  const body = bodyOf(entry)
  return terms.reduce((sum, term) => {
    if (head.includes(term)) return sum + (term.length > 1 ? 3 : 1)
    return sum + (term.length > 1 && body.includes(term) ? 1 : 0)
  }, 0)
}

export interface Hit {
  entry: Knowledge
  score: number
}

/** The entries with words of the question: the best first, and of equal ones the newest. */
export function search(scope: Scope, question: string): { terms: string[]; hits: Hit[] } {
  const terms = wordsOf(question)
  const hits = knowledge(scope)
    .all()
    .reverse()
    .map((entry) => ({ entry, score: scoreOf(entry, terms) }))
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score)
  return { terms, hits }
}
