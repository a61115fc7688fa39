import { watch } from 'vue'

function ask(event: BeforeUnloadEvent): void {
  event.preventDefault()
  // The terminals' older engines go by this alone.
  event.returnValue = '尚未完成'
}

/** Lets the browser ask before a reload or a closed window takes away what nobody could find again. */
export function useUnloadQuestion(isNeeded: () => boolean): void {
  watch(
    isNeeded,
    (needed, _, whenOver) => {
      if (!needed) return
      window.addEventListener('beforeunload', ask)
      whenOver(() => window.removeEventListener('beforeunload', ask))
    },
    { immediate: true, flush: 'sync' },
  )
}
