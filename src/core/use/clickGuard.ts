/*
 * Click guard: ignores clicks and keys that hit another element than the user saw.
 *
 * A user who sees no reaction clicks again. By then the page may have changed: after "删除" the next row has moved
 * up, or "支付" stands where "购买" was. The second click would delete the next row, or pay.
 *
 * Start-up calls `guardClicks` once. From then on two rules hold on every screen:
 *
 * 1. Quick repeats: clicks that quickly follow each other at one position count only as long as they hit the same
 *    element. For Enter and the space bar it is the focus that may have moved to another element.
 * 2. Locks: `withClickLock(work)` ignores further clicks on the clicked element, and on the one that takes its place,
 *    until `work` is done, the lists have been reloaded, and the user has had time to see them.
 *
 *        const remove = () => withClickLock(() => api.remove(id))
 *
 *    `attempt` and `useOnce` call it already; only work that uses neither of them has to.
 *
 * A click elsewhere, or typing, ends both, but not while `work` still runs: the user has looked at the page. So does a
 * pause. A user who goes on clicking the new element for two seconds means it, and gets through.
 *
 * The guard neither shows nor sends anything. To show that a button is busy, use `useBusy`. To prevent a request from
 * being done twice, use `useOnce`.
 */

/** A key that follows another one within this time was pressed without looking at the page. */
export const UNSEEN_MS = 500
/** A change must have been visible for this long before a click can be meant for it. */
export const SEEN_MS = 700
/** After clicking a new element for this long, the user means it. */
const INSISTING_MS = 2000
/** Two clicks within this time are a double click. */
const BOUNCE_MS = 200
/** Waiting for lists ends after this time, even when they are still loading. */
const MAX_LOAD_WAIT_MS = 10_000
const CHECK_EVERY_MS = 50

/** How far apart two clicks at "the same position" may be. A thumb is less exact than a mouse. */
const positionTolerancePx = () => (matchMedia('(pointer: coarse)').matches ? 48 : 24)

interface Click {
  element: Element
  /** The element's text when it was clicked. A button can change its meaning: from "上架" to "下架". */
  text: string | null
  x: number
  y: number
  /** The element's box on the screen: a thumb may hit a large button anywhere. */
  rect: DOMRect
  /** False for a click by key, and for one that a label passes on to its control. */
  hasPosition: boolean
}

/** A click whose work is running, or whose result the user may not have seen yet. */
interface LockedClick extends Click {
  /** The work is done and has changed something: another element may now be at this position. */
  isDone?: boolean
  /** The work has removed a row: the next rows move up and look the same. */
  removesRow?: boolean
  /** When the lock ends; not set before the lists have been reloaded. */
  lockedUntil?: number
  /** When the lock ends even if the user never stops clicking. */
  lockedAtMost?: number
}

const lockedClicks = new Set<LockedClick>()
/** The click that is being handled at this moment. */
let currentClick: LockedClick | undefined
/** One function for each running load: tells whether its screen still waits for the data. */
const runningLoads = new Set<() => boolean>()
let lastLoadEndedAt = -Infinity

/** Elements that a click can be meant for. A click inside a select is meant for its field, or clears it. */
const CONTROLS = 'button, a, input, textarea, select, .el-select, .el-select__clear, [role], li, td'

function controlOf(target: Element): Element {
  const control = target.closest('label')?.control ?? target.closest(CONTROLS) ?? target
  if (!control.matches('.el-select')) return control
  return control.querySelector('input') ?? control
}

const isField = (element: Element) => element.matches('input, textarea')

/** Fields that a click only opens or focuses: one click too many changes nothing. */
const isHarmlessToClick = (element: Element) =>
  isField(element) && !element.matches('[type=checkbox], [type=radio]')

/** The same button in another row, such as "删除" of the row that has moved up. */
const isSameButtonOfOtherRow = (element: Element, clicked: Element) =>
  !!element.closest('li, tr') && element.innerHTML === clicked.innerHTML

/** Each page has its own back button at the same position. Quick clicks there go back several pages. */
const isBackButton = (element: Element) => element.getAttribute('aria-label') === '返回'

const hasSameMeaning = (a: Element, b: Element) => a === b || (isBackButton(a) && isBackButton(b))

