import { ref } from 'vue'
import { authApi } from '@/core/api/accounts'
import { messageOf } from '@/core/http'
import { MOBILE_PATTERN } from '@/core/records/common'
import { useCountdown } from './interval'
import { voice } from './voice'

const WAIT_SECONDS = 60

/** The button that asks for an SMS code: one request at a time, then a minute's wait. */
export function useSmsCode() {
  const busy = ref(false)
  const { secondsLeft, start: startWaiting } = useCountdown(WAIT_SECONDS)

  async function request(typedPhone: string): Promise<void> {
    if (busy.value || secondsLeft.value) return
    const phone = typedPhone.trim()
    if (!MOBILE_PATTERN.test(phone)) return voice.tell('请先输入正确的 11 位手机号', 'warning')
    busy.value = true
    try {
      const reply = await authApi.smsCode(phone)
      voice.tell(reply?.tip || '验证码已发送，请查收短信', 'success')
      startWaiting()
    } catch (error) {
      voice.tell(messageOf(error, '发送验证码失败'), 'error')
    } finally {
      busy.value = false
    }
  }

  return { busy, secondsLeft, request }
}
