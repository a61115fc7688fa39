import { readonly, ref } from 'vue'

/**
 * For buttons that are busy from the first press and ignore a second one. Buttons that must not run
 * at the same time share one `useBusy`. A question comes before: a button that is off can't get the focus back
 * from it.
 */
export function useBusy() {
  const busy = ref(false)

  async function busyWhile(work: () => unknown): Promise<void> {
    if (busy.value) return
    busy.value = true
    try {
      await work()
    } finally {
      busy.value = false
    }
  }

  return { busy: readonly(busy), busyWhile }
}
