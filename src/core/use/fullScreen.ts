import { onScopeDispose, readonly, ref, type Ref } from 'vue'
import { voice } from './voice'

type OldElement = HTMLElement & { webkitRequestFullscreen?: () => void }

const isFull = () => !!document.fullscreenElement
const leave = () => document.exitFullscreen().catch(() => {})

/** What the control kit puts on the page's body: lists, questions, messages. */
const ON_BODY = '[id^="el-popper-container-"], .el-overlay, .el-message, .el-notification'

const moveOverlays = (from: Element, to: Element) =>
  to.append(...[...from.children].filter((child) => child.matches(ON_BODY)))

/**
 * Puts the page, or one element of it, in full screen and out of it; leaving the screen ends it. What opens
 * while an element fills the screen moves into it: behind it, nobody would see it.
 */
export function useFullScreen(element?: Readonly<Ref<HTMLElement | null>>) {
  const full = ref(isFull())
  const newOnBody = new MutationObserver(() => moveOverlays(document.body, element!.value!))

  // Also left with Escape, without any button.
  function follow(): void {
    full.value = isFull()
    if (!element?.value) return
    if (document.fullscreenElement === element.value) {
      moveOverlays(document.body, element.value)
      newOnBody.observe(document.body, { childList: true })
    } else {
      newOnBody.disconnect()
      moveOverlays(element.value, document.body)
    }
  }

  async function toggle(): Promise<void> {
    if (isFull()) return leave()
    const shown: OldElement = element?.value ?? document.documentElement
    const request = shown.requestFullscreen ?? shown.webkitRequestFullscreen
    if (!request) return voice.tell('当前浏览器不支持全屏 API', 'warning')
    try {
      await request.call(shown)
    } catch {
      voice.tell('当前浏览器拒绝了全屏请求，请改用浏览器菜单里的「全屏」', 'warning')
    }
  }

  document.addEventListener('fullscreenchange', follow)
  onScopeDispose(() => {
    document.removeEventListener('fullscreenchange', follow)
    newOnBody.disconnect()
    if (element?.value) moveOverlays(element.value, document.body)
    if (isFull()) void leave()
  })

  return { full: readonly(full), toggle }
}
