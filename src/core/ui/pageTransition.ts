/*
 * The transition between two pages: the old one fades out, then the new one fades in, 0.18 s each. The new page is
 * rendered at once, but invisible, so that it can load its data meanwhile.
 *
 * It is an animation by script, not by CSS classes: a class that changes on the page's root makes the browser calculate
 * the styles of the whole page again, several times for each click.
 */

import { prefersReducedMotion } from '@/core/lib/motion'

const DURATION_MS = 180
const TIMING = { duration: DURATION_MS, easing: 'ease' }

export function leave(page: Element, done: () => void): void {
  if (prefersReducedMotion()) return done()
  // Above the new page, so that clicks hit the page that is visible.
  ;(page as HTMLElement).style.zIndex = '1'
  const fadeOut = page.animate({ opacity: 0, transform: 'translateY(-4px)' }, { ...TIMING, fill: 'forwards' })
  void fadeOut.finished.then(done)
}

export function enter(page: Element): void {
  if (prefersReducedMotion()) return
  const invisible = { opacity: 0, transform: 'translateY(8px)' }
  page.animate([invisible, {}], { ...TIMING, delay: DURATION_MS, fill: 'backwards' })
}
