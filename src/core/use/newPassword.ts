import { isRefusal } from '@/core/http'
import { failureSentence } from './failure'
import { voice } from './voice'

/**
 * Sends a new password. No record tells whether it arrived, and a second try would be refused for the old
 * password or the used code: so whoever got no answer is told to try the new one.
 */
export async function sendNewPassword<T>(
  send: () => Promise<T>,
  failed: string,
): Promise<{ reply: T } | undefined> {
  try {
    return { reply: await send() }
  } catch (error) {
    const sentence = failureSentence(error, failed)
    if (isRefusal(error)) voice.tell(sentence, 'error')
    else await voice.inform('服务没有答复，新密码可能已经生效。登录时请先试新密码，再试原密码。')
  }
}
