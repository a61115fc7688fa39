import { shallowReactive, watch, type Ref } from 'vue'
import { openOverlay } from '@/core/use/overlays'

const FOCUSABLE = 'a[href], button, input, select, textarea, [tabindex="0"]'

/** The open dialogs. The keyboard belongs to the last one. */
const boxes = shallowReactive<HTMLElement[]>([])

/** For what opens by itself: it waits until the visitor is done with what they opened. */
export const isDialogOpen = () => boxes.length > 0

/**
 * Keeps the keyboard inside a dialog while it is there, and gives it back to where it was; "back" and Escape
 * close it. The dialog itself is focused first, not its first field: on a phone that would bring the keyboard up at once.
 */
export function useModal(
  box: Readonly<Ref<HTMLElement | null>>,
  close: (pageLeaves?: boolean) => void,
): void {
  watch(box, (shown, _before, onGone) => {
    if (!shown) return
    const opener = document.activeElement
    const onKey = (event: KeyboardEvent) => {
      if (boxes[boxes.length - 1] !== shown) return
      // Escape also leaves an input method's list of characters.
      if (event.key === 'Escape' && !event.isComposing) close()
      if (event.key === 'Tab') keepInside(shown, event)
    }

    boxes.push(shown)
    const closed = openOverlay(close)
    document.addEventListener('keydown', onKey)
    const first = shown.querySelector<HTMLElement>('[autofocus]') ?? shown
    first.focus({ preventScroll: true })

    onGone(() => {
      closed()
      boxes.splice(boxes.indexOf(shown), 1)
      document.removeEventListener('keydown', onKey)
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true })
    })
  })
}

function keepInside(box: HTMLElement, event: KeyboardEvent): void {
  const stops = [...box.querySelectorAll<HTMLElement>(FOCUSABLE)].filter((one) => !one.matches(':disabled'))
  const first = stops[0] ?? box
  const last = stops[stops.length - 1] ?? box
  const now = document.activeElement
  const leaves = event.shiftKey ? now === first || now === box : now === last
  if (!leaves && box.contains(now)) return
  event.preventDefault()
  ;(event.shiftKey ? last : first).focus()
}
