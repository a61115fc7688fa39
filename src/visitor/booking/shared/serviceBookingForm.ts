/** The form for booking a show or a transit line. */
export const emptyServiceBooking = () => ({ qty: 1, contactName: '', phone: '', remark: '' })

export type ServiceBookingForm = ReturnType<typeof emptyServiceBooking>
