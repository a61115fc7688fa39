import { onBeforeUnmount, onMounted } from 'vue'

const CHINESE_POINT = '。'

const isNumberField = (target: EventTarget | null) =>
  target instanceof HTMLInputElement && target.type === 'number'

/**
 * For all number fields: with a Chinese keyboard, the key of the decimal point types "。". Browsers drop it, so that
 * "45。50" would become 4550. This enters a "." in its place.
 */
export function useDecimalPoint(): void {
  // A deprecated function, but no other one can insert text into a number field at the cursor.
  const insertPoint = () => document.execCommand('insertText', false, '.')

  function onInsert(event: InputEvent): void {
    if (event.inputType !== 'insertText' || event.data !== CHINESE_POINT || !isNumberField(event.target))
      return
    event.preventDefault()
    insertPoint()
  }

  /** Some keyboards compose the character first, which can't be prevented. */
  function onComposed(event: CompositionEvent): void {
    if (event.data === CHINESE_POINT && isNumberField(event.target)) insertPoint()
  }

  onMounted(() => {
    document.addEventListener('beforeinput', onInsert)
    document.addEventListener('compositionend', onComposed)
  })
  onBeforeUnmount(() => {
    document.removeEventListener('beforeinput', onInsert)
    document.removeEventListener('compositionend', onComposed)
  })
}
