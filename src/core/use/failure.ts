import { ApiError, messageOf } from '@/core/http'
import { holdPressed } from './press'
import { voice, type FailureTone, type Tell } from './voice'

/**
 * The sentence to show for a failure: its own, else `failed`. One that ends in a colon, "派单失败：", stands
 * before it. What no service refused is our own fault and is logged as well.
 */
export function failureSentence(error: unknown, failed: string): string {
  if (!(error instanceof ApiError)) console.error(error)
  return failed.endsWith('：') ? failed + messageOf(error, '请求失败') : messageOf(error, failed)
}

/**
 * Runs a call and shows its failure: `if (await attempt(() => api.remove(id), '删除失败')) reload()`.
 * The result is true in a condition exactly when the call went through, whatever it replied; the reply
 * itself is its `reply`. `how` is the tone of the message, or another way of telling.
 */
export async function attempt<T>(
  work: () => T | Promise<T>,
  failed: string,
  how: FailureTone | Tell = 'error',
): Promise<{ reply: T } | undefined> {
  try {
    return { reply: await holdPressed(work) }
  } catch (error) {
    const sentence = failureSentence(error, failed)
    if (typeof how === 'function') how(sentence, 'error')
    else voice.tell(sentence, how)
    return undefined
  }
}
