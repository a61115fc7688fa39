import { ref, type Ref } from 'vue'
import { mayDiscard, useUnloadQuestion } from './leaveQuestion'
import { useOverlay } from './overlays'

/**
 * For a drawer or dialog to write in, which its parent takes away once it is closed: Escape, its cross, "back" and a
 * reload ask before what was typed is lost, `mayClose` in its own way. Nothing closes it while it saves, for nobody
 * would learn how that ended.
 */
export function useAskedClose(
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
