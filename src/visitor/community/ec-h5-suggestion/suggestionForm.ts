/*
 * Supplies an empty suggestion form, finds the first required text that is blank, and builds the
 * trimmed record to send.
 */
import type { SuggestionWrite } from '@/core/records/ec/visitors'
import type { Problems } from '@/visitor/ui'

export const emptyForm = (): Required<SuggestionWrite> => ({
  type: 'SUGGEST',
  title: '',
  content: '',
  contact: '',
})

export function problemOf({ title, content }: SuggestionWrite): Problems | undefined {
  if (!title.trim()) return { title: '请输入标题' }
  if (!content.trim()) return { content: '请输入内容' }
}

/**
 * A missing or blank contact becomes undefined rather than an empty string.
 */
export const writeOf = ({ type, title, content, contact }: SuggestionWrite): SuggestionWrite => ({
  type,
  title: title.trim(),
  content: content.trim(),
  contact: contact?.trim() || undefined,
})
