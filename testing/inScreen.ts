import { onTestFinished } from 'vitest'
import { createApp, type App } from 'vue'

/** Enters a screen that does nothing but use a composable, and can leave it again; the test's end leaves it too. */
export function inScreen<T>(use: () => T): { used: T; leave: () => void } {
  let used: T | undefined
  let screen: App | undefined = createApp({
    setup() {
      used = use()
      return () => null
    },
  })
  screen.mount(document.createElement('div'))
  function leave(): void {
    screen?.unmount()
    screen = undefined
  }
  onTestFinished(leave)
  return { used: used as T, leave }
}
