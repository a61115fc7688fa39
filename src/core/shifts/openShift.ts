import { ApiError, ERROR_CODES } from '@/core/http'
import { attempt } from '@/core/ui/actions'
import { message } from '@/core/ui/message'

const isOpenAlready = (error: unknown) =>
  error instanceof ApiError && error.code === ERROR_CODES.SHIFT_ALREADY_OPEN

/**
 * Opens a cash shift and says how it went. Nothing comes back after a failure; a shift that was open
 * already is none for its user, and like a new one it can be shown.
 */
export async function openShift(open: () => Promise<unknown>): Promise<{ isNew: boolean } | undefined> {
  const done = await attempt(
    () =>
      open().then(
        () => ({ isNew: true }),
        (error: unknown) => {
          if (isOpenAlready(error)) return { isNew: false }
          throw error
        },
      ),
    '开班失败',
  )
  if (done?.reply.isNew) message.success('开班成功')
  else if (done) message.info('当前已有进行中的班次')
  return done?.reply
}
