import { ref, watch } from 'vue'
import { onBeforeRouteLeave, useRouter, type RouteLocationNormalized } from 'vue-router'
import { overlaysSettled } from './overlays'
import { feedback } from './feedback'

const CHECK_EVERY_MS = 10

/** The user has agreed to leave the page. Its other forms must not ask again. */
let isAnswered = false

/** Lets the browser ask before a reload or a closed window, while `isNeeded` returns true. */
export function useUnloadQuestion(isNeeded: () => boolean): void {
  // Each call needs its own function: a shared one would be removed for all calls as soon as one ends.
  const ask = (event: BeforeUnloadEvent) => {
    event.preventDefault()
    event.returnValue = '尚未完成' // The older browsers of the terminals need this.
  }
  watch(
    isNeeded,
    (needed, _, onCleanup) => {
      if (!needed) return
      window.addEventListener('beforeunload', ask)
      onCleanup(() => window.removeEventListener('beforeunload', ask))
    },
    { immediate: true, flush: 'sync' },
  )
}

/** Asks the user whether the unsaved input may be lost. */
export const mayDiscard = (text = '填写的内容还没有保存，离开后会丢失。'): Promise<boolean> =>
  feedback.ask(text, { title: '还没有保存', yes: '放弃内容', no: '继续填写', cautious: true })

/**
 * For a page with a long form: asks before the user leaves it by a menu, "back" or a reload, while `isWritten` returns
 * true. Call the returned function after the form was saved: then nothing is asked.
 *
 *     const saved = useLeaveQuestion(() => losesLongText(form.value, emptyForm()))
 */
export function useLeaveQuestion(
  isWritten: () => boolean,
  /** Pages that open without a question. The login page does, because it opens when the session has ended. */
  opensWithoutQuestion = (path: string) => path.startsWith('/login'),
): () => void {
  const router = useRouter()
  const isSaved = ref(false)
  const isNeeded = () => !isSaved.value && isWritten()
  useUnloadQuestion(isNeeded)

  onBeforeRouteLeave((to, from) => {
    if (isAnswered || opensWithoutQuestion(to.path) || !isNeeded()) return
    void askFirst(to, from)
    return false
  })

  /** Called after the navigation was cancelled. So the question appears over this page, and "back" can close it. */
  async function askFirst(to: RouteLocationNormalized, from: RouteLocationNormalized): Promise<void> {
    const { history } = router.options
    // After "back" the browser is on the other page already; the router needs a moment to return.
    while (history.location !== from.fullPath) {
      await new Promise((resolve) => setTimeout(resolve, CHECK_EVERY_MS))
    }
    const isBack = history.state.back === to.fullPath
    if (!(await mayDiscard())) return
    await overlaysSettled()
    isAnswered = true
    // The next page may fail to load. The form is still there then, and the next attempt to leave must ask again.
    const stopListening = [router.afterEach(reset), router.onError(reset)]
    function reset(): void {
      isAnswered = false
      for (const stop of stopListening) stop()
    }
    if (isBack) router.back()
    else await router.push(to).catch(() => {}) // `router.onError` has reported it.
  }

  return () => {
    isSaved.value = true
  }
}
