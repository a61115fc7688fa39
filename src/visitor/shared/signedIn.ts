import { useAuthStore } from '@/core/session/auth'
import { goLogin } from '@/core/session/goLogin'
import { toast, type ToastTone } from '@/visitor/ui'

/** Before what only members can do: it tells a guest why, and leads to the login page. */
export async function isSignedIn(why: string, tone?: ToastTone): Promise<boolean> {
  if (useAuthStore().isLogin) return true
  toast(why, tone)
  await goLogin()
  return false
}
