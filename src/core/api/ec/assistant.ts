import { apiPath, ecHttp } from '@/core/http'
import { formOf } from '@/core/http/form'
import type { EcPageQuery, Id } from '@/core/records/common'
import type {
  AiChatLogEntry,
  AiChatReply,
  AiChatRequest,
  AiPersona,
  AiPersonaWrite,
  KnowledgeEntry,
  KnowledgeFeedRecord,
  KnowledgeModelOverview,
  KnowledgeSearchResult,
} from '@/core/records/ec/assistant'

type Tip = { tip?: string } | null

export interface PersonaUpload {
  personaName: string
  /** An `AVATAR_TYPES` code; "SVG" by default. */
  avatarType?: string
  welcomeText?: string
  voiceDesc?: string
  tags?: string
  image?: File | null
  video?: File | null
  cover?: File | null
}

export interface DocumentFeed {
  title?: string
  category?: string
  tags?: string
}

export interface VideoFeed extends DocumentFeed {
  summary?: string
  durationSec?: number | null
}

interface KnowledgeQuery extends EcPageQuery {
  keyword?: string
  category?: string
}

export const ecAiApi = {
  chat: (body: AiChatRequest) =>
    ecHttp.post<AiChatReply | null>('/api/v1/ec/ai/chat', body, { forGuests: true }),
  logs: ecHttp.pageOf<AiChatLogEntry>('/api/v1/ec/ai/logs'),
}

export const ecAiKbApi = {
  currentPersona: () => ecHttp.get<AiPersona | null>('/api/v1/ec/ai/persona/current'),
  personaList: () => ecHttp.list<AiPersona>('/api/v1/ec/ai/persona/list'),
  uploadPersona: ({
    personaName,
    avatarType,
    welcomeText,
    voiceDesc,
    tags,
    image,
    video,
    cover,
  }: PersonaUpload) =>
    ecHttp.post<unknown>(
      '/api/v1/ec/ai/persona/upload',
      formOf({
        personaName,
        avatarType: avatarType || 'SVG',
        welcomeText,
        voiceDesc,
        tags,
        image,
        video,
        cover,
      }),
    ),
  updatePersona: (id: Id, body: AiPersonaWrite) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/ai/persona/${id}`, body),
  setDefaultPersona: (id: Id) => ecHttp.put<Tip>(apiPath`/api/v1/ec/ai/persona/${id}/default`),
  removePersona: (id: Id) => ecHttp.del<Tip>(apiPath`/api/v1/ec/ai/persona/${id}`),
  knowledgeList: ecHttp.pageOf<KnowledgeEntry, KnowledgeQuery>('/api/v1/ec/ai/knowledge/list'),
  saveKnowledge: (body: object) => ecHttp.post<unknown>('/api/v1/ec/ai/knowledge/save', body),
  removeKnowledge: (id: Id) => ecHttp.del<Tip>(apiPath`/api/v1/ec/ai/knowledge/${id}`),
  feedDoc: (file: File, { title, category, tags }: DocumentFeed = {}) =>
    ecHttp.post<Tip>('/api/v1/ec/ai/knowledge/feed/doc', formOf({ file, title, category, tags })),
  feedVideo: (file: File, { title, category, tags, summary, durationSec }: VideoFeed = {}) =>
    ecHttp.post<Tip>(
      '/api/v1/ec/ai/knowledge/feed/video',
      formOf({ file, title, category, tags, summary, durationSec }),
    ),
  feedText: (body: { title: string; content: string }) =>
    ecHttp.post<Tip>('/api/v1/ec/ai/knowledge/feed/text', body),
  feedList: ecHttp.pageOf<KnowledgeFeedRecord>('/api/v1/ec/ai/knowledge/feed/list'),
  modelOverview: () => ecHttp.get<KnowledgeModelOverview | null>('/api/v1/ec/ai/model/overview'),
  rebuild: () => ecHttp.post<Tip>('/api/v1/ec/ai/model/rebuild'),
  searchTest: (query: string, limit = 5) =>
    ecHttp.get<KnowledgeSearchResult | null>('/api/v1/ec/ai/knowledge/search', { query, limit }),
}
