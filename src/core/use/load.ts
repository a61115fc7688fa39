import { tellFailure } from './actions'
import { loadWith } from './loadWith'

/**
 * Data that is loaded again and again, in a console; a failure is shown in passing, too. The visitor app
 * has its own in `visitor/ui`.
 */
export const useLoad = loadWith(tellFailure)
