import type { Router } from 'vue-router'

/**
 * Opens the next page after signing in. Resolves when it is open or has failed to open. If that page had led to the
 * login page, this goes back to it: otherwise it would be in the browser's history twice.
 */
export async function openNext(router: Router, page: string): Promise<void> {
  if (router.options.history.state.back !== page) {
    await router.replace(page).catch(() => {})
    return
  }
  await new Promise<void>((resolve) => {
    const finish = () => {
      for (const stop of stopListening) stop()
      resolve()
    }
    const stopListening = [router.afterEach(finish), router.onError(finish)]
    router.back()
  })
}
