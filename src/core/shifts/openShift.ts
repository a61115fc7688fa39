import { ApiError, ERROR_CODES } from '@/core/http'
import { attempt } from '@/core/ui/actions'
import { message } from '@/core/ui/message'

const isOpenAlready = (error: unknown) =>
  error instanceof ApiError && error.code === ERROR_CODES.SHIFT_ALREADY_OPEN

/**
 * Opens a cash shift, and shows a message. Returns undefined after a failure. "There is an open shift already" is not a
 * failure: it returns `isNew: false`, and the screen shows that shift.
 */
export async function openShift(open: () => Promise<unknown>): Promise<{ isNew: boolean } | undefined> {
  const openOrFind = () =>
    open().then(
      () => ({ isNew: true }),
      (error: unknown) => {
        if (isOpenAlready(error)) return { isNew: false }
        throw error
      },
    )
  const done = await attempt(openOrFind, '开班失败')
  if (done?.reply.isNew) message.success('开班成功')
  else if (done) message.info('当前已有进行中的班次')
  return done?.reply
}
