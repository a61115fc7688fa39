import { ecAiKbApi } from '@/core/api/ec/assistant'
import { loadAllRows } from '@/core/lib/paging'
import type { KnowledgeEntry } from '@/core/records/ec/assistant'

/** A file to add to the knowledge base. */
export interface FileFeed {
  kind: 'DOC' | 'VIDEO'
  file: File
}

/** Entries that match a title. The search looks in their content as well, so there may be several pages. */
export const entriesLike = (title: string): Promise<KnowledgeEntry[]> =>
  loadAllRows((page) => ecAiKbApi.knowledgeList({ page, size: 100, keyword: title.trim() }))

/** The file name without its extension: "map.v2.pdf" becomes "map.v2". */
export const titleOf = ({ name }: File): string => name.replace(/\.[^.]*$/, '')
