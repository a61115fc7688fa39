import { useWriting } from '@/visitor/shared/keptTyping'
import { emptyLine } from '../shared/travellers'

/**
 * What is typed about the travellers of a booking, one line for each ticket. It waits while the visitor signs
 * in, looks after the saved travellers or gets a coupon.
 */
export const useTravellerLines = () =>
  useWriting(() => [emptyLine()], { detours: ['/ec/h5/visitor', '/ec/h5/coupons'] })
