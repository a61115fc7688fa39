/*
 * Gives each engine that can answer a call its tag colour.
 */
import { LLM_ENGINES } from '@/core/records/llm'
import { tagsOf } from '@/core/ui/statusTable'

export const ENGINE_TAGS = tagsOf(LLM_ENGINES, { LOCAL: 'success', CACHE: 'warning', CLOUD: 'danger' })
