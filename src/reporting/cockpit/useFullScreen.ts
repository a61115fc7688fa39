import { onScopeDispose, readonly, ref } from 'vue'
import { attempt } from '@/core/use/actions'

const isFull = () => !!document.fullscreenElement

/** The whole page in full screen, until the screen is left. */
export function useFullScreen() {
  const full = ref(isFull())
  // Also left with Escape, without any button.
  const follow = () => {
    full.value = isFull()
  }
  const leave = () => (isFull() ? document.exitFullscreen() : undefined)

  document.addEventListener('fullscreenchange', follow)
  onScopeDispose(() => {
    document.removeEventListener('fullscreenchange', follow)
    void leave()
  })

  const toggle = () =>
    attempt(() => leave() ?? document.documentElement.requestFullscreen(), '浏览器没有允许全屏')

  return { full: readonly(full), toggle }
}
