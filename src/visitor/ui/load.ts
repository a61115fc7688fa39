import { loadWith } from '@/core/use/loadWith'

/** Data that is loaded again and again. The screen shows `failure` itself, usually by `Loading`. */
export const useLoad = loadWith()
