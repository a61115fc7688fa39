/*
 * A second press never meets something else. In quick succession, a press at the same place counts only when
 * it hits what the first one hit; and where something was pressed to change something, no press counts until
 * the change is done and could be seen. An impatient click on "delete" would otherwise delete the next row.
 * Nobody is kept waiting by pressing on, and whoever types or presses something else has looked.
 */

/** Within this time people press again without having looked. */
export const UNSEEN_MS = 500
/** So long a change must have stood there before a press is meant for it. */
export const SEEN_MS = 700
/** Whoever goes on pressing something new for so long does mean it. */
const INSISTING_MS = 2000
/** What was meant once, by key or by a double click, may count twice within this time. */
const BOUNCE_MS = 200
/** A mouse hardly moves between two presses; a thumb misses its own last place by half its width. */
const placePx = () => (matchMedia('(pointer: coarse)').matches ? 48 : 24)
const LOOK_EVERY_MS = 50
/** A list that takes longer to come back doesn't hold its place any more. */
const LONGEST_LOAD_MS = 10_000

interface Press {
  thing: Element
  /** Its words. A button may come to mean something else: "下架" where "上架" stood. */
  says: string | null
  x: number
  y: number
  /** Its place on the screen. A thumb hits a large button anywhere. */
  box: DOMRect
  /** Keys press without a place, and so does a label its control. */
  hasPlace: boolean
  /** What it changed is about to show: whatever stands at its place by then is something else. */
  isDone?: boolean
  /** When it can be taken as seen. */
  until?: number
  /** When it is taken as seen even by whoever goes on pressing what is new there. */
  latest?: number
  /** It moves others into its place: rows of a list, which look alike. */
  movesOthers?: boolean
}

const held = new Set<Press>()
/** What is being pressed, as long as its click is being handled. */
let pressed: Press | undefined
/** Data on its way, and whether its screen still waits for it. What follows a change can only be seen with it. */
const loads = new Set<() => boolean>()
/** When data last came: nobody has seen yet what it shows. */
let shownAt = -Infinity

/** Any part of a select is its field, but for the crosses, which take away what is chosen. */
const THINGS = 'button, a, input, textarea, select, .el-select, .el-select__clear, [role], li, td'

function thingAt(target: Element): Element {
  const thing = target.closest('label')?.control ?? target.closest(THINGS) ?? target
  return (thing.matches('.el-select') && thing.querySelector('input')) || thing
}

/** Whether something pressed before keeps this press from counting. */
function isHeld(press: Press, at: number): boolean {
  for (const one of held) {
    if (one.until && at > one.until) held.delete(one)
    else if (one.thing === press.thing || (one.isDone && isSamePlace(one, press) && !isStillThere(one))) {
      const isOther = one.movesOthers || one.thing !== press.thing || one.says !== press.says
      if (one.until && isOther) one.until = Math.min(at + SEEN_MS, one.latest!)
      return true
    }
  }
  return false
}

/** What is done no longer holds anybody who looks. Rows that still have to move up can't have been seen. */
function noteLook(): void {
  for (const one of held) if (one.isDone && (one.until || !one.movesOthers)) held.delete(one)
}

const isSamePlace = ({ x, y, box, hasPlace }: Press, now: Press) =>
  hasPlace &&
  now.hasPlace &&
  (Math.hypot(x - now.x, y - now.y) < placePx() ||
    (now.x > box.left && now.x < box.right && now.y > box.top && now.y < box.bottom))

/** Nothing has come in its place: whoever presses beside it means something else. */
const isStillThere = ({ thing, x, y }: Press) => {
  const there = document.elementFromPoint(x, y)
  return !!there && thingAt(there) === thing
}

/** Each page has a way back of its own, at the same place: pressing on leads on back. */
const isWayBack = (thing: Element) => thing.getAttribute('aria-label') === '返回'
const isSameThing = (a: Element, b: Element) => a === b || (isWayBack(a) && isWayBack(b))

