/*
 * Runs the client's API functions against the demo service and follows bookings from creation to
 * the gate: capacity, cancellation, expiry, admission by code, privacy and input. callAs signs a
 * user in and later API calls act as that user, so their order matters wherever a test switches
 * users. Handing the same service to callAs keeps its bookings. Tests that depend on the time give
 * createDemoService a clock of their own.
 */
import { expect, it } from 'vitest'
import { callAs, passwordOf } from '#testing'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { createDemoService } from '#demo/index'
import { checkApi } from '@/core/api/checks'
import { ecBookingApi } from '@/core/api/ec/bookings'
import { ecMyOrderApi } from '@/core/api/ec/orders'
import { pageRows } from '@/core/lib/paging'
import type { ServiceBookingRequest } from '@/core/records/ec/bookings'
import { performances } from './showBook'

const request = { phone: '13900010009', contactName: '' }

/**
 * Picks the last session listed: it is four days ahead and has no seeded bookings, so it is on
 * sale at any hour and `seats` equals the seats left.
 */
async function lastSession(seats: number) {
  const service = await callAs('tourist01')
  const session = (await ecBookingApi.shows()).at(-1)!
  performances(service.world.tenant(DEMO_TENANT_ID)).change(session.sessionId, { seats })
  // Asks again on each call, since the number is computed from the bookings.
  const left = async () =>
    (await ecBookingApi.shows()).find(({ sessionId }) => sessionId === session.sessionId)!.leftSeat
  const book = (qty: number) =>
    ecBookingApi.createBooking({ ...request, bizType: 'SHOW', bizId: String(session.sessionId), qty })
  return { service, session, left, book }
}

it('gives the last seats to the first of two simultaneous bookings, and frees them on cancellation', async () => {
  const { left, book } = await lastSession(3)
  // Both requests start before either is awaited. The first takes 2 of the 3 seats.
  const both = await Promise.allSettled([book(2), book(2)])
  expect(both).toMatchObject([
    { status: 'fulfilled', value: { status: 0, statusText: '待使用', qty: 2 } },
    { status: 'rejected', reason: { msg: '余位不足，仅剩 1 位' } },
  ])
  expect(await left()).toBe(1)
  const [booked] = await ecBookingApi.myBookings(0)
  await ecBookingApi.cancelBooking(booked!.bookingNo)
  // Repeated on purpose: the second cancellation must succeed without freeing the two seats twice.
  await ecBookingApi.cancelBooking(booked!.bookingNo)
  expect(await left()).toBe(3)
})

it('refuses to cancel a booking after its start, and shows it as expired after its end', async () => {
  // `now` reads this variable, so signInAt has to set it before it signs in.
  let time = ''
  const service = createDemoService({ password: passwordOf, now: () => Date.parse(`2027-03-09T${time}`) })
  const signInAt = (now: string) => {
    time = now
    return callAs('tourist01', service)
  }
  await signInAt('09:00')
  // At 09:00 the first session at 19:30 in the list is today's. It ends at 20:40.
  const tonight = (await ecBookingApi.shows()).find(({ startTime }) => startTime === '19:30')!
  const { bookingNo } = await ecBookingApi.createBooking({
    ...request,
    bizType: 'SHOW',
    qty: 1,
    bizId: String(tonight.sessionId),
  })
  // The seeded bookings of this visitor are cancelled or used, so the new one is the only one that
  // can be open.
  const isOpen = async () => (await ecBookingApi.myBookings(0)).length === 1
  // Both limits are tested at the exact minute: at the start a booking is still open but can't be
  // cancelled, at the end it has expired.
  await signInAt('19:30')
  await expect(ecBookingApi.cancelBooking(bookingNo)).rejects.toThrow('该场次已开演，不能取消')
  expect(await isOpen()).toBe(true)
  await signInAt('20:40')
  await expect(ecBookingApi.cancelBooking(bookingNo)).rejects.toThrow('该预约已过期，不能取消')
  expect(await isOpen()).toBe(false)
  expect(await ecBookingApi.myBookings()).toContainEqual(
    expect.objectContaining({ bookingNo, statusText: '已过期' }),
  )
  // Bookings also appear among the orders, where an expired one is found under '4', although its
  // own status is 3.
  expect(pageRows(await ecMyOrderApi.list({ page: 1, size: 50, status: '4' }))).toContainEqual(
    expect.objectContaining({ orderNo: bookingNo, statusText: '已过期' }),
  )
})

it('admits a booking once, on its day and at its venue, by the code that the phone shows', async () => {
  const clock = { now: Date.parse('2027-03-09T09:00') }
  const service = createDemoService({ password: passwordOf, now: () => clock.now })
  await callAs('tourist01', service)
  // At 09:00 the first four sessions are today's three and tomorrow's first, so the first and the
  // fourth are the same show on two days.
  const codes = (await ecBookingApi.shows()).slice(0, 4).map(async ({ sessionId: bizId }) => {
    const show = { bizType: 'SHOW', bizId: String(bizId), qty: 2 } as const
    return (await ecBookingApi.createBooking({ ...request, ...show })).verifyCode
  })
  const [today, , , tomorrow] = await Promise.all(codes)
  await callAs('gate01', service)
  // Moves the clock before it scans, so `seconds` is the time since the previous scan.
  const lightFor = async (qrcode = '', seconds = 0) => {
    clock.now += seconds * 1000
    return (await checkApi.verify({ method: 'qrcode', qrcode }))!.lightColor
  }
  expect(await lightFor(tomorrow)).toBe('red')
  // The first device is a turnstile at the park's entrance.
  const atEntrance = await checkApi.verify({ method: 'qrcode', qrcode: today, deviceId: 1 })
  // A refused scan must not use up the booking: the next one, without this device, is green.
  expect(atEntrance).toMatchObject({ lightColor: 'red', msg: '预约码不含入园门票，请到海豹湾观景台出示' })
  expect(await lightFor(today)).toBe('green')
  // Two seconds after admission the code is still green, a further minute later it is yellow.
  expect(await lightFor(today, 2)).toBe('green')
  expect(await lightFor(today, 60)).toBe('yellow')
  // The code is also found when it is typed as an identity or phone number. Yellow, as it has been
  // used by now.
  for (const typed of [
    { method: 'idcard', idNo: today },
    { method: 'phone', phone: today },
  ] as const)
    expect(await checkApi.verify(typed)).toMatchObject({ lightColor: 'yellow' })
})

it('hides a booking from other visitors, who can’t cancel it', async () => {
  const { service, book, left } = await lastSession(3)
  const { bookingNo } = await book(2)
  await callAs('leader01', service)
  expect(await ecBookingApi.myBookings()).toEqual([])
  // The same message as for an unknown number, so the reply doesn't reveal that the booking
  // exists.
  await expect(ecBookingApi.cancelBooking(bookingNo)).rejects.toThrow('预约不存在')
  expect(await left()).toBe(1)
})

it.each<[string, Partial<ServiceBookingRequest>]>([
  ['每次可预约 1 到 10 位', { qty: 11 }],
  ['请填写正确的 11 位手机号', { phone: '12345678901' }],
  ['该线路不存在或已停运', { bizId: '99' }],
])('refuses an invalid booking with "%s"', async (sentence, wrong) => {
  await callAs('tourist01')
  const sound: ServiceBookingRequest = { ...request, bizType: 'TRANSIT', bizId: '1', qty: 1 }
  await expect(ecBookingApi.createBooking({ ...sound, ...wrong })).rejects.toThrow(sentence)
})
