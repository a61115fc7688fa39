import { ref, watch } from 'vue'
import { onBeforeRouteLeave, useRouter, type RouteLocationNormalized } from 'vue-router'
import { overlaysSettled } from './overlays'
import { voice } from './voice'

const LOOK_EVERY_MS = 10

/** One answer is for all that is written on a page. */
let isAnswered = false

/** Lets the browser ask before a reload or a closed window takes away what nobody could find again. */
export function useUnloadQuestion(isNeeded: () => boolean): void {
  // One for each: a listener for all would go with the first that is not needed any more.
  const ask = (event: BeforeUnloadEvent) => {
    event.preventDefault()
    // The terminals' older engines go by this alone.
    event.returnValue = '尚未完成'
  }
  watch(
    isNeeded,
    (needed, _, whenOver) => {
      if (!needed) return
      window.addEventListener('beforeunload', ask)
      whenOver(() => window.removeEventListener('beforeunload', ask))
    },
    { immediate: true, flush: 'sync' },
  )
}

/** For what closes a form by accident. */
export const mayDiscard = (text = '填写的内容还没有保存，离开后会丢失。'): Promise<boolean> =>
  voice.ask(text, { title: '还没有保存', yes: '放弃内容', no: '继续填写', cautious: true })

/**
 * For a page on which much is written: asks before a menu, "back" or a reload takes it away. The function that
 * comes back says that it was saved.
 *
 *     const saved = useLeaveQuestion(() => isMuchTyped(form.value, emptyForm()))
 */
export function useLeaveQuestion(
  isWritten: () => boolean,
  /** A session that ends can't be kept waiting. */
  isFree = (path: string) => path.startsWith('/login'),
): () => void {
  const router = useRouter()
  const isSaved = ref(false)
  const isNeeded = () => !isSaved.value && isWritten()
  useUnloadQuestion(isNeeded)

  onBeforeRouteLeave((to, from) => {
    if (isAnswered || isFree(to.path) || !isNeeded()) return
    void askFirst(to, from)
    return false
  })

  /** The page stays meanwhile, so that "back" closes the question like any other. */
  async function askFirst(to: RouteLocationNormalized, from: RouteLocationNormalized): Promise<void> {
    const { history } = router.options
    // "Back" had left already, and the router takes it back.
    while (history.location !== from.fullPath) await new Promise((later) => setTimeout(later, LOOK_EVERY_MS))
    const isBack = history.state.back === to.fullPath
    if (!(await mayDiscard())) return
    await overlaysSettled()
    isAnswered = true
    // The next page may not come: then what is written here stays, and is asked about again.
    const stops = [router.afterEach(forget), router.onError(forget)]
    function forget(): void {
      isAnswered = false
      for (const stop of stops) stop()
    }
    if (isBack) router.back()
    else await router.push(to).catch(() => {}) // The router has told of it.
  }

  return () => (isSaved.value = true)
}
