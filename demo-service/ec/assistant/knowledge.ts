/*
 * Lets staff with the right ec:ai:manage feed, list, delete and test the assistant's knowledge,
 * and see figures about it. Documents, videos and plain text differ only in how they are read:
 * each passes a readEntry callback to feed, which stores the entry, counts the model use and
 * writes the log. Keywords are derived from the entries on each call, so a new entry can be found
 * at once, without a rebuild.
 */
import { fileSize } from '../../../src/core/lib/fileSize'
import { withoutEmptyFields } from '../../../src/core/lib/query'
import type {
  KbSourceType,
  KnowledgeEntry,
  KnowledgeModelOverview,
  KnowledgeSearchResult,
} from '../../../src/core/records/ec/assistant'
import { recordModelUse, tokensOf } from '../../cloud/tokenLedger'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { deleteFile, saveFile, textIn } from '../../core/files'
import { groupBy } from '../../core/groups'
import { untrimmedText, optional, withMessage, text, integer } from '../../core/input'
import { pageOf, removeFrom } from '../../core/lists'
import { Refusal, refuse } from '../../core/refusal'
import { perScope, type Scope } from '../../core/world'
import { hitsOf } from './chatLog'
import { feeds, keywordsOf, knowledge, search, type Knowledge } from './knowledgeBook'
import { LEARNED } from './knowledgeSeeds'

const MAX_TEXT_LENGTH = 50_000
const MAX_VIDEO_MB = 100
const TOP_HITS = 10

/**
 * The id is padded to five digits, so 7 gives KB00007; longer ids aren't cut. The hit count is
 * taken from the chat log for each row and isn't stored with the entry.
 */
const entryView = (entry: Knowledge, { scope }: Pick<Call, 'scope'>): KnowledgeEntry => ({
  ...entry,
  kbCode: `KB${String(entry.id).padStart(5, '0')}`,
  hitCount: hitsOf(scope, entry.id),
  statusText: '已生效',
})

/** Adds an entry to the knowledge base. The log gets a line in any case, also after a failure. */
async function feed(
  call: Call,
  feedType: KbSourceType,
  source: { name: string; size: number },
  readEntry: () => Promise<Partial<Knowledge>> | Partial<Knowledge>,
): Promise<void> {
  // Starts before the entry is read, so costMs includes saving the file and extracting its text.
  const started = performance.now()
  const log = (outcome: typeof LEARNED) =>
    feeds(call).add({
      ...outcome,
      fileName: source.name,
      feedType,
      fileSizeText: fileSize(source.size),
      costMs: Math.round(performance.now() - started),
      createTime: call.scope.time(),
    })
  try {
    // Reading happens inside the try so that a refused field or file gets its line in the log.
    // Videos bring no content, hence the defaults.
    const { title, summary = '', content = '', ...rest } = await readEntry()
    const tokens = tokensOf(summary, content)
    // Comes after reading, so a refused upload counts no tokens.
    recordModelUse(call, { module: 'ASSISTANT', scene: '知识投喂', engine: 'LOCAL', tokens })
    knowledge(call).add({
      ...rest,
      title,
      summary,
      content,
      sourceType: feedType,
      status: 1,
      fileSizeText: fileSize(source.size),
      createTime: call.scope.time(),
    })
    log(LEARNED)
  } catch (error) {
    // Only a Refusal gets a failure line with its message; other errors are passed on without one.
    if (error instanceof Refusal)
      log({ successCount: 0, failCount: 1, status: 2, statusText: '失败', message: error.message })
    // Thrown again so that the request fails as well, instead of looking like a success.
    throw error
  }
}

const entryFields = {
  title: optional(withMessage('标题最多 100 字', text(100))),
  category: optional(withMessage('分类最多 20 字', text(20))),
  tags: optional(withMessage('标签最多 200 字', text(200))),
  summary: optional(withMessage('摘要最多 1000 字', text(1000))),
}

/**
 * The outer call fixes the type for the route table, the inner one handles the request.
 */
const feedFile = (feedType: 'DOC' | 'VIDEO') => (call: Call) => {
  const file = call.form.get('file')
  // Checked before feed, which needs the file's name and size for the log. A request without a
  // file therefore leaves no line there.
  if (!(file instanceof File)) return refuse('请选择要投喂的文件')
  return feed(call, feedType, file, async () => {
    // The file name serves as title unless the form gives one. Empty fields are dropped first, or
    // an empty title would replace the name.
    const fields = { title: file.name, ...withoutEmptyFields(call.read(entryFields)) }
    // Nothing is read from a video itself: it can be found only by its title, tags, category and
    // summary.
    if (feedType === 'VIDEO') {
      const { url } = await saveFile(call, ['video'], { maxMb: MAX_VIDEO_MB })
      return { ...fields, sourceUrl: url }
    }
    const { url } = await saveFile(call, ['document', 'text'])
    const content = textIn(call, url)?.trim()
    if (!content) {
      // The file had to be saved before its text could be read. It is deleted before refuse, which
      // throws and ends the function.
      deleteFile(call, url)
      refuse('读不出文件里的文字，请另存为 UTF-8 编码的 txt 或 md 后再投喂')
    }
    return { ...fields, sourceUrl: url, content }
  })
}

