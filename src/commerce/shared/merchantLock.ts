import { ApiError, ERROR_CODES } from '@/core/http'

export const BACK_OFFICE_CLOSED = '商家运营管理后台尚未开通'

/** Advice for a page that the platform grants as a panel. */
export const panelAdvice = (panel: string): string =>
  `请联系平台超级管理员在「商家运营授权」中为本店开通，并勾选「${panel}」面板`

/** Either the reply, or in `lock` the reason why the page is locked. */
interface ReplyOrLock<T> {
  reply?: T
  lock?: string
}

/** Returns a `lock` if the back office is closed for the merchant. Rethrows other errors. */
export async function unlessLocked<T>(load: Promise<T>): Promise<ReplyOrLock<T>> {
  try {
    return { reply: await load }
  } catch (error) {
    const codes: readonly number[] = ERROR_CODES.MERCHANT_OPS_CLOSED
    if (error instanceof ApiError && codes.includes(error.code)) {
      return { lock: error.msg || BACK_OFFICE_CLOSED }
    }
    throw error
  }
}

/** For lists on a page that shows the lock itself. */
export const emptyIfLocked = async <T>(load: Promise<T>): Promise<T | undefined> =>
  (await unlessLocked(load)).reply
