import type { Router } from 'vue-router'

/**
 * Opens the page that follows the login page, and ends once it is there or can't be. Somebody who was sent
 * here by that very page goes back to it: standing in the history twice, it would take "back" two presses.
 */
export async function openNext(router: Router, page: string): Promise<void> {
  if (router.options.history.state.back !== page) return void (await router.replace(page).catch(() => {}))
  await new Promise<void>((resolve) => {
    const done = () => {
      for (const stop of stops) stop()
      resolve()
    }
    const stops = [router.afterEach(done), router.onError(done)]
    router.back()
  })
}
