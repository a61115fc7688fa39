import { useRoute, useRouter } from 'vue-router'
import { useAuthStore } from './auth'
import { consoleOfRoute, loginPathOf } from './consoles'

export interface SignOutOptions {
  confirmButtonText?: string
  /** Asks about what would be lost with the session; no keeps it. */
  mayLeave?: () => Promise<boolean>
  /** Runs between signing out and the login page, for what a console remembers of its user. */
  whenOut?: () => void
}

/** Asks, signs out and leads to the login page of the console that was open. */
export function useSignOut() {
  const auth = useAuthStore()
  const route = useRoute()
  const router = useRouter()

  return async ({ confirmButtonText = '退出', mayLeave, whenOut }: SignOutOptions = {}): Promise<void> => {
    if (mayLeave && !(await mayLeave())) return
    const { confirmed } = await import('@/core/ui/actions')
    if (!(await confirmed('确定要退出登录吗？', { title: '退出确认', confirmButtonText }))) return
    const loginPath = loginPathOf(consoleOfRoute(route))
    await auth.logout()
    whenOut?.()
    await router.replace(loginPath)
  }
}
