import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { ecBookingApi } from '@/core/api/ec/bookings'
import type { ServiceBookingRequest } from '@/core/records/ec/bookings'
import { sessions } from './showBook'

const request = { phone: '13900010009', contactName: '' }

async function lastSession(seats: number) {
  const service = await callAs('tourist01')
  const session = (await ecBookingApi.shows()).at(-1)!
  sessions(service.world.tenant(DEMO_TENANT_ID)).change(session.sessionId, { seats })
  const left = async () =>
    (await ecBookingApi.shows()).find(({ sessionId }) => sessionId === session.sessionId)!.leftSeat
  const book = (qty: number) =>
    ecBookingApi.createBooking({ ...request, bizType: 'SHOW', bizId: String(session.sessionId), qty })
  return { service, session, left, book }
}

it('gives the last seats to one of two who press at once, and back when they are cancelled', async () => {
  const { left, book } = await lastSession(3)
  const both = await Promise.allSettled([book(2), book(2)])
  expect(both).toMatchObject([
    { status: 'fulfilled', value: { status: 0, statusText: '待使用', qty: 2 } },
    { status: 'rejected', reason: { msg: '余位不足，仅剩 1 位' } },
  ])
  expect(await left()).toBe(1)
  const [booked] = await ecBookingApi.myBookings(0)
  await ecBookingApi.cancelBooking(booked!.bookingNo)
  await ecBookingApi.cancelBooking(booked!.bookingNo)
  expect(await left()).toBe(3)
})

it('lets nobody cancel or read the booking of another visitor', async () => {
  const { service, book, left } = await lastSession(3)
  const { bookingNo } = await book(2)
  await callAs('leader01', service)
  expect(await ecBookingApi.myBookings()).toEqual([])
  await expect(ecBookingApi.cancelBooking(bookingNo)).rejects.toThrow('预约不存在')
  expect(await left()).toBe(1)
})

it.each<[string, Partial<ServiceBookingRequest>]>([
  ['每次可预约 1 到 10 位', { qty: 11 }],
  ['请填写正确的 11 位手机号', { phone: '12345678901' }],
  ['该线路不存在或已停运', { bizId: '99' }],
])('refuses with "%s"', async (sentence, wrong) => {
  await callAs('tourist01')
  const sound: ServiceBookingRequest = { ...request, bizType: 'TRANSIT', bizId: '1', qty: 1 }
  await expect(ecBookingApi.createBooking({ ...sound, ...wrong })).rejects.toThrow(sentence)
})
