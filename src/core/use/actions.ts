import type { ElMessageBoxOptions } from 'element-plus'
import { message, messageBox } from '@/core/ui/message'
import { attemptWith, type Tell } from './failure'

/** Several calls that fail for one reason, such as a lost line, show one message. */
export const tellFailure: Tell = (sentence, tone) =>
  message({ message: sentence, type: tone, grouping: true })

/**
 * Runs a call and shows its failure: `if (await attempt(() => api.remove(id), '删除失败')) reload()`.
 * The reply, when it matters, is `reply` of the result.
 */
export const attempt = attemptWith(tellFailure)

type QuestionOptions = Pick<
  ElMessageBoxOptions,
  'title' | 'confirmButtonText' | 'cancelButtonText' | 'showCancelButton' | 'confirmButtonClass' | 'type'
>

/** Asks before something that cannot be undone. Closing the question in any way means no. */
export function confirmed(question: string, options: QuestionOptions = {}): Promise<boolean> {
  return new Promise((answer) => {
    // The box belongs to no screen: without this it would stay open over the page that "back" leads to.
    const left = () => {
      messageBox.close()
      answer(false)
    }
    window.addEventListener('popstate', left, { once: true })
    messageBox
      .confirm(question, {
        title: '请确认',
        type: 'warning',
        confirmButtonText: '确定',
        cancelButtonText: '取消',
        ...options,
      })
      .then(
        () => answer(true),
        () => answer(false),
      )
      .finally(() => window.removeEventListener('popstate', left))
  })
}
