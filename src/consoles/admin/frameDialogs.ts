import { h, onScopeDispose, type VNodeArrayChildren } from 'vue'

export interface FrameDialog {
  title: string
  content: VNodeArrayChildren
  confirm: string
  /** Without one, the dialog only informs. */
  cancel?: string
}

/** Dialogs that come by themselves: one after the other, and none stays behind when the frame is left. */
export function useFrameDialogs() {
  let last: Promise<unknown> = Promise.resolve()
  let left = false
  let leave = () => {}

  onScopeDispose(() => {
    left = true
    leave()
  })

  async function show({ title, content, confirm, cancel }: FrameDialog): Promise<boolean> {
    const { messageBox } = await import('@/core/ui/message')
    if (left) return false
    return new Promise((answer) => {
      leave = () => {
        messageBox.close()
        answer(false)
      }
      messageBox({
        title,
        message: h('div', { class: 'frame-dialog' }, content),
        type: 'warning',
        confirmButtonText: confirm,
        cancelButtonText: cancel,
        showCancelButton: !!cancel,
        // It may come while somebody is typing: the next Enter must not answer it.
        autofocus: false,
      }).then(
        () => answer(true),
        () => answer(false),
      )
    })
  }

  /** Resolves when the dialog has closed: true only for its confirming button. */
  return (dialog: FrameDialog): Promise<boolean> => {
    const shown = last.then(() => show(dialog))
    last = shown.catch(() => {})
    return shown
  }
}
