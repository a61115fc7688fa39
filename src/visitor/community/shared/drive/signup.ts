import { ecDriveApi } from '@/core/api/ec/drive'
import { MOBILE_PATTERN, type Id } from '@/core/records/common'
import type { DriveSignupWrite } from '@/core/records/ec/drive'
import { useAuthStore } from '@/core/session/auth'
import { useOnce } from '@/core/use/once'

export const isMobile = (phone: string): boolean => MOBILE_PATTERN.test(phone)

/**
 * Signs up once, also when the answer gets lost; then the receipt is what the visitor's own list knows. `reload`
 * reads the activity again after every end: others take places too.
 */
export function useSignup(reload: () => void) {
  const auth = useAuthStore()
  const { create, unsure } = useOnce()

  /** Guests have no list; the service leads them to the sign-in. */
  async function liveSignups(activityId: Id) {
    const own = auth.isLogin ? await ecDriveApi.mySignups() : []
    return own.filter((one) => one.activityId === activityId && one.status !== 2)
  }

  async function signUp(request: DriveSignupWrite) {
    const done = await create({
      request,
      about: `drive activity ${request.activityId} of ${auth.userId}`,
      send: () => ecDriveApi.signup(request),
      alike: () => liveSignups(request.activityId),
      idField: 'signupNo',
      reload,
      failed: '报名失败',
    })
    return (
      done && {
        tip: done.reply?.tip || '报名成功',
        signupNo: (done.reply ?? done.found)?.signupNo,
        isOther: done.isOther,
      }
    )
  }

  return { signUp, unsure }
}
