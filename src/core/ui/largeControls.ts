import { onMounted, onScopeDispose } from 'vue'
import './largeControls.css'

/**
 * Makes the control kit large enough for a finger as long as the screen is shown, its dialogs as well. A class
 * of the screen's own can set `--target` and `--target-text` to something larger.
 */
export function useLargeControls(own = 'large-controls'): void {
  const classes = ['large-controls', own]
  onMounted(() => document.body.classList.add(...classes))
  onScopeDispose(() => document.body.classList.remove(...classes))
}
