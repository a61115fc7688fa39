import { onScopeDispose, type Ref } from 'vue'
import { useRouter } from 'vue-router'

const WAIT_FOR_CONTENT_MS = 3000

/**
 * Restores the scroll position on "back". Browsers do that only if the window scrolls, but here the area
 * inside the frame does. Call the returned function when a page enters.
 */
export function useScrollMemory(area: Readonly<Ref<HTMLElement | null>>): () => void {
  const router = useRouter()
  const offsets = new Map<string, number>()
  let isGoingBack = false
  /** The scroll position for the page that enters. */
  let target = 0
  let stopWaiting = () => {}

  const stopListeners = [
    // Closing a dialog also goes one step back in the history, but stays on the same page.
    router.options.history.listen((to, from) => {
      if (to !== from) isGoingBack = true
    }),
    router.beforeEach((_to, from) => {
      offsets.set(from.fullPath, area.value?.scrollTop ?? 0)
    }),
    router.afterEach((to) => {
      target = isGoingBack ? (offsets.get(to.fullPath) ?? 0) : 0
      isGoingBack = false
    }),
  ]
  onScopeDispose(() => {
    stopWaiting()
    for (const stop of stopListeners) stop()
  })

  return () => {
    stopWaiting()
    const element = area.value
    if (!element) return
    element.scrollTo(0, target)
    const isTooShort = element.scrollTop < target - 1
    if (isTooShort) stopWaiting = scrollWhenLonger(element, target)
  }
}

/** Scrolls again while the page grows with its data, until the visitor scrolls or taps. */
function scrollWhenLonger(area: HTMLElement, offset: number): () => void {
  const observer = new ResizeObserver(() => {
    area.scrollTo(0, offset)
    if (area.scrollTop >= offset - 1) stop()
  })
  const timer = setTimeout(stop, WAIT_FOR_CONTENT_MS)

  function stop() {
    observer.disconnect()
    clearTimeout(timer)
    area.removeEventListener('pointerdown', stop)
    area.removeEventListener('wheel', stop)
  }

  for (const page of area.children) observer.observe(page)
  area.addEventListener('pointerdown', stop)
  area.addEventListener('wheel', stop, { passive: true })
  return stop
}
