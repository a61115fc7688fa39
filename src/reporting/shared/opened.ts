import { useLoad } from '@/core/use/load'

/**
 * What stands open over a list and is loaded for it. All of it comes one way, so that a late reply never takes
 * the place of what was opened since.
 */
export function useOpened<T>() {
  let wanted: () => Promise<T | undefined>
  const { data: opened, reload } = useLoad<T | undefined>(() => wanted(), {
    immediate: false,
    failed: '加载详情失败',
  })

  function open(next: typeof wanted): void {
    wanted = next
    void reload()
  }

  return {
    opened,
    open,
    close: () => (opened.value = undefined),
    /** For a question or form that opens by itself: what is still on its way must not cover it. */
    dropLate: () => open(async () => opened.value),
  }
}
