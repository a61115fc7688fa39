import { onTestFinished } from 'vitest'
import { createApp, type App } from 'vue'

/** Mounts a component that only calls a composable. `leave` unmounts it; otherwise the end of the test does. */
export function mountComposable<T>(use: () => T): { used: T; leave: () => void } {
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
