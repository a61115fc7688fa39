import { attemptWith } from '@/core/use/failure'
import { toast } from './toast'

/**
 * Runs a call and shows its failure: `if (await attempt(() => api.remove(id), '删除失败')) reload()`.
 * The reply, when it matters, is `reply` of the result.
 */
export const attempt = attemptWith(toast)
