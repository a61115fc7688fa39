import { ApiError, ERROR_CODES } from '@/core/http'

export const BACK_OFFICE_CLOSED = '商家运营管理后台尚未开通'

/** Whom a merchant asks for a page that the platform opens as one of its panels. */
export const panelAdvice = (panel: string): string =>
  `请联系平台超级管理员在「商家运营授权」中为本店开通，并勾选「${panel}」面板`

/** What a page of the merchant's loads, or the sentence that says why the platform keeps it closed. */
interface Unlocked<T> {
  reply?: T
  lock?: string
}

/** Any other failure stays one. */
export async function unlessLocked<T>(load: Promise<T>): Promise<Unlocked<T>> {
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

/** For a list on a page that says itself why it is closed. */
export const emptyIfLocked = async <T>(load: Promise<T>): Promise<T | undefined> =>
  (await unlessLocked(load)).reply
