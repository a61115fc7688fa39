import { onScopeDispose, readonly, ref, type Ref } from 'vue'
import { feedback } from './feedback'

/** In older browsers, the function has another name. */
type OldElement = HTMLElement & { webkitRequestFullscreen?: () => void }

const isFull = () => !!document.fullscreenElement
const leave = () => document.exitFullscreen().catch(() => {})

/** Elements that Element Plus adds to the body: option lists, dialogs, messages. */
const ON_BODY = '[id^="el-popper-container-"], .el-overlay, .el-message, .el-notification'

const moveOverlays = (from: Element, to: Element) =>
  to.append(...[...from.children].filter((child) => child.matches(ON_BODY)))

/**
 * Switches full screen on and off, for the whole page or for one element. It ends when the user leaves the screen.
 * Dialogs and lists that open while an element is in full screen are moved into it: anywhere else they are hidden.
 */
export function useFullScreen(element?: Readonly<Ref<HTMLElement | null>>) {
  const full = ref(isFull())
  const bodyObserver = new MutationObserver(() => moveOverlays(document.body, element!.value!))

  /** Called by the browser's event, because the user can also leave full screen with Escape. */
  function onFullScreenChange(): void {
    full.value = isFull()
    if (!element?.value) return
    if (document.fullscreenElement === element.value) {
      moveOverlays(document.body, element.value)
      bodyObserver.observe(document.body, { childList: true })
    } else {
      bodyObserver.disconnect()
      moveOverlays(element.value, document.body)
    }
  }

  async function toggle(): Promise<void> {
    if (isFull()) return leave()
    const target: OldElement = element?.value ?? document.documentElement
    const request = target.requestFullscreen ?? target.webkitRequestFullscreen
    if (!request) return feedback.showMessage('当前浏览器不支持全屏 API', 'warning')
    try {
      await request.call(target)
    } catch {
      feedback.showMessage('当前浏览器拒绝了全屏请求，请改用浏览器菜单里的「全屏」', 'warning')
    }
  }

  document.addEventListener('fullscreenchange', onFullScreenChange)
  onScopeDispose(() => {
    document.removeEventListener('fullscreenchange', onFullScreenChange)
    bodyObserver.disconnect()
    if (element?.value) moveOverlays(element.value, document.body)
    if (isFull()) void leave()
  })

  return { full: readonly(full), toggle }
}
