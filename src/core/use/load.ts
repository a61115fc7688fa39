import { onBeforeMount, onScopeDispose, ref, type Ref } from 'vue'
import { failureSentence, type Tell } from './failure'

export interface LoadOptions<T> {
  /** What is there before the first reply, and after a failure that clears. */
  initial: T
  /** The sentence for a failure that brings none. */
  failed?: string
  /** What a failure does to the data shown so far. */
  onFailure?: 'keep' | 'clear'
  /** Whether it loads by itself when the screen is entered. */
  immediate?: boolean
  tell?: Tell
}

export interface Loaded<T> {
  data: Ref<T>
  busy: Ref<boolean>
  /** The sentence of the last failure; empty once a load went through. */
  failure: Ref<string>
  reload: () => Promise<void>
}

/**
 * Data that is loaded again and again. Of several replies on their way only the newest request's
 * counts, and none after the screen was left. Free of the control kit, for the visitor app; the
 * consoles use `useLatest` and `usePagedList`, which also show the failure.
 */
export function useLoad<T>(
  load: (isNewest: () => boolean) => T | Promise<T>,
  { initial, failed = '加载失败', onFailure = 'keep', immediate = true, tell }: LoadOptions<T>,
): Loaded<T> {
  const data = ref(initial) as Ref<T>
  const busy = ref(false)
  const failure = ref('')
  let newest = 0
  let left = false

  async function reload(): Promise<void> {
    if (left) return
    const turn = ++newest
    const isNewest = () => turn === newest && !left
    busy.value = true
    try {
      const reply = await load(isNewest)
      if (!isNewest()) return
      data.value = reply
      failure.value = ''
    } catch (error) {
      if (!isNewest()) return
      if (onFailure === 'clear') data.value = initial
      failure.value = failureSentence(error, failed)
      tell?.(failure.value, 'error')
    } finally {
      if (isNewest()) busy.value = false
    }
  }

  if (immediate) onBeforeMount(reload)
  onScopeDispose(() => {
    left = true
  })

  return { data, busy, failure, reload }
}
