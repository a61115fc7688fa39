import { nextTick } from 'vue'

/**
 * Calls `focus` after an opening dialog has taken the focus, or a closing one has returned it. Two ticks instead of
 * a timer: before a timer, the browser would handle waiting key events, and those keys would be lost.
 */
export function focusAfterDialog(focus: () => void): void {
  void nextTick().then(nextTick).then(focus)
}
