import type { ServiceBooking } from '@/core/records/ec/bookings'
import { dayText } from './days'

type Kind = Pick<ServiceBooking, 'bizType'>

/** Any other booking is for a transit line. */
export const isShow = ({ bizType }: Kind): boolean => bizType === 'SHOW'

/** Label of a booking's `venue`: the theatre or the boarding point. */
export const venueLabel = (booking: Kind): string => (isShow(booking) ? '剧场' : '上车点')

/** Like "03 月 09 日 19:30-20:40". */
export const sessionText = ({ sessionDate, sessionTime }: ServiceBooking): string =>
  `${dayText(sessionDate)} ${sessionTime ?? ''}`.trim()
