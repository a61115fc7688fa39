import { isRefusal } from '@/core/http'
import { failureMessage } from './failure'
import { feedback } from './feedback'

/**
 * Sends a new password. Without a response, no record shows whether it was saved, and a second try would be refused,
 * because the old password or the SMS code is no longer valid. So the user is told to try the new password at sign-in.
 */
export async function sendNewPassword<T>(
  send: () => Promise<T>,
  failed: string,
): Promise<{ reply: T } | undefined> {
  try {
    return { reply: await send() }
  } catch (error) {
    const sentence = failureMessage(error, failed)
    if (isRefusal(error)) feedback.showMessage(sentence, 'error')
    else await feedback.showNotice('服务没有答复，新密码可能已经生效。登录时请先试新密码，再试原密码。')
  }
}
