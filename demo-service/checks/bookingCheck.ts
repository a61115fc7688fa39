import { maskName } from '../core/visitors'
import { bookings, stateOf } from '../ec/bookings/bookingBook'
import { admitted, DEBOUNCE_MS, refused, repeated, type CodeReader } from './checkResult'

/** Admits visitors who have booked a show or a ride, by the code on their phone. */
export const readBooking: CodeReader = ({ scope }, { qrcode, ticketNo, idNo, phone, atTurnstile }) => {
  // Staff may type the code into the input for ID and phone numbers.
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
  // A booking doesn't include a park ticket, and a check at the turnstile would use it up.
  if (atTurnstile) return refused(`预约码不含入园门票，请到${venue}出示`, facts)
  const { status, statusText } = stateOf(scope, booking)
  if (status > 1) return refused(`该预约${statusText}`, facts)
  if (sessionDate > scope.day()) return refused(`未到预约日期，请于 ${sessionDate} 到场`, facts)
  const isSecondScan = !!useTime && scope.now() - useTime < DEBOUNCE_MS
  if (status && !isSecondScan) return repeated('该预约已核销', facts)
  Object.assign(booking, { status: 1, useTime: useTime ?? scope.now() })
  const msg = `${bizName} ${qty} 人，请通行`
  return admitted({ ...facts, msg, qty, voiceText: msg })
}
