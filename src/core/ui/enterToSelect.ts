import { onBeforeUnmount, onMounted } from 'vue'

/**
 * For all selects with a search: when only one option matches, Enter selects it. Element Plus alone would silently keep
 * the old option unless the user had pressed an arrow key first.
 */
export function useEnterToSelect(): void {
  function onKey(event: KeyboardEvent): void {
    const input = event.target as HTMLInputElement
    if (event.key !== 'Enter' || event.isComposing || !input.value) return
    if (!input.matches?.('.el-select__input[aria-expanded="true"]')) return
    const list = document.getElementById(input.getAttribute('aria-controls') ?? '')
    const matches = [...(list?.querySelectorAll<HTMLElement>('[role="option"]') ?? [])].filter(
      ({ style, ariaDisabled }) => style.display !== 'none' && ariaDisabled !== 'true',
    )
    if (matches.length !== 1) return
    event.preventDefault()
    event.stopPropagation()
    matches[0].click()
  }

  onMounted(() => window.addEventListener('keydown', onKey, true))
  onBeforeUnmount(() => window.removeEventListener('keydown', onKey, true))
}
