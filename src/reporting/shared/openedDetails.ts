import { useLoad } from '@/core/use/load'

/**
 * The details or the form that the user has opened from a list. All are loaded through one `useLoad`, so that a late
 * reply never replaces what was opened after it.
 */
export function useOpenedDetails<T>() {
  let loader: () => Promise<T | undefined>
  const { data: opened, reload } = useLoad<T | undefined>(() => loader(), {
    immediate: false,
    failed: '加载详情失败',
  })

  function open(next: typeof loader): void {
    loader = next
    void reload()
  }

  return {
    opened,
    open,
    close: () => (opened.value = undefined),
    /** Ignores details that are still loading. They would cover a question or form that opens now. */
    cancelOpening: () => open(async () => opened.value),
  }
}
