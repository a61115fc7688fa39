import type { Feedback } from '@/core/use/feedback'
import { message } from './message'

/** Loaded separately: dialogs need a large part of Element Plus, and the login page works without them. */
export const loadDialogs = () => import('./actions')

export const consoleFeedback: Feedback = {
  showMessage(sentence, tone) {
    // `grouping`: when several calls fail for the same reason, such as a lost connection, one message appears.
    message({ message: sentence, type: tone, grouping: true })
  },
  showsLoadFailures: true,
  showNotice: async (text, options) => (await loadDialogs()).showNotice(text, options),
  ask: async (text, { title, yes, no = '取消', cautious }) =>
    (await loadDialogs()).confirmed(text, {
      title,
      confirmButtonText: yes,
      cancelButtonText: no,
      cautious,
      autofocus: !!cautious,
    }),
}
