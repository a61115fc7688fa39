/*
 * Assigns the word categories their tag types, from danger through warning to info.
 */
import { WORD_CATEGORIES } from '@/core/records/ec/nearby'
import { tagsOf } from '@/core/ui/statusTable'

export const WORD_TAGS = tagsOf(WORD_CATEGORIES, {
  PORN: 'danger',
  GAMBLE: 'danger',
  DRUG: 'danger',
  VIOLENCE: 'warning',
  POLITICS: 'danger',
  ABUSE: 'warning',
  OTHER: 'info',
})
