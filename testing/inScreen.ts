import { createApp, type App } from 'vue'

/** Enters a screen that does nothing but use a composable, and can leave it again. */
export function inScreen<T>(use: () => T): { used: T; leave: () => void } {
  let used: T | undefined
  const screen: App = createApp({
    setup() {
      used = use()
      return () => null
    },
  })
  screen.mount(document.createElement('div'))
  return { used: used as T, leave: () => screen.unmount() }
}
