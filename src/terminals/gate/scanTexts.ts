import { reactive } from 'vue'

/**
 * The texts of a screen's boxes, taken out when they are sent: a second press finds nothing to send again,
 * however late the reply comes.
 */
export function useScanTexts<Box extends string>(boxes: readonly Box[]) {
  const texts = reactive(Object.fromEntries(boxes.map((box) => [box, '']))) as Record<Box, string>

  /** Empties the boxes. The way back, for a failure, does nothing once they are in use again. */
  function take(...taken: Box[]): () => void {
    const before = taken.map((box) => [box, texts[box]] as const)
    for (const box of taken) texts[box] = ''
    return () => {
      if (taken.some((box) => texts[box])) return
      for (const [box, text] of before) texts[box] = text
    }
  }

  function clear(): void {
    for (const box of boxes) texts[box] = ''
  }

  return { texts, take, clear }
}
