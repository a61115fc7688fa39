import { ref, type Ref } from 'vue'
import { onBeforeRouteLeave, useRoute, useRouter } from 'vue-router'

const SIGN_IN = '/login/h5'

let kept: { path: string; typed: unknown } | undefined

/**
 * What somebody types on a page, one value for each page. It waits in memory while they sign in, or take another
 * detour from which they come back, and is gone after any other way; it is never stored.
 *
 *     const form = useKeptTyping(emptyForm)
 */
export function useKeptTyping<T>(fresh: () => T, detours: string[] = []): Ref<T> {
  const route = useRoute()
  const router = useRouter()
  const typed = ref(kept?.path === route.fullPath ? kept.typed : fresh()) as Ref<T>
  kept = undefined
  const isDetour = (path: string) => path === SIGN_IN || detours.includes(path)

  // The address may have changed by a choice since the page opened.
  onBeforeRouteLeave((next, { fullPath }) => {
    if (!isDetour(next.path)) return
    kept = { path: fullPath, typed: typed.value }
    const stop = router.afterEach((reached) => {
      if (isDetour(reached.path)) return
      stop()
      if (reached.fullPath !== fullPath) kept = undefined
    })
  })

  return typed
}
