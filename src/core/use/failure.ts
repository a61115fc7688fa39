import { ApiError, messageOf } from '@/core/http'
import { holdPressed } from './press'

export type FailureTone = 'error' | 'warning'

/** Shows a sentence in passing. The consoles and the visitor app each have their own way of doing it. */
export type Tell = (sentence: string, tone: FailureTone) => void

/**
 * The sentence to show for a failure: its own, else `failed`. One that ends in a colon, "派单失败：", stands
 * before it. What no service refused is our own fault and is logged as well.
 */
export function failureSentence(error: unknown, failed: string): string {
  if (!(error instanceof ApiError)) console.error(error)
  return failed.endsWith('：') ? failed + messageOf(error, '请求失败') : messageOf(error, failed)
}

/** Makes the `attempt` of a console or of the visitor app; `actions.ts` has the one of the consoles. */
export const attemptWith =
  (tell: Tell) =>
  /**
   * Runs a call and shows its failure. The result is true in a condition exactly when the call went
   * through, whatever it replied; the reply itself is its `reply`.
   */
  async <T>(
    work: () => T | Promise<T>,
    failed: string,
    tone: FailureTone = 'error',
  ): Promise<{ reply: T } | undefined> => {
    try {
      return { reply: await holdPressed(work) }
    } catch (error) {
      tell(failureSentence(error, failed), tone)
      return undefined
    }
  }
