import type { VNodeArrayChildren } from 'vue'
import { askInBox, type BoxOptions } from '@/core/ui/box'
import { message } from '@/core/ui/toast'
import { openOverlay } from './overlays'
import type { Voice } from './voice'

export { attempt } from './failure'

/** Asks before something that cannot be undone. Closing the question in any way means no. */
export const confirmed = (question: string, options: Partial<BoxOptions> = {}): Promise<boolean> =>
  answered(question, { title: '请确认', confirmButtonText: '确定', cancelButtonText: '取消', ...options })

/** Says something that must not fade away before it was read. */
export const inform = (
  content: string | VNodeArrayChildren,
  options: Partial<BoxOptions> = {},
): Promise<boolean> =>
  answered(content, { title: '提示', confirmButtonText: '知道了', closeOnClickModal: false, ...options })

async function answered(content: string | VNodeArrayChildren, options: BoxOptions): Promise<boolean> {
  const box = askInBox(content, options)
  const closed = openOverlay(box.close)
  const answer = await box.answer
  closed()
  return answer
}

export const consoleVoice: Voice = {
  /** Several calls that fail for one reason, such as a lost line, show one message. */
  tell: (sentence, tone) => void message({ message: sentence, type: tone, grouping: true }),
  tellsLoads: true,
  inform,
  ask: (text, { title, yes, no = '取消' }) =>
    confirmed(text, { title, confirmButtonText: yes, cancelButtonText: no, autofocus: false }),
}
