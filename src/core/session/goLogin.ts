import { ref } from 'vue'
import type { Router } from 'vue-router'
import { loginRedirect } from './consoles'

let router: Router | undefined

/** Start-up hands the router over here, so that plain functions can lead to the login page. */
export const useLoginRouter = (used: Router): void => void (router = used)

/** Why the login page opened by itself; it shows the sentence until it is left. */
export const loginReason = ref('')

/** Opens the login page for a path, or for the current one, with the way back. */
export async function goLogin(path?: string, reason = ''): Promise<void> {
  loginReason.value = reason
  await router?.push(loginRedirect(path || router.currentRoute.value.fullPath || ''))
}
