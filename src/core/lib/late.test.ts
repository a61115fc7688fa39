/*
 * Checks that a part whose first fetch fails records the page's path and closes itself, and that
 * the next press fetches it again. Both event names are tried.
 */
import { onTestFinished, expect, it, vi } from 'vitest'
import { createApp, defineComponent, h, ref } from 'vue'
import { fireEvent, hearLog, screen, waitFor } from '#testing'
import { late, unreachablePath } from './late'

const Dialog = defineComponent({ render: () => h('p', '闸机设置') })

// A dialog of our own says "closed" to its parent, one of the kit "close".
it.each(['onClosed', 'onClose'])('tells of a missing part, and tries again (%s)', async (end) => {
  hearLog('warn')
  hearLog('error')
  // Only the first call rejects; later ones return the dialog.
  const Late = late(vi.fn(async () => Dialog).mockRejectedValueOnce(new TypeError('gone')))
  const open = ref(false)
  const app = createApp(() => [
    h('button', { onClick: () => (open.value = true) }, '设置'),
    open.value && h(Late, { [end]: () => (open.value = false) }),
  ])
  app.mount(document.body.appendChild(document.createElement('div')))
  // `unreachablePath` belongs to the module, so its value would carry over into the next case.
  onTestFinished(() => {
    app.unmount()
    unreachablePath.value = ''
  })

  fireEvent.click(screen.getByText('设置'))
  await waitFor(() => expect([unreachablePath.value, open.value]).toEqual([location.pathname, false]))
  fireEvent.click(screen.getByText('设置'))
  await screen.findByText('闸机设置')
})
