/*
 * Runs one guide through the booking rules with the clock fixed at 08:30, half an hour into the
 * morning slot. The accepted booking is also what makes the later deletion fail, so the order of
 * the steps matters.
 */
import { expect, it } from 'vitest'
import { callAs, passwordOf } from '#testing'
import { createDemoService } from '#demo/index'
import { ecTourGuideApi } from '@/core/api/ec/tourGuides'

const MORNING = '上午 08:00 - 12:00'
const AFTERNOON = '下午 13:00 - 17:00'

it('refuses bookings of a time that has begun, and keeps a booked guide from being deleted', async () => {
  const service = createDemoService({ password: passwordOf, now: () => Date.parse('2027-03-09T08:30') })
  await callAs('tourist01', service)
  const [guide] = await ecTourGuideApi.list()
  const book = (serviceDate: string, serviceTime: string) =>
    ecTourGuideApi.createOrder({
      guideId: guide!.guideId,
      serviceDate,
      serviceTime,
      qty: 2,
      contactName: '',
      phone: '13900010009',
      remark: '',
    })
  await expect(book('2027-03-09', MORNING)).rejects.toThrow('所选服务时段已开始')
  // The year is 2207, a slip in typing that only the limit on how far ahead one may book can
  // catch.
  await expect(book('2207-03-09', MORNING)).rejects.toThrow('请选择一年以内的服务日期')
  // The afternoon of the same day hasn't begun, so it is accepted: 2 people at 200 yuan.
  expect((await book('2027-03-09', AFTERNOON))?.tip).toContain('应付 ¥400.00')
  await callAs('manager', service)
  await expect(ecTourGuideApi.remove(guide!.guideId)).rejects.toThrow('还有未完成的预约，不能删除')
})
