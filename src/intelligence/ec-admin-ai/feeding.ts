import { ecAiKbApi } from '@/core/api/ec/assistant'
import { pageRows } from '@/core/lib/paging'
import type { KnowledgeEntry } from '@/core/records/ec/assistant'

/** A file that is about to be learned. */
export interface FileFeed {
  kind: 'DOC' | 'VIDEO'
  file: File
}

/** The entries that a feed of this title may have made. */
export const entriesLike = async (title: string): Promise<KnowledgeEntry[]> =>
  pageRows(await ecAiKbApi.knowledgeList({ page: 1, size: 100, keyword: title.trim() }))

/** A file's name without its last ending. */
export const titleOf = ({ name }: File): string => name.replace(/\.[^.]*$/, '')
