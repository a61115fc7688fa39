/*
 * Connects `smsCodeWith` to toasts: `tone` names the method of `message` that shows the sentence.
 */
import { message } from '@/core/ui/toast'
import { smsCodeWith } from '@/core/use/smsCode'

export const useSmsCode = smsCodeWith((sentence, tone) => void message[tone](sentence))
