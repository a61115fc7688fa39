import { onScopeDispose, ref, type Ref } from 'vue'
import { message } from '@/core/ui/message'

type OldElement = HTMLElement & { webkitRequestFullscreen?: () => void }

const isFull = () => !!document.fullscreenElement

/** What the control kit puts on the page's body: lists, questions, messages. */
const ON_BODY = '[id^="el-popper-container-"], .el-overlay, .el-message, .el-notification'

const moveOverlays = (from: Element, to: Element) =>
  to.append(...[...from.children].filter((child) => child.matches(ON_BODY)))

/** Puts an element in full screen and out of it. What opens meanwhile moves into it: behind it, nobody would see it. */
export function useFullScreen(element: Readonly<Ref<HTMLElement | null>>) {
  const full = ref(isFull())
  const newOnBody = new MutationObserver(() => moveOverlays(document.body, element.value!))

  function follow(): void {
    full.value = isFull()
    if (!element.value) return
    if (document.fullscreenElement === element.value) {
      moveOverlays(document.body, element.value)
      newOnBody.observe(document.body, { childList: true })
    } else {
      newOnBody.disconnect()
      moveOverlays(element.value, document.body)
    }
  }

  async function toggle(): Promise<void> {
    if (isFull()) return document.exitFullscreen().catch(() => {})
    const shell = element.value as OldElement
    const request = shell.requestFullscreen ?? shell.webkitRequestFullscreen
    if (!request) return void message.warning('当前浏览器不支持全屏 API')
    try {
      await request.call(shell)
    } catch {
      message.warning('当前浏览器拒绝了全屏请求，请改用浏览器菜单里的「全屏」')
    }
  }

  document.addEventListener('fullscreenchange', follow)
  onScopeDispose(() => {
    document.removeEventListener('fullscreenchange', follow)
    newOnBody.disconnect()
    if (element.value) moveOverlays(element.value, document.body)
  })

  return { full, toggle }
}
