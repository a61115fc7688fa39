/*
 * Closes overlays (questions, dialogs, sheets) by the browser's "back", and when another page opens.
 *
 *     const open = ref(false)
 *     useOverlay(open)
 *
 * "Back" closes the topmost overlay first, and leaves the page only when none is open. For that, the browser's history
 * gets one extra step for the same page while any overlay is open. "Back" then only removes that step.
 */
import { watch, type Ref } from 'vue'
import type { Router } from 'vue-router'

/** Closes an overlay. With `pageLeaves` another page is opening, so the overlay must close without asking first. */
type Close = (pageLeaves?: boolean) => void

const MAX_REMOVAL_MS = 1000

/** The functions that close the open overlays; the topmost is the last. */
const overlays: Close[] = []
let router: Router | undefined
/** While the extra step is being removed from the history: resolves when it is gone. */
let removal: Promise<void> | undefined
let endRemoval: (() => void) | undefined

/** Start-up calls this once. Before that, overlays open and close without the history. */
export function connectOverlays(appRouter: Router): void {
  router = appRouter
  const { history } = appRouter.options

  history.listen((to, from) => {
    if (to !== from) return
    // Only the extra step has come or gone. The router must ignore it, and listen again for the next step.
    appRouter.listening = false
    queueMicrotask(() => {
      appRouter.listening = true
    })
    if (endRemoval) endRemoval()
    else if (!isOnExtraStep()) overlays[overlays.length - 1]?.()
    setTimeout(updateHistory)
  })

  appRouter.beforeResolve(async (to, from) => {
    if (to.fullPath === from.fullPath) return
    closeOverlays()
    await removeExtraStep()
  })

  // A reload closes all overlays, but keeps the extra step.
  void appRouter.isReady().then(updateHistory, () => {})
}

/** Closes all overlays, except those that are busy and refuse it. */
export function closeOverlays(): void {
  for (const close of [...overlays].reverse()) close(true)
}

/** Registers an overlay that has opened. `close` closes it; the returned function must be called once it is closed. */
export function openOverlay(close: Close): () => void {
  overlays.push(close)
  void updateHistory()
  return () => {
    const index = overlays.indexOf(close)
    if (index < 0) return
    overlays.splice(index, 1)
    setTimeout(updateHistory) // Not at once: the next overlay may open right away, and needs the extra step as well.
  }
}

/** Registers an overlay while `open` is true. With its own `close` function, it can also stay open. */
export function useOverlay(
  open: Ref<boolean>,
  close: Close = () => {
    open.value = false
  },
): void {
  watch(
    open,
    (isOpen, _, onCleanup) => {
      if (isOpen) onCleanup(openOverlay(close))
    },
    { immediate: true },
  )
}

const isOnExtraStep = () => router?.options.history.state.overlay === true

/** Adds or removes the extra step, so that it is there exactly while an overlay is open. */
async function updateHistory(): Promise<void> {
  await removal
  if (!overlays.length) return removeExtraStep()
  if (!router || isOnExtraStep()) return
  const { history } = router.options
  history.push(history.location, { overlay: true })
}

/** Resolves once the history matches the open overlays. Wait for it before going back by script. */
export const overlaysSettled = () => updateHistory()

/** Resolves when the browser has gone back. A page that was opened before that would be lost. */
function removeExtraStep(): Promise<void> | undefined {
  if (isOnExtraStep()) {
    removal ??= new Promise<void>((resolve) => {
      endRemoval = resolve
      setTimeout(resolve, MAX_REMOVAL_MS) // An embedded page may have gone back instead; then no event comes.
      router!.back()
    }).finally(() => {
      removal = undefined
      endRemoval = undefined
    })
  }
  return removal
}
