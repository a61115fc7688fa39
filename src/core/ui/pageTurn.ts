/*
 * How a page gives way to the next: the old one leaves, and only then the new one enters, 0.18 s each. The
 * new one is built at once, unseen in the same place, so that its data is on the way meanwhile.
 *
 * By script, because a class that changes on a whole page has the browser work out the style of everything in
 * it again, several times for each click.
 */

import { wantsCalm } from '@/core/lib/motion'

const DURATION = 180
const TIMING = { duration: DURATION, easing: 'ease' }

export function leave(page: Element, done: () => void): void {
  if (wantsCalm()) return done()
  // Until it has gone, a press meets what can be seen.
  ;(page as HTMLElement).style.zIndex = '1'
  const exit = page.animate({ opacity: 0, transform: 'translateY(-4px)' }, { ...TIMING, fill: 'forwards' })
  void exit.finished.then(done)
}

export function enter(page: Element): void {
  if (wantsCalm()) return
  const unseen = { opacity: 0, transform: 'translateY(8px)' }
  page.animate([unseen, {}], { ...TIMING, delay: DURATION, fill: 'backwards' })
}
