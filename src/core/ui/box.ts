import { ElMessageBox, type ElMessageBoxOptions } from 'element-plus'
import 'element-plus/es/components/message-box/style/css'
import { h, type VNode, type VNodeArrayChildren } from 'vue'
import { UNSEEN_MS } from '@/core/use/press'

export interface BoxOptions extends Pick<
  ElMessageBoxOptions,
  'title' | 'confirmButtonText' | 'cancelButtonText' | 'type' | 'closeOnClickModal'
> {
  /** Enter answers. Not for what is asked after a call: who presses it while nothing happens has read nothing. */
  autofocus?: boolean
  /** The main button is the one that says no. */
  cautious?: boolean
}

/**
 * Opens a box of the control kit; without `cancelButtonText` it only informs. `answer` is true for the button
 * of `confirmButtonText` alone. The kit can close only all its boxes at once, and then leaves who asked without an answer.
 */
export function askInBox(
  content: string | VNodeArrayChildren,
  { autofocus = true, cautious, confirmButtonText, cancelButtonText, ...options }: BoxOptions,
) {
  let close = () => {}
  let text: VNode | undefined
  const texts = [confirmButtonText, cancelButtonText]
  const [main, other] = cautious ? texts.reverse() : texts
  const isYes = (pressed: unknown) => pressed === (cautious ? 'cancel' : 'confirm')
  const answer = ElMessageBox({
    type: 'warning',
    showCancelButton: !!cancelButtonText,
    confirmButtonText: main,
    cancelButtonText: other,
    distinguishCancelAndClose: true,
    ...options,
    autofocus: false,
    closeOnHashChange: false,
    message: (box) => {
      close = box.close
      return (text = h(typeof content === 'string' ? 'p' : 'div', content))
    },
  }).then(isYes, isYes)
  if (autofocus) setTimeout(() => focusMainButton(text?.el as Element | undefined), UNSEEN_MS)
  return { answer, close: () => close() }
}

/** Not at once: a key that was pressed before anybody could read would answer. */
function focusMainButton(text: Element | undefined): void {
  const box = text?.closest('.el-message-box')
  if (box === document.activeElement)
    box?.querySelector<HTMLElement>('.el-message-box__btns button:last-child')?.focus()
}
