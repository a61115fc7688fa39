import { readonly, ref } from 'vue'

/**
 * For buttons that show a spinner while their work runs, and ignore further clicks:
 *
 *     const { busy, busyWhile } = useBusy()
 *
 *     <el-button :loading="busy" @click="busyWhile(save)">保存</el-button>
 *
 * Buttons that must not run at the same time share one `useBusy`. Ask for confirmation before `busyWhile`, not inside
 * it: a disabled button can't get the focus back from the dialog.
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
