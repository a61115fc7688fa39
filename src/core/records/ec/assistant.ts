import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** How the assistant is shown. */
export const AVATAR_TYPES = { SVG: '内置形象', IMAGE: '图片立绘', VIDEO: '视频形象' } as const
export type AvatarType = keyof typeof AVATAR_TYPES

/** The assistant's persona, as the office edits it. Pictures can only be uploaded with a new one. */
export interface AiPersonaWrite {
  personaName: string
  avatarType: AvatarType
  welcomeText: string
  voiceDesc: string
  /** Several tags in one text. `tagsOf` splits them. */
  tags: string
  status: 0 | 1
}

/** The persona that visitors talk to. Older ones lack fields, or have `avatarType` in lower case. */
export interface AiPersona extends Partial<Omit<AiPersonaWrite, 'avatarType'>> {
  id: Id
  avatarType?: string
  imageUrl?: string
  videoUrl?: string
  videoCoverUrl?: string
  isDefault?: boolean | number
}

export interface AiOrderCard {
  orderNo?: string
  statusDesc?: string
  productType?: string
  payAmountYuan?: Yuan | string
}

export interface AiChatRequest {
  message: string
  /** Missing for the first question of a conversation. */
  sessionId?: string
}

export interface AiChatReply {
  sessionId?: string
  answer?: string
  /** Some models send the answer in `reply` or `content`. */
  reply?: string
  content?: string
  /** Source of the answer: a kind, a colon and a detail, like "faq:今日客流". */
  hitKnowledge?: string
  card?: AiOrderCard
  /** Follow-up questions to offer. */
  suggestions?: string[]
}

/** A question with its answer, in the office's log. */
export interface AiChatLogEntry {
  id: Id
  question?: string
  answer?: string
  intent?: string
  hitKnowledge?: string
  sensitive?: boolean | number
  createTime?: string
}

/** What an entry of the knowledge base was made from. */
export const KB_SOURCE_TYPES = { DOC: '文档', VIDEO: '视频', TEXT: '文本', FAQ: '问答' } as const
export type KbSourceType = keyof typeof KB_SOURCE_TYPES

export interface KnowledgeEntry {
  id: Id
  /** The entry's number for users. */
  kbCode: string
  title: string
  category?: string
  sourceType: KbSourceType
  fileSizeText?: string
  /** How often an answer has used it. */
  hitCount?: number
  status: number
  statusText?: string
  createTime?: string
  summary?: string
  /** Address of the original file. */
  sourceUrl?: string
  content?: string
}

/** Result of adding a file or text to the knowledge base. */
export interface KnowledgeFeedRecord {
  id: Id
  fileName: string
  feedType: KbSourceType
  fileSizeText?: string
  successCount?: number
  failCount?: number
  status: number
  statusText?: string
  message?: string
  costMs?: number | null
  createTime?: string
}

export interface KnowledgeModelOverview {
  modelName?: string
  modelCode?: string
  algorithmText?: string
  version?: number
  entryCount?: number
  docCount?: number
  videoCount?: number
  textCount?: number
  keywordCount?: number
  lastFeedTime?: string
  lastBuildTime?: string
  buildMs?: number | null
  categories?: Array<{ category?: string; count?: number }>
  /** The most used entries, best first. */
  topHit?: Array<{ title: string; hitCount?: number }>
}

export interface KnowledgeHit extends Pick<KnowledgeEntry, 'title' | 'category' | 'summary' | 'content'> {
  score: number
}

export interface KnowledgeSearchResult {
  /** Search terms that the service found in the question. */
  terms?: string[]
  items?: KnowledgeHit[]
}
