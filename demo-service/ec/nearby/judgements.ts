/*
 * Decides whether a text may be shown, and keeps a record wherever a listed word was found.
 * auditContent() asks hitsIn() for such words: without one the text passes and leaves no record.
 * Otherwise it reuses the record of the same text or adds a new one, which is blocked at once or
 * waits for the office. outcomeOf() reduces a record to one status for the callers.
 */
import type { AUDIT_BIZ_TYPES, AuditStatus, ContentAuditItem } from '../../../src/core/records/ec/nearby'
import { records, type Scope } from '../../core/world'
import { hitsIn } from './wordBook'

const HOUR_MS = 3_600_000

export const isWaiting = ({ auditStatus }: ContentAuditItem): boolean => auditStatus === 'PENDING'

/** All texts that matched a word, with the decision about each. Entries are never removed. */
export const judgements = records<ContentAuditItem>(
  'id',
  (scope) => [
    {
      refName: '海边大力士',
      bizType: 'NICKNAME',
      contentText: '废物利用大师',
      hitWords: ['废物'],
      hitCategory: 'ABUSE',
      level: 'REVIEW',
      createTime: scope.time(-50 * HOUR_MS),
      auditStatus: 'RESOLVED',
      action: 'PASSED',
    },
    {
      refName: '海藻养生膏',
      bizType: 'PRODUCT',
      contentText: '祖传海藻膏，包治百病。',
      hitWords: ['包治百病'],
      hitCategory: 'OTHER',
      level: 'REVIEW',
      createTime: scope.time(-5 * HOUR_MS),
      auditStatus: 'PENDING',
    },
  ],
  '复核记录不存在',
)

interface Content {
  bizType: keyof typeof AUDIT_BIZ_TYPES
  refName: string
  texts: string[]
}

export function outcomeOf(item: ContentAuditItem): AuditStatus {
  if (isWaiting(item)) return 'PENDING'
  // Anything resolved without the action PASSED counts as blocked, even if the action is missing.
  return item.action === 'PASSED' ? 'PASSED' : 'BLOCKED'
}

/** Passes or blocks a text, or leaves it to the office. The same text always gets the same decision. */
export function auditContent(
  scope: Scope,
  { bizType, refName, texts }: Content,
  createTime: string,
): AuditStatus {
  const hits = hitsIn(scope, texts)
  // hitsIn() puts blocking words first, so the first hit sets the level for the whole content.
  const [worst] = hits
  if (!worst) return 'PASSED'
  const contentText = texts.join('；')
  // The level belongs to the comparison: a text passed at REVIEW is judged anew once a BLOCK word
  // matches it.
  const isSame = (one: ContentAuditItem) =>
    one.bizType === bizType && one.contentText === contentText && one.level === worst.level
  const [earlierItem] = judgements(scope).where(isSame)
  if (earlierItem) return outcomeOf(earlierItem)
  const item = judgements(scope).add({
    bizType,
    refName,
    contentText,
    createTime,
    level: worst.level,
    hitCategory: worst.category,
    hitWords: hits.map(({ word }) => word),
    ...(worst.level === 'BLOCK'
      ? { auditStatus: 'RESOLVED', action: 'BLOCKED' }
      : { auditStatus: 'PENDING' }),
  })
  return outcomeOf(item)
}
