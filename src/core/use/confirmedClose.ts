import { ref, type Ref } from 'vue'
import { mayDiscard, useUnloadQuestion } from './leaveQuestion'
import { useOverlay } from './overlays'

/**
 * For a drawer or dialog with input, which its parent removes once it is closed. Escape, the close button, "back" and a
 * reload ask the user before input is lost; `mayClose` replaces that question. While `busy` is true, it can't be closed:
 * the user would not see whether the input was saved.
 */
export function useConfirmedClose(
  isTyped: () => boolean,
  busy?: Readonly<Ref<boolean>>,
  mayClose: () => boolean | Promise<boolean> = () => !isTyped() || mayDiscard(),
) {
  const open = ref(true)
  useUnloadQuestion(() => open.value && isTyped())

  async function close(pageLeaves?: boolean): Promise<void> {
    if (!busy?.value && (pageLeaves || (await mayClose()))) open.value = false
  }
  useOverlay(open, (pageLeaves) => void close(pageLeaves))

  return { open, close: () => close() }
}
