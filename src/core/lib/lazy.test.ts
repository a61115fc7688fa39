/*
 * Checks that a component that fails to load closes itself and leaves the page's path in
 * `unreachablePath`, and that a second click loads it. It runs once for each of the two closing
 * events.
 */
import { onTestFinished, expect, it, vi } from 'vitest'
import { createApp, defineComponent, h, ref } from 'vue'
import { fireEvent, silenceLog, screen, waitFor } from '#testing'
import { lazy, unreachablePath } from './lazy'

const Dialog = defineComponent({ render: () => h('p', '闸机设置') })

// Our own dialogs emit "closed", those of Element Plus "close".
it.each(['onClosed', 'onClose'])(
  'lazy reports a component that fails to load, and loads it again on the next click (%s)',
  async (end) => {
    silenceLog('warn')
    silenceLog('error')
    // The rejection is used up by the first load, so the second one gets the dialog.
    const LazyDialog = lazy(vi.fn(async () => Dialog).mockRejectedValueOnce(new TypeError('gone')))
    const open = ref(false)
    const app = createApp(() => [
      h('button', { onClick: () => (open.value = true) }, '设置'),
      open.value && h(LazyDialog, { [end]: () => (open.value = false) }),
    ])
    app.mount(document.body.appendChild(document.createElement('div')))
    onTestFinished(() => {
      app.unmount()
      unreachablePath.value = ''
    })

    fireEvent.click(screen.getByText('设置'))
    await waitFor(() => expect([unreachablePath.value, open.value]).toEqual([location.pathname, false]))
    // `open` went back to false, so this click mounts a new instance, which calls the loader
    // again.
    fireEvent.click(screen.getByText('设置'))
    await screen.findByText('闸机设置')
  },
)
