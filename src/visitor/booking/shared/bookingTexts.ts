import type { ServiceBooking } from '@/core/records/ec/bookings'
import { dayText } from './days'

type Kind = Pick<ServiceBooking, 'bizType'>

/** Whatever isn't a show takes its visitors somewhere. */
export const isShow = ({ bizType }: Kind): boolean => bizType === 'SHOW'

export const placeName = (booking: Kind): string => (isShow(booking) ? '剧场' : '上车点')

/** 03 月 09 日 19:30-20:40 */
export const sessionText = ({ sessionDate, sessionTime }: ServiceBooking): string =>
  `${dayText(sessionDate)} ${sessionTime ?? ''}`.trim()
