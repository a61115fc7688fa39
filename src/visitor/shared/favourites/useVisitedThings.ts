import { ref } from 'vue'
import type { TargetType, VisitedThing } from '@/core/records/ec/visitors'
import { useAuthStore } from '@/core/session/auth'
import { useBusy } from '@/core/use/busy'
import { ask, attempt, toast, useLoad } from '@/visitor/ui'

/** A signed-in visitor's favourites or footprints, of one kind or all, and the way to remove some. */
export function useVisitedThings<Thing extends VisitedThing>(
  load: (kind?: TargetType) => Promise<Thing[]>,
  failed: string,
) {
  const auth = useAuthStore()
  const kind = ref<TargetType | ''>('')
  const loaded = useLoad<Thing[]>(() => load(kind.value || undefined), {
    initial: [],
    failed,
    immediate: auth.isLogin,
    of: () => [kind.value],
  })

  const { busyWhile } = useBusy()
  const remove = (question: string, call: () => Promise<unknown>, done: string) =>
    busyWhile(async () => {
      if (!(await ask(question))) return
      if (await attempt(call, '操作失败')) toast(done, 'success')
      await loaded.reload() // Also without an answer: it may have been done.
    })

  return { kind, ...loaded, remove }
}
