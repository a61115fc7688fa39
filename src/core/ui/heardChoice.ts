import { onBeforeUnmount, onMounted } from 'vue'

/** When a choice is reached, and when a key may have taken another option. */
const EVENTS = ['focusin', 'keyup']

/** Lets a screen reader tell what is chosen: the kit shows it beside the field that has the focus, not in it. */
export function useHeardChoice(): void {
  function tie({ target }: Event): void {
    const field = target as Element
    if (!field.matches?.('.el-select__input[aria-expanded="false"]')) return
    const chosen = field
      .closest('.el-select__selection')!
      .querySelectorAll('.el-select__placeholder:not(.is-transparent), .el-select__tags-text')
    chosen.forEach((one, at) => (one.id = `${field.id}-${at}`))
    field.setAttribute('aria-describedby', Array.from(chosen, ({ id }) => id).join(' '))
  }

  onMounted(() => EVENTS.forEach((event) => window.addEventListener(event, tie)))
  onBeforeUnmount(() => EVENTS.forEach((event) => window.removeEventListener(event, tie)))
}
