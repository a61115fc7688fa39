import { onMounted, onScopeDispose } from 'vue'
import './largeControls.css'

/**
 * Makes all Element Plus controls large enough for fingers while the screen is shown, also in dialogs. `className` is
 * an additional class, for which the screen can set other sizes by `--target` and `--target-text`.
 */
export function useLargeControls(className = 'large-controls'): void {
  const classes = ['large-controls', className]
  onMounted(() => document.body.classList.add(...classes))
  onScopeDispose(() => document.body.classList.remove(...classes))
}
