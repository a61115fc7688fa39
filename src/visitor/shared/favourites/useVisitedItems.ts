import { ref } from 'vue'
import type { TargetType, VisitedItem } from '@/core/records/ec/visitors'
import { useAuthStore } from '@/core/session/auth'
import { useBusy } from '@/core/use/busy'
import { ask, attempt, toast, useLoad } from '@/visitor/ui'

/** Loads the visitor's favourites or footprints, filtered by kind. `remove` deletes some after a question. */
export function useVisitedItems<Item extends VisitedItem>(
  load: (kind?: TargetType) => Promise<Item[]>,
  failed: string,
) {
  const auth = useAuthStore()
  const kind = ref<TargetType | ''>('')
  const loaded = useLoad<Item[]>(() => load(kind.value || undefined), {
    initial: [],
    failed,
    immediate: auth.isLogin,
    params: () => [kind.value],
  })

  const { busyWhile } = useBusy()
  const remove = (question: string, call: () => Promise<unknown>, successText: string) =>
    busyWhile(async () => {
      if (!(await ask(question))) return
      if (await attempt(call, '操作失败')) toast(successText, 'success')
      await loaded.reload() // Also after a timeout: the service may have removed it.
    })

  return { kind, ...loaded, remove }
}
