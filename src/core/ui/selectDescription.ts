import { onBeforeUnmount, onMounted } from 'vue'

/** The focus has reached a select, or a key may have changed its option. */
const EVENTS = ['focusin', 'keyup']

/**
 * Lets screen readers read the selected option of every select. Element Plus shows it beside the focused input, not in
 * it, so the input gets it as its description.
 */
export function useSelectDescription(): void {
  function describe({ target }: Event): void {
    const input = target as Element
    if (!input.matches?.('.el-select__input[aria-expanded="false"]')) return
    const selected = input
      .closest('.el-select__selection')!
      .querySelectorAll('.el-select__placeholder:not(.is-transparent), .el-select__tags-text')
    selected.forEach((option, index) => {
      option.id = `${input.id}-${index}`
    })
    input.setAttribute('aria-describedby', Array.from(selected, ({ id }) => id).join(' '))
  }

  onMounted(() => EVENTS.forEach((event) => window.addEventListener(event, describe)))
  onBeforeUnmount(() => EVENTS.forEach((event) => window.removeEventListener(event, describe)))
}
