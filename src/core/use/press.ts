/*
 * A second press never meets something else. In quick succession, a press at the same place counts only when
 * it hits what the first one hit; and what was pressed to change something takes no other press until the
 * change is done and could be seen. A double click on "delete" would otherwise delete the next row as well.
 */

/** Within this time people press again without having looked. */
export const UNSEEN_MS = 500
const SAME_PLACE_PX = 24

const held = new Set<Element>()
/** What is being pressed, as long as its click is being handled. */
let pressed: Element | undefined

const thingAt = (target: Element): Element =>
  target.closest('label')?.control ?? target.closest('button, a, input, select, [role], li, td') ?? target

function drop(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** Watches every press of the client, by pointer and by key. Start-up calls it once. */
export function guardPresses(): void {
  guardClicks()
  guardKeys()
}

/**
 * A key presses what has the focus, and the focus moves by itself: into a question, to the next button. Whoever
 * holds the key down, or presses it again at once, means the first thing; any other key shows that they look.
 */
function guardKeys(): void {
  let last: { at: number; thing: Element } | undefined

  function judge(event: KeyboardEvent): void {
    if (event.key !== 'Enter' && event.key !== ' ') return void (last = undefined)
    const thing = thingAt(event.target as Element)
    const { timeStamp: at, repeat } = event
    const first = last && (repeat || at - last.at < UNSEEN_MS) ? last.thing : thing
    last = { at, thing: first }
    if (thing !== first) drop(event)
  }

  window.addEventListener('keydown', judge, { capture: true })
}

function guardClicks(): void {
  let last = { at: -Infinity, x: 0, y: 0, thing: undefined as Element | undefined }

  function judge(event: MouseEvent): void {
    const thing = thingAt(event.target as Element)
    const { timeStamp: at, clientX: x, clientY: y } = event
    // Keys press without a place, and so does a label its control.
    const hasPlace = event.detail > 0
    const follows = hasPlace && at - last.at < UNSEEN_MS && Math.hypot(x - last.x, y - last.y) < SAME_PLACE_PX
    const meetsOther = follows && thing !== last.thing
    if (hasPlace) last = { at, x, y, thing: follows ? last.thing : thing }
    if (meetsOther || held.has(thing)) return drop(event)
    pressed = thing
    setTimeout(() => (pressed = undefined))
  }

  window.addEventListener('click', judge, { capture: true })
}

/** Holds what has just been pressed until `work` is done and a moment longer. */
export async function holdPressed<T>(work: () => T | Promise<T>): Promise<T> {
  const thing = pressed
  if (!thing) return work()
  held.add(thing)
  try {
    return await work()
  } finally {
    setTimeout(() => held.delete(thing), UNSEEN_MS)
  }
}
