import { tellFailure } from './actions'
import { useLoad, type Loaded, type LoadOptions } from './load'

export interface LatestOptions extends Pick<LoadOptions<unknown>, 'failed' | 'onFailure' | 'immediate'> {
  /** Shows no message for a failure; the screen shows `failure` itself, or nothing. */
  silent?: boolean
}

/**
 * A record or a list that depends on a choice (an area, a month, a type). The screen says when the
 * choice changed: `watch([areaId, month], reload)`.
 */
export function useLatest<T>(
  load: () => T | Promise<T>,
  options: LatestOptions & { initial: NoInfer<T> },
): Loaded<T>
export function useLatest<T>(load: () => T | Promise<T>, options?: LatestOptions): Loaded<T | undefined>
export function useLatest<T>(
  load: () => T | Promise<T>,
  { silent, initial, ...options }: LatestOptions & { initial?: T } = {},
): Loaded<T | undefined> {
  return useLoad<T | undefined>(load, { ...options, initial, tell: silent ? undefined : tellFailure })
}
