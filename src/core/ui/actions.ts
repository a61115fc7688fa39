import type { VNodeArrayChildren } from 'vue'
import { openOverlay } from '@/core/use/overlays'
import { askInBox, type BoxOptions } from './box'

export { attempt } from '@/core/use/failure'

/** Asks before something that cannot be undone. Closing the question in any way means no. */
export const confirmed = (question: string, options: Partial<BoxOptions> = {}): Promise<boolean> =>
  answered(question, { title: '请确认', confirmButtonText: '确定', cancelButtonText: '取消', ...options })

/**
 * Says something that must not fade away before it was read. It mostly comes after a call, when an impatient Enter
 * would close it unread, and the next one save something else: Escape closes it.
 */
export const inform = (
  content: string | VNodeArrayChildren,
  options: Partial<BoxOptions> = {},
): Promise<boolean> =>
  answered(content, {
    title: '提示',
    confirmButtonText: '知道了',
    closeOnClickModal: false,
    autofocus: false,
    ...options,
  })

async function answered(content: string | VNodeArrayChildren, options: BoxOptions): Promise<boolean> {
  const box = askInBox(content, options)
  const closed = openOverlay(box.close)
  const answer = await box.answer
  closed()
  return answer
}
