/*
 * Combines the withdrawal statuses with the colours of their tags.
 */
import { WITHDRAW_STATUS } from '@/core/records/ec/settlements'
import { tagsOf } from '@/core/ui/statusTable'

export const WITHDRAW_TAGS = tagsOf(WITHDRAW_STATUS, { 0: 'warning', 1: 'success', 2: 'danger' })
