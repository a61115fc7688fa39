import { ElMessageBox, type ElMessageBoxOptions } from 'element-plus'
import 'element-plus/es/components/message-box/style/css'
import { h, type VNode, type VNodeArrayChildren } from 'vue'
import { UNSEEN_MS } from '@/core/use/press'

export type BoxOptions = Pick<
  ElMessageBoxOptions,
  | 'title'
  | 'confirmButtonText'
  | 'cancelButtonText'
  | 'confirmButtonClass'
  | 'type'
  | 'autofocus'
  | 'closeOnClickModal'
>

/**
 * Opens a box of the control kit; without `cancelButtonText` it only informs. `answer` is true for its main
 * button alone. The kit can close only all its boxes at once, and then leaves who asked without an answer.
 */
export function askInBox(content: string | VNodeArrayChildren, { autofocus = true, ...options }: BoxOptions) {
  let close = () => {}
  let text: VNode | undefined
  const answer = ElMessageBox({
    type: 'warning',
    showCancelButton: !!options.cancelButtonText,
    ...options,
    autofocus: false,
    closeOnHashChange: false,
    message: (box) => {
      close = box.close
      return (text = h(typeof content === 'string' ? 'p' : 'div', content))
    },
  }).then(
    () => true,
    () => false,
  )
  if (autofocus) setTimeout(() => focusMainButton(text?.el as Element | undefined), UNSEEN_MS)
  return { answer, close: () => close() }
}

/** Not at once: a key that was pressed before anybody could read would answer. */
function focusMainButton(text: Element | undefined): void {
  const box = text?.closest('.el-message-box')
  if (box === document.activeElement)
    box?.querySelector<HTMLElement>('.el-message-box__btns button:last-child')?.focus()
}
