/*
 * Loads the data of a screen, and loads it again when asked to.
 *
 *     const { data: areas, busy, failure, reload } = useLoad(scenicApi.scenics, { initial: [] })
 *
 * It starts when the screen opens. Only the newest request counts: an older one that responds later is ignored, and so
 * is every response after the screen was left. The text of a failure is in `failure`, for `LoadFailure` or a table to
 * show; in the consoles a toast shows it as well.
 *
 * If the data belongs to something that the user selects, such as an area, `params` returns the selected one. It is
 * passed on to the call:
 *
 *     const { data: spots } = useLoad(scenicApi.spots, { initial: [], params: () => areaId.value })
 *
 * For a list that comes in pages use `usePagedList`, and for a call that changes something `attempt` or `useOnce`.
 */
import { getCurrentScope, onBeforeMount, ref, watch, type Ref } from 'vue'
import { failureMessage } from './failure'
import { trackLoad } from './clickGuard'
import { feedback, type ShowMessage } from './feedback'

export interface LoadOptions<Params = unknown> {
  /** The text for a failure without a message from the service; a function if it depends on what is loaded. */
  failed?: string | (() => string)
  /** After a failure, "keep" keeps the data shown so far, and "clear" replaces it by `initial`. */
  onFailure?: 'keep' | 'clear'
  /** Whether it loads when the screen opens. Otherwise the screen calls `reload`. */
  immediate?: boolean
  /**
   * Returns the parameter of `load`, such as the id of the selected area. While it is empty, nothing is loaded. When it
   * changes, the old data is removed at once, and the new data is loaded.
   */
  params?: () => Params | undefined | null | false | 0 | ''
  /** Shows no toast for a failure: the screen shows `failure` itself, or nothing. */
  silent?: boolean
  /** Shows a failure in another way than as a toast. */
  showMessage?: ShowMessage
}

/** Options for one of several parts of a page: it shows its failure in its own place, and the others still work. */
export const FAILS_IN_PLACE = { onFailure: 'clear', silent: true } as const

export interface Loaded<T> {
  data: Ref<T>
  busy: Ref<boolean>
  /** The text of the last failure; empty after a successful load. */
  failure: Ref<string>
  reload: () => Promise<void>
}

/** `isNewest` tells whether the result is still wanted, for a `load` of several steps. */
type Load<T, Params> = (params: Params, isNewest: () => boolean) => T | Promise<T>

/** `initial` is the data before the first response. The head of this file explains the rest. */
export function useLoad<T, Params = unknown>(
  load: Load<T, Params>,
  options: LoadOptions<Params> & { initial: NoInfer<T> },
): Loaded<T>
export function useLoad<T, Params = unknown>(
  load: Load<T, Params>,
  options?: LoadOptions<Params>,
): Loaded<T | undefined>
export function useLoad<T, Params = unknown>(
  load: Load<T, Params>,
  {
    initial,
    failed = '加载失败',
    onFailure = 'keep',
    immediate = true,
    params,
    silent,
    showMessage,
  }: LoadOptions<Params> & { initial?: T } = {},
): Loaded<T | undefined> {
  const data = ref(initial) as Ref<T | undefined>
  const busy = ref(false)
  const failure = ref('')
  const scope = getCurrentScope()!
  let requestCount = 0

  async function reload(): Promise<void> {
    if (!scope.active) return
    const request = ++requestCount
    const isNewest = () => request === requestCount && scope.active
    const currentParams = params?.()
    busy.value = !params || !!currentParams
    if (!busy.value) return
    const endLoad = trackLoad(isNewest)
    try {
      const reply = await load(currentParams as Params, isNewest)
      if (!isNewest()) return
      data.value = reply
      failure.value = ''
    } catch (error) {
      if (isNewest()) showFailure(error)
    } finally {
      endLoad()
      if (isNewest()) busy.value = false
    }
  }

  function showFailure(error: unknown): void {
    if (onFailure === 'clear') data.value = initial
    failure.value = failureMessage(error, typeof failed === 'function' ? failed() : failed)
    if (silent) return
    const show = showMessage ?? (feedback.showsLoadFailures && feedback.showMessage)
    if (show) show(failure.value, 'error')
  }

  if (params) {
    watch(params, () => {
      data.value = initial
      failure.value = ''
      void reload()
    })
  }
  if (immediate) onBeforeMount(reload)

  return { data, busy, failure, reload }
}
