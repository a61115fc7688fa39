/*
 * Calls that may fail, and the message that the user then gets.
 *
 *     if (await attempt(() => api.disable(id), '停用失败')) reload()
 *
 * `attempt` is for changes that do no harm when they are done twice: after a failure the user just clicks again. For
 * money and new records use `useOnce`, and for loading data `useLoad`. `attempt` shows nothing after success.
 */
import { ApiError, messageOf } from '@/core/http'
import { withClickLock } from './clickGuard'
import { feedback, type FailureTone, type ShowMessage } from './feedback'

/**
 * Returns the message for a failure: that of the service, or `failed` if it sent none. If `failed` ends in a colon,
 * such as "派单失败：", it comes before the service's message. Any other error than an `ApiError` is a fault of the
 * client, and is logged.
 */
export function failureMessage(error: unknown, failed: string): string {
  if (!(error instanceof ApiError)) console.error(error)
  return failed.endsWith('：') ? failed + messageOf(error, '请求失败') : messageOf(error, failed)
}

/**
 * Runs `work`, and shows its failure. Returns the reply as `{ reply }`, which is truthy even if the reply is empty, and
 * undefined after a failure. `how` is the tone of the message, or a function that shows it.
 */
export async function attempt<T>(
  work: () => T | Promise<T>,
  failed: string,
  how: FailureTone | ShowMessage = 'error',
): Promise<{ reply: T } | undefined> {
  try {
    return { reply: await withClickLock(work) }
  } catch (error) {
    const sentence = failureMessage(error, failed)
    if (typeof how === 'function') how(sentence, 'error')
    else feedback.showMessage(sentence, how)
    return undefined
  }
}
