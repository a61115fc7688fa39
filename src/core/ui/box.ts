import { ElMessageBox, type ElMessageBoxOptions } from 'element-plus'
import 'element-plus/es/components/message-box/style/css'
import { h, type VNodeArrayChildren } from 'vue'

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
export function askInBox(content: string | VNodeArrayChildren, options: BoxOptions) {
  let close = () => {}
  const answer = ElMessageBox({
    type: 'warning',
    showCancelButton: !!options.cancelButtonText,
    ...options,
    closeOnHashChange: false,
    message: (box) => {
      close = box.close
      return h(typeof content === 'string' ? 'p' : 'div', content)
    },
  }).then(
    () => true,
    () => false,
  )
  return { answer, close: () => close() }
}
