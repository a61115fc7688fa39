import { ElMessageBox, type ElMessageBoxOptions } from 'element-plus'
import 'element-plus/es/components/message-box/style/css'
import { h, type VNode, type VNodeArrayChildren } from 'vue'
import { UNSEEN_MS } from '@/core/use/clickGuard'

export interface MessageBoxOptions extends Pick<
  ElMessageBoxOptions,
  'title' | 'confirmButtonText' | 'cancelButtonText' | 'type' | 'closeOnClickModal'
> {
  /**
   * Focuses the main button, so that Enter presses it; true by default. Set it to false for a dialog that opens after a
   * call: a user who presses Enter while waiting would answer it unread.
   */
  autofocus?: boolean
  /** Makes "cancel" the main button. */
  cautious?: boolean
}

/**
 * Opens a message box of Element Plus. Without `cancelButtonText` it has one button. `answer` resolves to true only for
 * the button with `confirmButtonText`. `close` closes this box; Element Plus itself can only close all at once, without
 * an answer.
 */
export function openMessageBox(
  content: string | VNodeArrayChildren,
  { autofocus = true, cautious, confirmButtonText, cancelButtonText, ...options }: MessageBoxOptions,
) {
  let close = () => {}
  let body: VNode | undefined
  // Element Plus always makes its button "confirm" the main one. For a cautious question, the buttons change roles.
  const mainText = cautious ? cancelButtonText : confirmButtonText
  const otherText = cautious ? confirmButtonText : cancelButtonText
  const isConfirmed = (action: unknown) => action === (cautious ? 'cancel' : 'confirm')
  // `isConfirmed` gets both results: Element Plus reports "cancel" and "close" as rejections.
  const answer = ElMessageBox({
    type: 'warning',
    showCancelButton: !!cancelButtonText,
    confirmButtonText: mainText,
    cancelButtonText: otherText,
    distinguishCancelAndClose: true,
    ...options,
    autofocus: false,
    closeOnHashChange: false,
    message: (box) => {
      close = box.close
      body = h(typeof content === 'string' ? 'p' : 'div', content)
      return body
    },
  }).then(isConfirmed, isConfirmed)
  // Delayed: the user may still be pressing a key that was meant for the screen before.
  if (autofocus) setTimeout(() => focusMainButton(body?.el as Element | undefined), UNSEEN_MS)
  return { answer, close: () => close() }
}

/** Does nothing if the user has moved the focus already. */
function focusMainButton(body: Element | undefined): void {
  const dialog = body?.closest('.el-message-box')
  if (dialog !== document.activeElement) return
  dialog?.querySelector<HTMLElement>('.el-message-box__btns button:last-child')?.focus()
}