function drop(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** Watches every press of the client, by pointer and by key. Start-up calls it once; gives what ends the watch. */
export function guardPresses(): () => void {
  const watch = new AbortController()
  guardClicks(watch.signal)
  guardKeys(watch.signal)
  return () => {
    watch.abort()
    held.clear()
  }
}

const isField = (thing: Element) => thing.matches('input, textarea')
/** A press does nothing but open it: often a form's next choice, which the list of the one before had covered. */
const onlyOpens = (thing: Element) => isField(thing) && !thing.matches('[type=checkbox], [type=radio]')
/** The same button of the row that has moved up. */
const isNextRow = (thing: Element, meant: Element) =>
  !!thing.closest('li, tr') && thing.innerHTML === meant.innerHTML

/**
 * Presses that quickly follow each other are all meant for what the first of them hit. Something else in its
 * place counts once whoever presses on could see it there.
 */
function quickPresses(unseenMs: () => number) {
  let meant: Element | undefined
  let lastAt = 0
  let other: Element | undefined
  let metAt = 0
  return {
    meetUnseen(thing: Element, at: number, isHeldDown = false): boolean {
      // Whoever leaves a field with Enter knows where it leads, and many rows are removed one after the other.
      const isNext = !!meant && (isField(meant) || isNextRow(thing, meant))
      const limit = !isNext ? unseenMs() : isField(thing) ? BOUNCE_MS : UNSEEN_MS
      const follows = !!meant && (isHeldDown || at - lastAt < limit)
      if (!follows || !isNext) lastAt = at
      if (follows && !isSameThing(thing, meant!)) {
        if (thing !== other) metAt = at
        other = thing
        if (isHeldDown || at - metAt < INSISTING_MS) return true
      }
      meant = thing
      other = undefined
      return false
    },
    end: () => void (meant = undefined),
  }
}

/** A key presses what has the focus, and the focus moves by itself: into a question, to the next button. */
function guardKeys(signal: AbortSignal): void {
  const presses = quickPresses(() => UNSEEN_MS)

  function judge(event: KeyboardEvent): void {
    const { key, target, timeStamp, repeat } = event
    if (key !== 'Enter' && key !== ' ') presses.end()
    else if (presses.meetUnseen(thingAt(target as Element), timeStamp, repeat)) drop(event)
  }

  // The document doesn't hear the Enter of a scan, which nobody has pressed.
  document.addEventListener('keydown', judge, { capture: true, signal })
}

function guardClicks(signal: AbortSignal): void {
  const presses = quickPresses(() => (performance.now() - shownAt < SEEN_MS ? LONGEST_LOAD_MS : SEEN_MS))
  let last: Press | undefined
  let lastAt = -Infinity
  let meant: Press | undefined

  /** Whether something else has come between the finger and what it pressed before. */
  function meetsUnseen(press: Press, at: number): boolean {
    if (!press.hasPlace) return false
    if (last && (!isSamePlace(last, press) || (meant && isStillThere(meant)))) presses.end()
    last = press
    const isUnseen = presses.meetUnseen(press.thing, at)
    if (!isUnseen) meant = press
    return isUnseen
  }

  function judge(event: MouseEvent): void {
    const { clientX: x, clientY: y, detail, timeStamp } = event
    const thing = thingAt(event.target as Element)
    const box = thing.getBoundingClientRect()
    const press: Press = { thing, says: thing.textContent, x, y, box, hasPlace: detail > 0 }
    if (isHeld(press, timeStamp)) return drop(event)
    const isDouble = timeStamp - lastAt < BOUNCE_MS
    lastAt = timeStamp
    const isUnseen = meetsUnseen(press, timeStamp)
    if (isUnseen && (isDouble || !onlyOpens(thing))) return drop(event)
    if (!isUnseen) noteLook()
    pressed = press
    setTimeout(() => (pressed = undefined))
  }

  function onInput(): void {
    if (pressed) return // A box that is ticked by the press itself.
    presses.end()
    noteLook()
  }

  window.addEventListener('click', judge, { capture: true, signal })
  window.addEventListener('input', onInput, { capture: true, signal })
}

/**
 * Holds what has just been pressed, and its place, until `work` is done, the lists have come back, and a moment
 * longer. When nothing was done, nothing has changed, and the next press counts at once.
 */
export async function holdPressed<T>(
  work: () => T | Promise<T>,
  { isDone = () => true, movesOthers }: { isDone?: (result: T) => boolean; movesOthers?: boolean } = {},
): Promise<T> {
  const press = pressed
  if (!press) return work()
  held.add(press)
  try {
    const result = await work()
    press.isDone = isDone(result)
    return result
  } finally {
    if (!press.isDone) held.delete(press)
    press.movesOthers = movesOthers
    const latest = performance.now() + LONGEST_LOAD_MS
    const release = () => {
      if ([...loads].some((isAwaited) => isAwaited()) && performance.now() < latest)
        setTimeout(release, LOOK_EVERY_MS)
      else {
        press.until = performance.now() + SEEN_MS
        press.latest = press.until + INSISTING_MS
      }
    }
    // The screen begins to load anew once it knows that the work is done.
    setTimeout(release)
  }
}

/** Notes data that is on its way; gives what says that it has come. */
export function noteLoad(isAwaited: () => boolean): () => void {
  loads.add(isAwaited)
  return () => {
    loads.delete(isAwaited)
    shownAt = performance.now()
  }
}
