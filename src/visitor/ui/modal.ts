import { shallowReactive, watch, type Ref } from 'vue'
import { openOverlay } from '@/core/use/overlays'

const FOCUSABLE = 'a[href], button, input, select, textarea, [tabindex="0"]'

/** The open dialogs. Only the last one reacts to the keyboard. */
const openDialogs = shallowReactive<HTMLElement[]>([])

/** Automatic popups wait until this is false, so that they don't cover another dialog. */
export const isDialogOpen = () => openDialogs.length > 0

/**
 * Keeps the focus inside an open dialog, and returns it afterwards. "Back" and Escape close the dialog.
 *
 * The dialog itself gets the focus, not its first field: on a phone, that would open the keyboard at once.
 */
export function useModal(
  dialog: Readonly<Ref<HTMLElement | null>>,
  close: (pageLeaves?: boolean) => void,
): void {
  watch(dialog, (element, _before, onCleanup) => {
    if (!element) return
    const opener = document.activeElement
    const onKey = (event: KeyboardEvent) => {
      if (openDialogs[openDialogs.length - 1] !== element) return
      // While the user is choosing a character in an input method, Escape only closes that list.
      if (event.key === 'Escape' && !event.isComposing) close()
      if (event.key === 'Tab') keepFocusInside(element, event)
    }

    openDialogs.push(element)
    const removeOverlay = openOverlay(close)
    document.addEventListener('keydown', onKey)
    const focused = element.querySelector<HTMLElement>('[autofocus]') ?? element
    focused.focus({ preventScroll: true })

    onCleanup(() => {
      removeOverlay()
      openDialogs.splice(openDialogs.indexOf(element), 1)
      document.removeEventListener('keydown', onKey)
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true })
    })
  })
}

/** Moves the focus from the last element to the first, and with Shift from the first to the last. */
function keepFocusInside(dialog: HTMLElement, event: KeyboardEvent): void {
  const focusable = [...dialog.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    (element) => !element.matches(':disabled'),
  )
  const first = focusable[0] ?? dialog
  const last = focusable[focusable.length - 1] ?? dialog
  const focused = document.activeElement
  const isAtEnd = event.shiftKey ? focused === first || focused === dialog : focused === last
  if (!isAtEnd && dialog.contains(focused)) return
  event.preventDefault()
  const next = event.shiftKey ? last : first
  next.focus()
}
