import { getCurrentScope, h, onScopeDispose, type VNodeArrayChildren } from 'vue'

interface FrameDialog {
  title: string
  content: VNodeArrayChildren
  confirm: string
  /** Without it, the dialog has one button. */
  cancel?: string
}

/** "unseen": the user has left the console before closing the dialog. */
type FrameAnswer = 'confirmed' | 'closed' | 'unseen'

/**
 * Returns a function that shows a dialog which opens by itself, such as an alert, and not after a click. Several dialogs
 * appear one after the other. They stay open when another screen opens, and close when the user leaves the console.
 */
export function useFrameDialogs() {
  let lastDialog: Promise<unknown> = Promise.resolve()
  const scope = getCurrentScope()!
  let closeDialog = () => {}

  onScopeDispose(() => closeDialog())

  async function show({ title, content, confirm, cancel }: FrameDialog): Promise<FrameAnswer> {
    const { openMessageBox } = await import('@/core/ui/messageBox')
    if (!scope.active) return 'unseen'
    const messageBox = openMessageBox([h('div', { class: 'frame-dialog' }, content)], {
      title,
      confirmButtonText: confirm,
      cancelButtonText: cancel,
      // The user may be typing or clicking when the dialog appears. That must not close it.
      autofocus: false,
      closeOnClickModal: false,
    })
    closeDialog = messageBox.close
    const isConfirmed = await messageBox.answer
    if (!scope.active) return 'unseen'
    return isConfirmed ? 'confirmed' : 'closed'
  }

  return (dialog: FrameDialog): Promise<FrameAnswer> => {
    const answer = lastDialog.then(() => show(dialog))
    lastDialog = answer.catch(() => {})
    return answer
  }
}
