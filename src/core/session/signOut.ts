import { useRoute, useRouter } from 'vue-router'
import { useAuthStore } from './auth'
import { consoleOfRoute, loginPathOf } from './consoles'

export interface SignOutOptions {
  confirmButtonText?: string
  /** Asks the user about unsaved data; false cancels signing out. */
  mayLeave?: () => Promise<boolean>
  /** Called after signing out, to clear data of the user that the console has stored. */
  onSignedOut?: () => void
}

/** Returns a function that asks for confirmation, signs out and opens the console's login page. */
export function useSignOut() {
  const auth = useAuthStore()
  const route = useRoute()
  const router = useRouter()

  return async ({
    confirmButtonText = '退出',
    mayLeave,
    onSignedOut,
  }: SignOutOptions = {}): Promise<void> => {
    if (mayLeave && !(await mayLeave())) return
    const { confirmed } = await import('@/core/ui/actions')
    if (!(await confirmed('确定要退出登录吗？', { title: '退出确认', confirmButtonText }))) return
    const loginPath = loginPathOf(consoleOfRoute(route))
    await auth.logout()
    onSignedOut?.()
    await router.replace(loginPath)
  }
}
