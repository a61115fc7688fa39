import { BOOKING_STATUS } from '../../../src/core/records/ec/bookings'
import type { MyOrderRow } from '../../../src/core/records/ec/orders'
import type { Call } from '../../core/call'
import { myBookings } from '../bookings/bookingBook'
import { SHOP_STATUS } from './shopOrders'

const bookingStatus = { 0: SHOP_STATUS.toUse, 1: SHOP_STATUS.verified, 2: SHOP_STATUS.cancelled } as const

/** Shows and lines within the park. */
const bookingRows = (call: Call): MyOrderRow[] =>
  myBookings(call)
    .all()
    .map((one) => ({
      bizType: one.bizType,
      bizTypeName: one.bizType === 'SHOW' ? '演出' : '交通',
      orderNo: one.bookingNo,
      status: bookingStatus[one.status],
      statusText: BOOKING_STATUS[one.status],
      title: one.bizName,
      subtitle: `${one.sessionDate} ${one.sessionTime} · ${one.qty} 人`,
      coverImage: one.coverImage,
      createTime: one.createTime,
      amountYuan: one.amountYuan,
      detailUrl: '/ec/h5/my-bookings',
    }))

/** What the caller has booked of the park's services, as the list of all orders shows it. */
export const serviceRows = (call: Call): MyOrderRow[] => bookingRows(call)
