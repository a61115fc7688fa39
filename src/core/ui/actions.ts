import type { VNodeArrayChildren } from 'vue'
import { openOverlay } from '@/core/use/overlays'
import { openMessageBox, type MessageBoxOptions } from './messageBox'

export { attempt } from '@/core/use/failure'

/** Asks the user to confirm something. Resolves to false if the dialog is closed in any other way. */
export const confirmed = (question: string, options: Partial<MessageBoxOptions> = {}): Promise<boolean> =>
  showDialog(question, { title: '请确认', confirmButtonText: '确定', cancelButtonText: '取消', ...options })

/**
 * Shows a notice that stays until the user closes it. Enter doesn't close it: the notice mostly follows a call, when
 * users press Enter again because they are still waiting. They would close it unread. Escape and the button close it.
 */
export const showNotice = (
  content: string | VNodeArrayChildren,
  options: Partial<MessageBoxOptions> = {},
): Promise<boolean> =>
  showDialog(content, {
    title: '提示',
    confirmButtonText: '知道了',
    closeOnClickModal: false,
    autofocus: false,
    ...options,
  })

async function showDialog(
  content: string | VNodeArrayChildren,
  options: MessageBoxOptions,
): Promise<boolean> {
  const dialog = openMessageBox(content, options)
  const removeOverlay = openOverlay(dialog.close)
  const answer = await dialog.answer
  removeOverlay()
  return answer
}
