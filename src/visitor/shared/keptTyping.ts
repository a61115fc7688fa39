import { ref, type Ref } from 'vue'
import { onBeforeRouteLeave, useRoute, useRouter } from 'vue-router'
import type { Id } from '@/core/records/common'
import { useAuthStore } from '@/core/session/auth'

const SIGN_IN = '/login/h5'

let kept: { path: string; typed: unknown; typist: Id | null } | undefined

/**
 * What somebody types on a page, one value for each page. It waits in memory while they sign in, or take another
 * detour from which they come back, and is gone after any other way; it is never stored. Whoever else signs in
 * on the same phone doesn't get to see it.
 *
 *     const form = useKeptTyping(emptyForm)
 */
export function useKeptTyping<T>(fresh: () => T, detours: string[] = []): Ref<T> {
  const route = useRoute()
  const router = useRouter()
  const { userId } = useAuthStore()
  const isTheirs = (typist: Id | null) => !typist || !userId || typist === userId
  const found = kept?.path === route.fullPath && isTheirs(kept.typist) ? kept : undefined
  const typed = ref(found ? found.typed : fresh()) as Ref<T>
  const typist = found?.typist ?? userId
  kept = undefined
  const isDetour = (path: string) => path === SIGN_IN || detours.includes(path)

  // The address may have changed by a choice since the page opened.
  onBeforeRouteLeave((next, { fullPath }) => {
    if (!isDetour(next.path)) return
    kept = { path: fullPath, typed: typed.value, typist }
    const stop = router.afterEach((reached) => {
      if (isDetour(reached.path)) return
      stop()
      if (reached.fullPath !== fullPath) kept = undefined
    })
  })

  return typed
}
