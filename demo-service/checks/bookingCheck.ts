import { maskName } from '../core/visitors'
import { bookings, stateOf } from '../ec/bookings/bookingBook'
import { admitted, DEBOUNCE_MS, refused, repeated, type CodeReader } from './checkResult'

/** Lets in who has booked a show or a ride, by the code that the phone shows. */
export const readBooking: CodeReader = ({ scope }, { qrcode, ticketNo, idNo, phone, atTurnstile }) => {
  // Read out, it is typed into the box for ID cards and phone numbers.
  const code = (qrcode ?? ticketNo ?? idNo ?? phone ?? '').trim()
  const booking = bookings(scope)
    .where(({ verifyCode }) => verifyCode === code)
    .at(-1)
  if (!booking) return undefined

  const { bizName, bookingNo, contactName, sessionDate, venue, qty, useTime } = booking
  const facts = {
    ticketTypeDesc: bizName,
    holderName: maskName(contactName),
    bookDate: sessionDate,
    orderNo: bookingNo,
  }
  // Nobody has paid for it yet, and read here it would be used up.
  if (atTurnstile) return refused(`预约码不含入园门票，请到${venue}出示`, facts)
  const { status, statusText } = stateOf(scope, booking)
  if (status > 1) return refused(`该预约${statusText}`, facts)
  if (sessionDate > scope.day()) return refused(`未到预约日期，请于 ${sessionDate} 到场`, facts)
  if (status && !(useTime && scope.now() - useTime < DEBOUNCE_MS)) return repeated('该预约已核销', facts)
  Object.assign(booking, { status: 1, useTime: useTime ?? scope.now() })
  const msg = `${bizName} ${qty} 人，请通行`
  return admitted({ ...facts, msg, qty, voiceText: msg })
}
