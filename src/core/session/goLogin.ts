import { ref } from 'vue'
import type { Router } from 'vue-router'
import { loginRedirect } from './consoles'

let router: Router | undefined

/** Called at start-up, so that code outside of components can open the login page, too. */
export const setLoginRouter = (appRouter: Router): void => {
  router = appRouter
}

/** The text on the login page that explains why it has opened by itself; empty if the user opened it. */
export const loginReason = ref('')

/** Opens the login page. After signing in, the user returns to `path`, by default the current one. */
export async function goLogin(path?: string, reason = ''): Promise<void> {
  loginReason.value = reason
  await router?.push(loginRedirect(path || router.currentRoute.value.fullPath || ''))
}
