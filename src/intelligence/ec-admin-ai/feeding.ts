import { ecAiKbApi } from '@/core/api/ec/assistant'
import { everyRow } from '@/core/lib/paging'
import type { KnowledgeEntry } from '@/core/records/ec/assistant'

/** A file that is about to be learned. */
export interface FileFeed {
  kind: 'DOC' | 'VIDEO'
  file: File
}

/** The entries that a feed of this title may have made. A search finds it in their texts as well, so there are many. */
export const entriesLike = (title: string): Promise<KnowledgeEntry[]> =>
  everyRow((page) => ecAiKbApi.knowledgeList({ page, size: 100, keyword: title.trim() }))

/** A file's name without its last ending. */
export const titleOf = ({ name }: File): string => name.replace(/\.[^.]*$/, '')
