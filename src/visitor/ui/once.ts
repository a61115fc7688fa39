import { onceWith } from '@/core/use/onceWith'
import { ask, inform } from './ask'
import { toast } from './toast'

/**
 * For what must not happen twice, such as a new record; `core/use/once.ts` shows how. It isn't among the
 * pieces of `index.ts`, so that the first screen comes without it.
 */
export const useOnce = onceWith({ tell: toast, inform, ask })
