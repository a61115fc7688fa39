import { ref } from 'vue'
import { authApi } from '@/core/api/accounts'
import { messageOf } from '@/core/http'
import { MOBILE_PATTERN } from '@/core/records/common'
import { feedback } from './feedback'
import { useCountdown } from './interval'

const WAIT_SECONDS = 60

/** For the button that requests an SMS code: one request at a time, and none for a minute after a success. */
export function useSmsCode() {
  const busy = ref(false)
  const { secondsLeft, start: startWaiting } = useCountdown(WAIT_SECONDS)

  async function request(typedPhone: string): Promise<void> {
    if (busy.value || secondsLeft.value) return
    const phone = typedPhone.trim()
    if (!MOBILE_PATTERN.test(phone)) return feedback.showMessage('请先输入正确的 11 位手机号', 'warning')
    busy.value = true
    try {
      const reply = await authApi.smsCode(phone)
      feedback.showMessage(reply?.tip || '验证码已发送，请查收短信', 'success')
      startWaiting()
    } catch (error) {
      feedback.showMessage(messageOf(error, '发送验证码失败'), 'error')
    } finally {
      busy.value = false
    }
  }

  return { busy, secondsLeft, request }
}
