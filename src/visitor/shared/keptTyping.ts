import { ref, type Ref } from 'vue'
import { onBeforeRouteLeave, useRoute, useRouter } from 'vue-router'
import type { Id } from '@/core/records/common'
import { isMuchTyped } from '@/core/lib/formChanges'
import { useAuthStore } from '@/core/session/auth'
import { useLeaveQuestion } from '@/core/use/leaveQuestion'

const SIGN_IN = '/login/h5'
const isDetour = (path: string, detours: string[] = []) => path === SIGN_IN || detours.includes(path)

interface Typed {
  value: unknown
  typist: Id | null
}

let kept: { path: string; typed: Map<string, Typed> } | undefined

/** As after a reload. */
export const forgetTyping = () => void (kept = undefined)

interface Options {
  /** Tells several on one page apart. */
  name?: string
  /** Paths from which they come back, besides the sign-in. */
  detours?: string[]
}

/**
 * What somebody types on a page. It waits in memory while they sign in, or take another detour from which they
 * come back, and is gone after any other way; it is never stored. Whoever else signs in on the same phone
 * doesn't get to see it.
 *
 *     const form = useKeptTyping(emptyForm)
 */
export function useKeptTyping<T>(fresh: () => T, { name = '', detours }: Options = {}): Ref<T> {
  const route = useRoute()
  const router = useRouter()
  const { userId } = useAuthStore()
  const isTheirs = ({ typist }: Typed) => !typist || !userId || typist === userId
  const before = kept?.path === route.fullPath ? kept.typed.get(name) : undefined
  const found = before && isTheirs(before) ? before : undefined
  const typed = ref(found ? found.value : fresh()) as Ref<T>
  const typist = found?.typist ?? userId
  kept?.typed.delete(name)

  // The address may have changed by a choice since the page opened.
  onBeforeRouteLeave((next, { fullPath }) => {
    if (!isDetour(next.path, detours)) return
    if (kept?.path !== fullPath) keepFor(fullPath)
    kept!.typed.set(name, { value: typed.value, typist })
  })

  function keepFor(path: string): void {
    const own = (kept = { path, typed: new Map() })
    const stop = router.afterEach((reached) => {
      if (isDetour(reached.path, detours) || reached.fullPath === path) return
      stop()
      if (kept === own) kept = undefined
    })
  }

  return typed
}

/**
 * The same for what takes long to write: any other way from the page asks first. `saved` says that nothing would
 * be lost any more.
 *
 *     const { typed: form, saved } = useWriting(emptyForm)
 */
export function useWriting<T>(fresh: () => T, options: Options = {}) {
  const typed = useKeptTyping(fresh, options)
  const empty = fresh()
  const saved = useLeaveQuestion(
    () => isMuchTyped(typed.value, empty),
    (path) => isDetour(path, options.detours),
  )
  return { typed, saved }
}