function feedText(call: Call) {
  const { title, content } = call.read({
    title: optional(withMessage('标题最多 100 字', text(100))),
    content: withMessage(`请填写正文内容，最多 ${MAX_TEXT_LENGTH} 字`, untrimmedText(1, MAX_TEXT_LENGTH)),
  })
  // The reader accepts text that is only whitespace, so that case is refused here.
  const body = content.trim() || refuse('请填写正文内容')
  // Cut from the trimmed text, so leading blank lines don't use up the 20 characters.
  const name = title?.trim() || body.slice(0, 20)
  // The size is in UTF-8 bytes, as for files: 今日停航 has 4 characters but 12 bytes. The content is
  // stored untrimmed.
  return feed(call, 'TEXT', { name, size: Buffer.byteLength(content) }, () => ({ title: name, content }))
}

function searchTest({ scope, read }: Call): KnowledgeSearchResult {
  const { query, limit } = read({ query: withMessage('请输入测试问题', text(2000)), limit: integer(1, 50) })
  // No minimum score applies here, so weak matches that the chat would pass over are listed too.
  const { terms, hits } = search(scope, query)
  const items = hits.slice(0, limit).map(({ entry, score }) => ({
    score,
    title: entry.title,
    category: entry.category,
    summary: entry.summary,
    content: entry.content,
  }))
  return { terms, items }
}

/** The last build of the index. Until the first one, the page shows the time of the last feed instead. */
const builds = perScope(() => ({ version: 1, lastBuildTime: '', buildMs: 0 }))

function rebuild({ scope }: Call) {
  const started = performance.now()
  // Counted between the two clock readings, so buildMs is the time that collecting the keywords
  // takes.
  const words = keywordsOf(scope).size
  const build = builds(scope)
  build.version += 1
  build.lastBuildTime = scope.time()
  build.buildMs = Math.round(performance.now() - started)
  return { tip: `索引已重建，共 ${words} 个关键词` }
}

function overview({ scope }: Call): KnowledgeModelOverview {
  const entries = knowledge(scope).all()
  const count = (type: KbSourceType) => entries.filter(({ sourceType }) => sourceType === type).length
  // New lines are added at the end, so the last one is the newest; with an empty log this is
  // undefined.
  const lastFeedTime = feeds(scope).all().at(-1)?.createTime
  // Split off so that the spread brings in only version and buildMs, and the fallback below
  // settles the time.
  const { lastBuildTime, ...build } = builds(scope)
  return {
    modelName: '景区知识检索',
    modelCode: 'kb-keyword',
    algorithmText: '关键词倒排',
    ...build,
    lastFeedTime,
    lastBuildTime: lastBuildTime || lastFeedTime,
    entryCount: entries.length,
    keywordCount: keywordsOf(scope).size,
    docCount: count('DOC'),
    videoCount: count('VIDEO'),
    textCount: count('TEXT'),
    categories: [...groupBy(entries, ({ category }) => category)]
      .map(([category, rows]) => ({ category, count: rows.length }))
      .sort((a, b) => b.count - a.count),
    topHit: mostUsed(scope, entries),
  }
}

/**
 * Entries that were never used are left out, so the list can be shorter than TOP_HITS or empty.
 * Each entry takes a pass through the whole chat log.
 */
const mostUsed = (scope: Scope, entries: Knowledge[]) =>
  entries
    .map(({ id, title }) => ({ title, hitCount: hitsOf(scope, id) }))
    .filter(({ hitCount }) => hitCount > 0)
    .sort((a, b) => b.hitCount - a.hitCount)
    .slice(0, TOP_HITS)

export const knowledgeArea: Area = allow('ec:ai:manage', {
  'GET /api/v1/ec/ai/knowledge/list': pageOf(knowledge, {
    search: ['title', 'summary', 'content'],
    filterBy: ['category'],
    view: entryView,
  }),
  'DELETE /api/v1/ec/ai/knowledge/{id}': removeFrom(knowledge),
  'POST /api/v1/ec/ai/knowledge/feed/doc': feedFile('DOC'),
  'POST /api/v1/ec/ai/knowledge/feed/video': feedFile('VIDEO'),
  'POST /api/v1/ec/ai/knowledge/feed/text': feedText,
  'GET /api/v1/ec/ai/knowledge/feed/list': pageOf(feeds),
  'GET /api/v1/ec/ai/knowledge/search': searchTest,
  'GET /api/v1/ec/ai/model/overview': overview,
  'POST /api/v1/ec/ai/model/rebuild': rebuild,
})
