import { ecDriveApi } from '@/core/api/ec/drive'
import { MOBILE_PATTERN, type Id } from '@/core/records/common'
import type { DriveSignupStatus, DriveSignupWrite } from '@/core/records/ec/drive'
import { useAuthStore } from '@/core/session/auth'
import { useOnce } from '@/core/use/once'

const CANCELLED: DriveSignupStatus = 2

export const isMobileNumber = (phone: string): boolean => MOBILE_PATTERN.test(phone)

/**
 * Signs up once. After a lost response, the receipt comes from the user's list of signups. `reload` loads the
 * activity again after every attempt, because other users take places too.
 */
export function useSignup(reload: () => void) {
  const auth = useAuthStore()
  const { create, isResultUnknown } = useOnce()

  /** The user's signups that aren't cancelled. Guests have none; signing up asks them to sign in. */
  async function activeSignups(activityId: Id) {
    const ownSignups = auth.isLogin ? await ecDriveApi.mySignups() : []
    return ownSignups.filter((one) => one.activityId === activityId && one.status !== CANCELLED)
  }

  async function signUp(request: DriveSignupWrite) {
    const done = await create({
      request,
      about: `drive activity ${request.activityId} of ${auth.userId}`,
      send: () => ecDriveApi.signup(request),
      findSimilar: () => activeSignups(request.activityId),
      idField: 'signupNo',
      reload,
      failed: '报名失败',
    })
    if (!done) return undefined
    return {
      tip: done.reply?.tip || '报名成功',
      signupNo: (done.reply ?? done.found)?.signupNo,
      isEarlierRequest: done.isEarlierRequest,
    }
  }

  return { signUp, isResultUnknown }
}