function isSamePosition({ x, y, rect, hasPosition }: Click, later: Click): boolean {
  if (!hasPosition || !later.hasPosition) return false
  const isNear = Math.hypot(x - later.x, y - later.y) < positionTolerancePx()
  const isInside = later.x > rect.left && later.x < rect.right && later.y > rect.top && later.y < rect.bottom
  return isNear || isInside
}

/** Whether the clicked element is still at its position, so that nothing else has taken its place. */
function isStillThere({ element, x, y }: Click): boolean {
  const found = document.elementFromPoint(x, y)
  return !!found && controlOf(found) === element
}

function ignore(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** Starts the guard for the whole client. Returns a function that stops it. */
export function guardClicks(): () => void {
  const controller = new AbortController()
  watchClicks(controller.signal)
  watchKeys(controller.signal)
  return () => {
    controller.abort()
    lockedClicks.clear()
  }
}

/**
 * Rule 1, quick repeats: finds clicks or keys that hit another element than the ones just before. `usualPauseMs` is
 * how long the user must have paused before another element counts.
 */
function createRepeatCheck(usualPauseMs: () => number) {
  /** The element that the user wants to click. */
  let intended: Element | undefined
  /** The time from which the user's pause is measured: usually that of the last click or key. */
  let lastAt = 0
  /** The element that is hit instead of the intended one, and since when. */
  let replacement: Element | undefined
  let replacementSince = 0

  function pauseBefore(element: Element, isExpected: boolean): number {
    if (!isExpected) return usualPauseMs()
    return isField(element) ? BOUNCE_MS : UNSEEN_MS
  }

  /** Whether the user can't have seen yet that this element has taken the place of the intended one. */
  function isUnseen(element: Element, at: number, isKeyHeldDown = false): boolean {
    // Users know which element follows a field, and that the next row moves up.
    const isExpected = !!intended && (isField(intended) || isSameButtonOfOtherRow(element, intended))
    const isRepeat = !!intended && (isKeyHeldDown || at - lastAt < pauseBefore(element, isExpected))
    // Each repeat starts the pause again. Not for an expected element: its pause ends even if the user goes on clicking.
    if (!isRepeat || !isExpected) lastAt = at
    if (isRepeat && !hasSameMeaning(element, intended!)) {
      if (element !== replacement) replacementSince = at
      replacement = element
      if (isKeyHeldDown || at - replacementSince < INSISTING_MS) return true
    }
    intended = element
    replacement = undefined
    return false
  }

  function reset(): void {
    intended = undefined
  }

  return { isUnseen, reset }
}

/** Enter and the space bar click the focused element, and a dialog that opens takes the focus. */
function watchKeys(signal: AbortSignal): void {
  const repeats = createRepeatCheck(() => UNSEEN_MS)

  function onKey(event: KeyboardEvent): void {
    const { key, target, timeStamp, repeat } = event
    if (key !== 'Enter' && key !== ' ') repeats.reset()
    else if (repeats.isUnseen(controlOf(target as Element), timeStamp, repeat)) ignore(event)
  }

  // On the document, because `useScanner` listens on the window, and stops the Enter of a scan before it gets here.
  document.addEventListener('keydown', onKey, { capture: true, signal })
}

function clickOf(event: MouseEvent): Click {
  const element = controlOf(event.target as Element)
  return {
    element,
    text: element.textContent,
    x: event.clientX,
    y: event.clientY,
    rect: element.getBoundingClientRect(),
    hasPosition: event.detail > 0,
  }
}

function watchClicks(signal: AbortSignal): void {
  // Data that has just appeared is new even to a user who has paused for seconds.
  const repeats = createRepeatCheck(() =>
    performance.now() - lastLoadEndedAt < SEEN_MS ? MAX_LOAD_WAIT_MS : SEEN_MS,
  )
  let lastClick: Click | undefined
  let lastAcceptedClick: Click | undefined
  let lastClickAt = -Infinity

  function isUnseen(click: Click, at: number): boolean {
    if (!click.hasPosition) return false
    const isNewTarget =
      lastClick &&
      (!isSamePosition(lastClick, click) || (lastAcceptedClick && isStillThere(lastAcceptedClick)))
    if (isNewTarget) repeats.reset()
    lastClick = click
    if (repeats.isUnseen(click.element, at)) return true
    lastAcceptedClick = click
    return false
  }

  function onClick(event: MouseEvent): void {
    const { timeStamp } = event
    const click = clickOf(event)
    if (isLocked(click, timeStamp)) return ignore(event)
    const isDoubleClick = timeStamp - lastClickAt < BOUNCE_MS
    lastClickAt = timeStamp
    if (isUnseen(click, timeStamp)) {
      if (isDoubleClick || !isHarmlessToClick(click.element)) return ignore(event)
    } else {
      releaseSeenLocks()
    }
    currentClick = click
    setTimeout(() => {
      currentClick = undefined
    })
  }

  function onInput(): void {
    if (currentClick) return // The click itself has ticked a checkbox; nothing was typed.
    repeats.reset()
    releaseSeenLocks()
  }

  window.addEventListener('click', onClick, { capture: true, signal })
  window.addEventListener('input', onInput, { capture: true, signal })
}

/** Rule 2, locks: whether an earlier click, whose result can't have been seen yet, blocks this one. */
function isLocked(click: Click, at: number): boolean {
  for (const earlier of lockedClicks) {
    if (earlier.lockedUntil && at > earlier.lockedUntil) {
      lockedClicks.delete(earlier)
    } else if (blocks(earlier, click)) {
      prolongLock(earlier, click, at)
      return true
    }
  }
  return false
}

const blocks = (earlier: LockedClick, click: Click) =>
  earlier.element === click.element ||
  (earlier.isDone && isSamePosition(earlier, click) && !isStillThere(earlier))

/** A user who keeps clicking hasn't looked yet, so the time to see the new element starts again. */
function prolongLock(earlier: LockedClick, click: Click, at: number): void {
  const isNew = earlier.removesRow || earlier.element !== click.element || earlier.text !== click.text
  if (earlier.lockedUntil && isNew) {
    earlier.lockedUntil = Math.min(at + SEEN_MS, earlier.lockedAtMost!)
  }
}

/** Called when the user has looked at the page. Rows that haven't moved up yet can't have been seen. */
function releaseSeenLocks(): void {
  for (const click of lockedClicks) {
    const canBeSeen = click.lockedUntil || !click.removesRow
    if (click.isDone && canBeSeen) lockedClicks.delete(click)
  }
}

/**
 * Runs the work of a click, and ignores further clicks on the same element or position until the user can have seen
 * the result. `isDone` tells from the result whether anything has changed; if not, the next click counts at once.
 * `removesRow` is for work that removes a row of a list. Returns what `work` returns.
 */
export async function withClickLock<T>(
  work: () => T | Promise<T>,
  { isDone = () => true, removesRow }: { isDone?: (result: T) => boolean; removesRow?: boolean } = {},
): Promise<T> {
  const click = currentClick
  if (!click) return work()
  lockedClicks.add(click)
  try {
    const result = await work()
    click.isDone = isDone(result)
    return result
  } finally {
    if (!click.isDone) lockedClicks.delete(click)
    click.removesRow = removesRow
    const latest = performance.now() + MAX_LOAD_WAIT_MS
    // Not at once: the screen starts to reload its lists only after it has got the result.
    setTimeout(() => endLockAfterLoads(click, latest))
  }
}

function endLockAfterLoads(click: LockedClick, latest: number): void {
  const isLoading = [...runningLoads].some((isAwaited) => isAwaited())
  if (isLoading && performance.now() < latest) {
    setTimeout(() => endLockAfterLoads(click, latest), CHECK_EVERY_MS)
    return
  }
  click.lockedUntil = performance.now() + SEEN_MS
  click.lockedAtMost = click.lockedUntil + INSISTING_MS
}

/**
 * Tells the guard that data is being loaded. `isAwaited` says whether the screen still waits for it. The caller calls
 * the returned function when the load has ended.
 */
export function trackLoad(isAwaited: () => boolean): () => void {
  runningLoads.add(isAwaited)
  return () => {
    runningLoads.delete(isAwaited)
    lastLoadEndedAt = performance.now()
  }
}
