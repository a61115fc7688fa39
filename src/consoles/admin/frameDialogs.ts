import { getCurrentScope, h, onScopeDispose, type VNodeArrayChildren } from 'vue'

interface FrameDialog {
  title: string
  content: VNodeArrayChildren
  confirm: string
  /** Without one, the dialog only informs. */
  cancel?: string
}

/** "unseen" when the frame was left before anybody could answer. */
type FrameAnswer = 'confirmed' | 'closed' | 'unseen'

/**
 * Dialogs that come by themselves, one after the other. They belong to the frame: its screens may change
 * under them, and none stays behind when it is left.
 */
export function useFrameDialogs() {
  let last: Promise<unknown> = Promise.resolve()
  const scope = getCurrentScope()!
  let leave = () => {}

  onScopeDispose(() => {
    leave()
  })

  async function show({ title, content, confirm, cancel }: FrameDialog): Promise<FrameAnswer> {
    const { askInBox } = await import('@/core/ui/box')
    if (!scope.active) return 'unseen'
    const box = askInBox([h('div', { class: 'frame-dialog' }, content)], {
      title,
      confirmButtonText: confirm,
      cancelButtonText: cancel,
      // It may come while somebody is working: their next Enter or click must not answer it.
      autofocus: false,
      closeOnClickModal: false,
    })
    leave = box.close
    const isConfirmed = await box.answer
    if (!scope.active) return 'unseen'
    return isConfirmed ? 'confirmed' : 'closed'
  }

  return (dialog: FrameDialog): Promise<FrameAnswer> => {
    const shown = last.then(() => show(dialog))
    last = shown.catch(() => {})
    return shown
  }
}
