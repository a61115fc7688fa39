import { nextTick } from 'vue'

/**
 * Moves the focus once a dialog that opens has taken it, or one that closes has given it back. No timer:
 * the browser would hand over waiting keys first, and they would be lost.
 */
export const focusAfterDialog = (focus: () => void): void => void nextTick().then(nextTick).then(focus)
