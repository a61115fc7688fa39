import { useGuardedDraft } from '@/visitor/shared/draft'
import { emptyLine } from '../shared/travellers'

/**
 * The travellers in the booking form, one line for each ticket. They are kept while the visitor signs in,
 * manages the saved travellers or receives a coupon.
 */
export const useTravellerLines = () =>
  useGuardedDraft(() => [emptyLine()], { detours: ['/ec/h5/visitor', '/ec/h5/coupons'] })
