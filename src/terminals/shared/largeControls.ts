import { onMounted, onScopeDispose } from 'vue'
import './largeControls.css'

/** Makes the control kit large enough for a finger as long as the screen is shown, its dialogs as well. */
export function useLargeControls(): void {
  onMounted(() => document.body.classList.add('large-controls'))
  onScopeDispose(() => document.body.classList.remove('large-controls'))
}
