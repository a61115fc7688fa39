import { nextTick, reactive } from 'vue'
import { useScanner } from '@/core/use/scanner'

interface ScanBox<Box> {
  /** The box that the next scan goes into. */
  name: () => Box
  control: () => { focus: () => void; select: () => void } | null
  /** Sends what stands in it. */
  submit: () => unknown
}

/**
 * The texts of a screen's boxes, taken out at the press of Enter: the next visitor's scan must not end
 * up behind this one, however late the reply comes. A scan counts wherever the focus is.
 */
export function useScanTexts<Box extends string>(boxes: readonly Box[], scanBox: ScanBox<Box>) {
  const texts = reactive(Object.fromEntries(boxes.map((box) => [box, '']))) as Record<Box, string>
  const ready = () => scanBox.control()?.focus()

  const { takeScan } = useScanner(
    (code) => {
      texts[scanBox.name()] = code
      scanBox.submit()
    },
    { onReady: ready },
  )

  /** Enter in the scan box: a scan that was typed behind an older text counts alone. */
  function enter(event: KeyboardEvent): void {
    const code = takeScan(event.timeStamp)
    if (code) texts[scanBox.name()] = code
    scanBox.submit()
  }

  /** Empties the boxes. The way back, for a failure, does nothing once they are in use again. */
  function take(...taken: Box[]): () => void {
    const before = taken.map((box) => [box, texts[box]] as const)
    for (const box of taken) texts[box] = ''
    ready()
    return () => {
      if (taken.some((box) => texts[box])) return
      for (const [box, text] of before) texts[box] = text
      // The next scan writes over what is selected.
      if (taken.includes(scanBox.name())) void nextTick(() => scanBox.control()?.select())
    }
  }

  function clear(): void {
    for (const box of boxes) texts[box] = ''
  }

  return { texts, enter, take, clear }
}
