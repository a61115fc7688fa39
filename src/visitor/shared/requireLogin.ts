import { useAuthStore } from '@/core/session/auth'
import { goLogin } from '@/core/session/goLogin'
import { toast, type ToastTone } from '@/visitor/ui'

/** Returns true for a signed-in visitor. A guest sees the `reason` in a toast, and then the login page. */
export async function requireLogin(reason: string, tone?: ToastTone): Promise<boolean> {
  if (useAuthStore().isLogin) return true
  toast(reason, tone)
  await goLogin()
  return false
}
