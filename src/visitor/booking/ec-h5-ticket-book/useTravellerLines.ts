import { ref, type Ref } from 'vue'
import { onBeforeRouteLeave, useRoute, useRouter } from 'vue-router'
import { emptyLine, type TravellerLine } from '../shared/travellers'

/** Visitors come back from here to what they were typing. */
const DETOURS = ['/login/h5', '/ec/h5/visitor']

let kept: { path: string; lines: TravellerLine[] } | undefined

/**
 * What is typed about the travellers of a booking, one line for each ticket. It waits in memory while
 * the visitor signs in or looks after the saved travellers, and is gone after any other way: ID numbers
 * are never stored.
 */
export function useTravellerLines(): Ref<TravellerLine[]> {
  const { fullPath } = useRoute()
  const router = useRouter()
  const lines = ref(kept?.path === fullPath ? kept.lines : [emptyLine()])
  kept = undefined

  onBeforeRouteLeave((next) => {
    if (!DETOURS.includes(next.path)) return
    kept = { path: fullPath, lines: lines.value }
    const stop = router.afterEach((reached) => {
      if (DETOURS.includes(reached.path)) return
      stop()
      if (reached.fullPath !== fullPath) kept = undefined
    })
  })

  return lines
}
