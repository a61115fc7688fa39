import { onBeforeUnmount, onMounted } from 'vue'

/**
 * In a choice that can be searched, Enter takes the only match: the kit waits for an arrow key, and keeps the old
 * value without a word.
 */
export function useOnlyMatch(): void {
  function take(event: KeyboardEvent): void {
    const box = event.target as HTMLInputElement
    if (event.key !== 'Enter' || event.isComposing || !box.value) return
    if (!box.matches?.('.el-select__input[aria-expanded="true"]')) return
    const list = document.getElementById(box.getAttribute('aria-controls') ?? '')
    const shown = [...(list?.querySelectorAll<HTMLElement>('[role="option"]') ?? [])].filter(
      ({ style, ariaDisabled }) => style.display !== 'none' && ariaDisabled !== 'true',
    )
    if (shown.length !== 1) return
    event.preventDefault()
    event.stopPropagation()
    shown[0].click()
  }

  onMounted(() => window.addEventListener('keydown', take, true))
  onBeforeUnmount(() => window.removeEventListener('keydown', take, true))
}
