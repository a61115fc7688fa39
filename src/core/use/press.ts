/*
 * A second press never meets something else. In quick succession, a press at the same place counts only when
 * it hits what the first one hit; and where something was pressed to change something, no press counts until
 * the change is done and could be seen. An impatient click on "delete" would otherwise delete the next row.
 * Nobody is kept waiting by pressing on, and whoever types or presses something else has looked.
 */

/** Within this time people press again without having looked. */
export const UNSEEN_MS = 500
/** So long a change must have stood there before a press is meant for it. */
const SEEN_MS = 700
const SAME_PLACE_PX = 24
const LOOK_EVERY_MS = 50
/** A list that takes longer to come back doesn't hold its place any more. */
const LONGEST_LOAD_MS = 10_000

interface Press {
  thing: Element
  x: number
  y: number
  /** Keys press without a place, and so does a label its control. */
  hasPlace: boolean
  /** What it changed is about to show: whatever stands at its place by then is something else. */
  isDone?: boolean
  /** When it can be taken as seen. */
  until?: number
  /** It moves others into its place, rows of a list: there, whoever goes on pressing hasn't looked. */
  movesOthers?: boolean
}

const held = new Set<Press>()
/** What is being pressed, as long as its click is being handled. */
let pressed: Press | undefined
/** Data on its way, and whether its screen still waits for it. What follows a change can only be seen with it. */
const loads = new Set<() => boolean>()

const thingAt = (target: Element): Element =>
  target.closest('label')?.control ?? target.closest('button, a, input, select, [role], li, td') ?? target

/** Whether something pressed before keeps this press from counting. */
function isHeld(press: Press, at: number): boolean {
  for (const one of held) {
    if (one.until && at > one.until) held.delete(one)
    else if (one.thing === press.thing || (one.isDone && isSamePlace(one, press))) {
      if (one.until && one.movesOthers) one.until = at + SEEN_MS
      return true
    }
  }
  return false
}

/** What is done no longer holds anybody who looks. Rows that still have to move up can't have been seen. */
function noteLook(): void {
  for (const one of held) if (one.isDone && (one.until || !one.movesOthers)) held.delete(one)
}

const isSamePlace = (a: Press, b: Press) =>
  a.hasPlace && b.hasPlace && Math.hypot(a.x - b.x, a.y - b.y) < SAME_PLACE_PX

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

/**
 * A key presses what has the focus, and the focus moves by itself: into a question, to the next button. Whoever
 * holds the key down, or presses it again at once, means the first thing; any other key shows that they look.
 */
function guardKeys(signal: AbortSignal): void {
  let last: { at: number; thing: Element } | undefined

  function judge(event: KeyboardEvent): void {
    if (event.key !== 'Enter' && event.key !== ' ') return void (last = undefined)
    const thing = thingAt(event.target as Element)
    const { timeStamp: at, repeat } = event
    const first = last && (repeat || at - last.at < UNSEEN_MS) ? last.thing : thing
    last = { at, thing: first }
    if (thing !== first) drop(event)
  }

  window.addEventListener('keydown', judge, { capture: true, signal })
}

function guardClicks(signal: AbortSignal): void {
  let last: Press | undefined
  let lastAt = -Infinity

  function judge(event: MouseEvent): void {
    const { clientX: x, clientY: y, detail, timeStamp } = event
    const press: Press = { thing: thingAt(event.target as Element), x, y, hasPlace: detail > 0 }
    const meetsOther =
      !!last && timeStamp - lastAt < UNSEEN_MS && isSamePlace(press, last) && press.thing !== last.thing
    if (meetsOther || isHeld(press, timeStamp)) return drop(event)
    noteLook()
    if (press.hasPlace) {
      last = press
      lastAt = timeStamp
    }
    pressed = press
    setTimeout(() => (pressed = undefined))
  }

  function onInput(): void {
    if (pressed) return // A box that is ticked by the press itself.
    last = undefined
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
      else press.until = performance.now() + SEEN_MS
    }
    // The screen begins to load anew once it knows that the work is done.
    setTimeout(release)
  }
}

/** Notes data that is on its way; gives what says that it has come. */
export function noteLoad(isAwaited: () => boolean): () => void {
  loads.add(isAwaited)
  return () => void loads.delete(isAwaited)
}
