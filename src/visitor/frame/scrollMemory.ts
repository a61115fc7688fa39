import { onScopeDispose, type Ref } from 'vue'
import { useRouter } from 'vue-router'

const PATIENCE_MS = 3000

/**
 * Browsers lead "back" to where a page was left, but only when the window itself scrolls. This does it
 * for the frame's scrolling area; what it returns is called when a page enters.
 */
export function useScrollMemory(area: Readonly<Ref<HTMLElement | null>>): () => void {
  const router = useRouter()
  const offsets = new Map<string, number>()
  let isReturn = false
  let wanted = 0
  let stopWaiting = () => {}

  const endings = [
    // What closes over a page takes a step back within it; the next page isn't returned to by that.
    router.options.history.listen((to, from) => {
      if (to !== from) isReturn = true
    }),
    router.beforeEach((_to, from) => {
      offsets.set(from.fullPath, area.value?.scrollTop ?? 0)
    }),
    router.afterEach((to) => {
      wanted = isReturn ? (offsets.get(to.fullPath) ?? 0) : 0
      isReturn = false
    }),
  ]
  onScopeDispose(() => {
    stopWaiting()
    for (const end of endings) end()
  })

  return () => {
    stopWaiting()
    const { value: scrolling } = area
    if (!scrolling) return
    scrolling.scrollTo(0, wanted)
    if (scrolling.scrollTop < wanted - 1) stopWaiting = scrollWhenLonger(scrolling, wanted)
  }
}

/** A page is short until its data is there. Whoever scrolls or taps meanwhile isn't moved any more. */
function scrollWhenLonger(area: HTMLElement, offset: number): () => void {
  const observer = new ResizeObserver(() => {
    area.scrollTo(0, offset)
    if (area.scrollTop >= offset - 1) stop()
  })
  const timer = setTimeout(stop, PATIENCE_MS)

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
