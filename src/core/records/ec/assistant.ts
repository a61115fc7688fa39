import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** How the assistant's guide is pictured. */
export const AVATAR_TYPES = { SVG: '内置形象', IMAGE: '图片立绘', VIDEO: '视频形象' } as const
export type AvatarType = keyof typeof AVATAR_TYPES

/** What the office writes of a guide; its pictures go with the upload of a new one. */
export interface AiPersonaWrite {
  personaName: string
  avatarType: AvatarType
  welcomeText: string
  voiceDesc: string
  /** Several in one text; `tagsOf` knows what separates them. */
  tags: string
  status: 0 | 1
}

/** The guide that visitors talk to. Older ones lack fields, or have their type in small letters. */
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
  /** None for the first question of a conversation. */
  sessionId?: string
}

export interface AiChatReply {
  sessionId?: string
  answer?: string
  /** Other words for the answer, which some models use. */
  reply?: string
  content?: string
  /** What the answer draws on: a kind, a colon and a detail. */
  hitKnowledge?: string
  card?: AiOrderCard
  /** Questions that may follow. */
  suggestions?: string[]
}

/** A question with its answer, as the office reads it later. */
export interface AiChatLogEntry {
  id: Id
  question?: string
  answer?: string
  intent?: string
  hitKnowledge?: string
  sensitive?: boolean | number
  createTime?: string
}

/** Where knowledge comes from. */
export const KB_SOURCE_TYPES = { DOC: '文档', VIDEO: '视频', TEXT: '文本', FAQ: '问答' } as const
export type KbSourceType = keyof typeof KB_SOURCE_TYPES

export interface KnowledgeEntry {
  id: Id
  /** Its number for people. */
  kbCode: string
  title: string
  category?: string
  sourceType: KbSourceType
  fileSizeText?: string
  /** How often an answer was drawn from it. */
  hitCount?: number
  status: number
  statusText?: string
  createTime?: string
  summary?: string
  /** Where the file lies that it was made of. */
  sourceUrl?: string
  content?: string
}

/** What became of something that the assistant was given to learn. */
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
  /** The most used first. */
  topHit?: Array<{ title: string; hitCount?: number }>
}

export interface KnowledgeHit extends Pick<KnowledgeEntry, 'title' | 'category' | 'summary' | 'content'> {
  score: number
}

export interface KnowledgeSearchResult {
  /** The words into which the question was cut. */
  terms?: string[]
  items?: KnowledgeHit[]
}
