import { watch, type Ref } from 'vue'
import type { Router } from 'vue-router'

/*
 * What lies over a page, a question, a dialog or a sheet, ends with it; and "back" closes the top one before
 * it leaves the page. For that the browser's history has one step more while anything is open: it stands for
 * the same page, so that the step back is taken within it.
 */

/** One that asks before it closes doesn't when its page is gone in any case: the question would outlive it. */
type Close = (pageLeaves?: boolean) => void

const STEP_GOES_MS = 1000

const overlays: Close[] = []
let router: Router | undefined
let stepGone: Promise<void> | undefined
let stepIsGone: (() => void) | undefined

/** Start-up hands the router over here. */
export function endOverlaysWithPage(used: Router): void {
  router = used
  const { history } = used.options

  history.listen((to, from) => {
    if (to !== from) return
    // Nothing has changed for the router. It listens again for the next step.
    used.listening = false
    queueMicrotask(() => (used.listening = true))
    if (stepIsGone) stepIsGone()
    else if (!onStep()) overlays[overlays.length - 1]?.()
    setTimeout(matchHistory)
  })

  used.beforeResolve(async (to, from) => {
    if (to.fullPath === from.fullPath) return
    closeOverlays()
    await removeStep()
  })

  // A reload keeps the step, but not what was open.
  void used.isReady().then(matchHistory, () => {})
}

/** Closes all that is open, but for what is busy. */
export function closeOverlays(): void {
  for (const close of [...overlays].reverse()) close(true)
}

/** Says how something that has opened is closed; the function that comes back is for when it has closed. */
export function openOverlay(close: Close): () => void {
  overlays.push(close)
  void matchHistory()
  return () => {
    const index = overlays.indexOf(close)
    if (index < 0) return
    overlays.splice(index, 1)
    setTimeout(matchHistory) // What opens in its place takes its step over.
  }
}

/** The same for a dialog that is open as long as a value says so. A `close` of its own may refuse. */
export function useOverlay(open: Ref<boolean>, close: Close = () => (open.value = false)): void {
  watch(open, (isOpen, _, whenClosed) => isOpen && whenClosed(openOverlay(close)), { immediate: true })
}

const onStep = () => router?.options.history.state.overlay === true

async function matchHistory(): Promise<void> {
  await stepGone
  if (!overlays.length) return removeStep()
  if (!router || onStep()) return
  const { history } = router.options
  history.push(history.location, { overlay: true })
}

/** Resolves once the history has no step more than what is open needs. */
export const overlaysSettled = () => matchHistory()

/** The browser takes a moment for a step back; another page that opened meanwhile would be lost with it. */
function removeStep(): Promise<void> | undefined {
  if (onStep()) {
    stepGone ??= new Promise<void>((resolve) => {
      stepIsGone = resolve
      setTimeout(resolve, STEP_GOES_MS) // A page within the page may have taken the step back for itself.
      router!.back()
    }).finally(() => (stepGone = stepIsGone = undefined))
  }
  return stepGone
}
