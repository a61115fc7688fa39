import { getCurrentScope, onBeforeMount, ref, watch, type Ref } from 'vue'
import { failureSentence } from './failure'
import { noteLoad } from './press'
import { voice, type Tell } from './voice'

export interface LoadOptions<Of = unknown> {
  /** The sentence for a failure that brings none; a function where it depends on what is loaded. */
  failed?: string | (() => string)
  /** What a failure does to the data shown so far. */
  onFailure?: 'keep' | 'clear'
  /** Whether it loads by itself when the screen is entered. */
  immediate?: boolean
  /**
   * What the data belongs to, such as an area or a member. `load` is given it, and rests as long as there is
   * none. When it changes, the old data goes at once and the new is loaded:
   *
   *     useLoad(scenicApi.spots, { initial: [], of: () => areaId.value })
   */
  of?: () => Of | undefined | null | false | 0 | ''
  /** Shows no message for a failure; the screen shows `failure` itself, or nothing. */
  silent?: boolean
  /** Tells a failure in another way than usual. */
  tell?: Tell
}

/** For one of several parts of a page: it says in its own place that it failed, and the others still show. */
export const ALONE = { onFailure: 'clear', silent: true } as const

export interface Loaded<T> {
  data: Ref<T>
  busy: Ref<boolean>
  /** The sentence of the last failure; empty once a load went through. */
  failure: Ref<string>
  reload: () => Promise<void>
}

type Load<T, Of> = (of: Of, isNewest: () => boolean) => T | Promise<T>

/**
 * Data that is loaded again and again. Of several replies on their way only the newest request's counts, and
 * none after the screen was left. `initial` is there before the first reply, and after a failure that clears.
 */
export function useLoad<T, Of = unknown>(
  load: Load<T, Of>,
  options: LoadOptions<Of> & { initial: NoInfer<T> },
): Loaded<T>
export function useLoad<T, Of = unknown>(load: Load<T, Of>, options?: LoadOptions<Of>): Loaded<T | undefined>
export function useLoad<T, Of = unknown>(
  load: Load<T, Of>,
  {
    initial,
    failed = '加载失败',
    onFailure = 'keep',
    immediate = true,
    of,
    silent,
    tell,
  }: LoadOptions<Of> & { initial?: T } = {},
): Loaded<T | undefined> {
  const data = ref(initial) as Ref<T | undefined>
  const busy = ref(false)
  const failure = ref('')
  const scope = getCurrentScope()!
  let newest = 0

  async function reload(): Promise<void> {
    if (!scope.active) return
    const turn = ++newest
    const isNewest = () => turn === newest && scope.active
    const owner = of?.()
    busy.value = !of || !!owner
    if (!busy.value) return
    const arrived = noteLoad(isNewest)
    try {
      const reply = await load(owner as Of, isNewest)
      if (!isNewest()) return
      data.value = reply
      failure.value = ''
    } catch (error) {
      if (!isNewest()) return
      if (onFailure === 'clear') data.value = initial
      failure.value = failureSentence(error, typeof failed === 'function' ? failed() : failed)
      const told = tell ?? (voice.tellsLoads && voice.tell)
      if (told && !silent) told(failure.value, 'error')
    } finally {
      arrived()
      if (isNewest()) busy.value = false
    }
  }

  if (of) {
    watch(of, () => {
      data.value = initial
      failure.value = ''
      void reload()
    })
  }
  if (immediate) onBeforeMount(reload)

  return { data, busy, failure, reload }
}
