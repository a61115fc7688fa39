/*
 * Tests booking, cancelling, the blacklist and slot planning through the API client, against a
 * demo service whose clock stands at 09:30 on the day before `DAY`. Each test starts as the
 * manager, who creates what is needed, and then changes the user with `callAs`. The same service
 * is passed along, so that the next user meets the data of the previous one. Some tests use a new
 * project to have exact counts, others the seeded projects and therefore look for a slot with
 * enough room first.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { callAs } from '#testing'
import { ecAppointmentApi } from '@/core/api/ec/appointments'
import type { AppointmentRequest } from '@/core/records/ec/appointments'
import { createOrder } from '../../orders/ticketSales'
import type { DemoService } from '../../index'
import { appointments } from './appointmentBook'

const ADULT = { name: '叶初晴', certNo: '330203199405120025' }
/**
 * Born in September 2018 according to the number, so eight years old on `DAY`.
 */
const CHILD_ALONE = { name: '童乐乐', certNo: '330106201809032033' }
/**
 * The day after the fixed clock time: its slots are seeded and none of them has begun.
 */
const DAY = '2027-03-10'
/**
 * These two are ids from the seeds. The walkway requires real names, the kayak tour doesn't.
 */
const GLASS_WALKWAY = 1
const KAYAK = 2

let service: DemoService

beforeEach(async () => {
  // Only `Date` is faked, so timers and promises work as usual. The clock is set before the
  // service is created, because the seeds depend on the current day.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-09T09:30') })
  onTestFinished(() => {
    vi.useRealTimers()
  })
  service = await callAs('manager')
})

/** A new project, which has no bookings yet. */
async function newProject(changes = {}) {
  // Without limits of its own, the project still gets those of `NEW_PROJECT`: five people per
  // booking and two bookings per phone number and day.
  const fields = { capacity: null, dailyLimit: null, priceYuan: null, hot: false, ...changes }
  await ecAppointmentApi.createProject({ name: '攀岩', ...fields })
  // Projects are listed in the order they were added, so the new one is last.
  return (await ecAppointmentApi.projects()).at(-1)!.id
}

/**
 * The period is as long as the interval, so exactly one slot from 14:00 to 15:00 results.
 */
async function slotOf(projectId: number, { quota = 4, date = DAY } = {}) {
  const span = { date, startTime: '14:00', endTime: '15:00', interval: 60 }
  await ecAppointmentApi.generateTimeslot({ projectId, ...span, quota })
  return (await ecAppointmentApi.timeslots({ projectId, date }))[0]!.id
}

/**
 * The phone number is the same by default, so repeated calls count towards the limit per phone
 * number.
 */
const book = (projectId: number, timeslotId: number, changes: Partial<AppointmentRequest> = {}) =>
  ecAppointmentApi.createRecord({
    projectId,
    timeslotId,
    phone: '13611112222',
    contactName: '林晚',
    qty: 1,
    realname: null,
    ...changes,
  })

/**
 * The newest booking comes first. For tourist01 the list also holds the seeded kayak booking, so
 * tests read index 0 for the one just made.
 */
const mine = async () => (await ecAppointmentApi.records({ page: 1, size: 50 })).list!

describe('a slot', () => {
  it('gives its places to the first of two simultaneous bookings, and frees them on cancellation', async () => {
    const projectId = await newProject()
    const slotId = await slotOf(projectId)
    await callAs('tourist01', service)
    // Both requests are sent before either is answered. Together they want 6 of 4 places; the
    // phone numbers differ so that only the places can decide.
    const results = await Promise.allSettled([
      book(projectId, slotId, { qty: 3 }),
      book(projectId, slotId, { qty: 3, phone: '13611113333' }),
    ])
    expect(results.map(({ status }) => status)).toEqual(['fulfilled', 'rejected'])
    await expect(book(projectId, slotId, { qty: 2 })).rejects.toThrow('该时段仅剩 1 个名额')

    await ecAppointmentApi.cancelRecord((await mine())[0]!.recordId)
    // All four places are free again, which also shows that the refused booking was not stored.
    expect(await ecAppointmentApi.timeslots({ projectId })).toMatchObject([{ booked: 0, remain: 4 }])
  })

  it('can’t be booked beyond the daily limits of the project and of the phone number', async () => {
    const projectId = await newProject({ dailyLimit: 3 })
    const slotId = await slotOf(projectId)
    await callAs('tourist01', service)
    // The slot itself has 4 places, so only the project's limit of 3 can refuse this.
    await expect(book(projectId, slotId, { qty: 4 })).rejects.toThrow(`${DAY} 仅剩 3 个名额`)
    await book(projectId, slotId)
    await book(projectId, slotId)
    // Two bookings leave one place for the day and two in the slot. The third is refused for the
    // phone number alone.
    await expect(book(projectId, slotId)).rejects.toThrow('每天限约 2 次')
  })

  it('can’t be booked after its start', async () => {
    const projectId = await newProject()
    const slotId = await slotOf(projectId, { date: '2027-03-09' })
    // Exactly the start time, which already counts as begun.
    vi.setSystemTime(new Date('2027-03-09T14:00'))
    await callAs('tourist01', service)
    expect(await ecAppointmentApi.timeslots({ projectId })).toMatchObject([{ status: 'CLOSED' }])
    await expect(book(projectId, slotId)).rejects.toThrow('场次已开始')
  })
})

describe('a project with real names', () => {
  // Sends the visitors with `pass` set, as if the client had checked them, and a matching `qty`.
  const named = (...visitors: Array<{ name: string; certNo: string }>) => ({
    qty: visitors.length,
    realname: { pass: true as const, visitors },
  })

  it('checks the visitors’ IDs again, even if the client sends them as checked', async () => {
    // The seeded bookings vary per slot, so one with enough room is looked up instead of a fixed
    // one.
    const [slot] = (await ecAppointmentApi.timeslots({ projectId: GLASS_WALKWAY, date: DAY })).filter(
      ({ remain }) => remain > 3,
    )
    await callAs('tourist01', service)
    await expect(book(GLASS_WALKWAY, slot!.id)).rejects.toThrow('人数须一致')
    await expect(book(GLASS_WALKWAY, slot!.id, named(CHILD_ALONE))).rejects.toThrow('须填写监护人')
    // Differs from the adult's number in the last character only, the check digit.
    const wrong = { ...ADULT, certNo: '330203199405120026' }
    await expect(book(GLASS_WALKWAY, slot!.id, named(wrong))).rejects.toThrow('身份证号不正确')
  })

  it('accepts a person once per slot, even if another user books', async () => {
    const [slot] = (await ecAppointmentApi.timeslots({ projectId: GLASS_WALKWAY, date: DAY })).filter(
      ({ remain }) => remain > 1,
    )
    await callAs('tourist01', service)
    await book(GLASS_WALKWAY, slot!.id, named(ADULT))
    const { recordId } = (await mine())[0]!
    await callAs('seller01', service)
    // A function, because it is called twice: it must fail while the first booking stands and
    // succeed after its cancellation. The other phone number shows that the ID number alone is
    // decisive.
    const again = () => book(GLASS_WALKWAY, slot!.id, { ...named(ADULT), phone: '13799990000' })
    await expect(again()).rejects.toThrow(`证件尾号 0025 的出行人已预约 ${DAY}`)
    await callAs('tourist01', service)
    await ecAppointmentApi.cancelRecord(recordId)
    await again()
  })

  it('counts tickets and appointments of a day together', async () => {
    const slots = await ecAppointmentApi.timeslots({ projectId: GLASS_WALKWAY, date: DAY })
    // Two different slots are needed, as the same person in one slot would be refused earlier for
    // double booking.
    const [first, second] = slots.filter(({ remain }) => remain > 1)
    // Both tickets carry the same ID number. With the first appointment that makes three uses for
    // the day, so the second appointment is one too many.
    const certs = [1, 2].map(() => ({ name: ADULT.name, idNo: ADULT.certNo, certType: 'idcard' }))
    const sale = { ticketTypeId: 1, qty: 2, certs, channel: 'self', bookDate: DAY }
    createOrder(service.world.tenant(1), sale, null)
    await callAs('tourist01', service)
    await book(GLASS_WALKWAY, first!.id, named(ADULT))
    await expect(book(GLASS_WALKWAY, second!.id, named(ADULT))).rejects.toThrow('合计已达 3 次上限')
  })
})

describe('the blacklist', () => {
  // The name and phone number that `book` sends by default.
  const barred = { name: '林晚', phone: '13611112222' }

  it.each([
    ['blocks the phone number', {}, KAYAK, true],
    [
      'blocks the ID number, also if it is written differently',
      { phone: '13799990000', idNo: ' 33020319940512 0025' },
      GLASS_WALKWAY,
      true,
    ],
    ['allows the phone number for other projects', { projectId: GLASS_WALKWAY }, KAYAK, false],
    [
      'allows the phone number after the entry has expired',
      { expireTime: '2027-03-08 12:00:00' },
      KAYAK,
      false,
    ],
  ])('%s', async (_what, changes, projectId, refused) => {
    // Still as the manager, since visitors can't write the blacklist.
    await ecAppointmentApi.createBlacklist({ ...barred, ...changes })
    const [slot] = (await ecAppointmentApi.timeslots({ projectId, date: DAY })).filter(({ remain }) => remain)
    await callAs('tourist01', service)
    // The ID number is sent only for the walkway, so the second case can match by it although the
    // barred phone number is a different one.
    const realname = projectId === GLASS_WALKWAY ? { pass: true as const, visitors: [ADULT] } : null
    const request = book(projectId, slot!.id, { realname })
    if (refused) await expect(request).rejects.toThrow('已被限制预约')
    else await request
  })
})

describe('a booking', () => {
  it('can’t be seen or cancelled by other visitors, but by the office', async () => {
    const projectId = await newProject()
    const slotId = await slotOf(projectId)
    await callAs('tourist01', service)
    await book(projectId, slotId)
    const { recordId } = (await mine())[0]!

    await callAs('seller01', service)
    expect(await mine()).toEqual([])
    // The refusal is the one for an unknown id, so it doesn't reveal that the booking exists.
    await expect(ecAppointmentApi.cancelRecord(recordId)).rejects.toThrow('预约记录不存在')
    await expect(ecAppointmentApi.adminRecords({ page: 1, size: 20 })).rejects.toThrow()

    await callAs('manager', service)
    await expect(ecAppointmentApi.removeTimeslot(slotId)).rejects.toThrow('待核销的预约')
    await expect(ecAppointmentApi.removeProject(projectId)).rejects.toThrow('待核销的预约')
    await ecAppointmentApi.cancelRecord(recordId)
    await expect(ecAppointmentApi.verifyRecord(recordId)).rejects.toThrow('不能核销')
    // Succeeds now, because a cancelled booking no longer holds the project back.
    await ecAppointmentApi.removeProject(projectId)
  })

  it('is found by its whole code, not by a part of it', async () => {
    const projectId = await newProject()
    const slotId = await slotOf(projectId)
    await callAs('tourist01', service)
    await book(projectId, slotId)
    const { recordId, recordNo } = (await mine())[0]!
    // A random code could be part of the booking's number.
    appointments(service.world.tenant(1)).get(recordId).verifyCode = '864209'
    // Searching all bookings needs the manager's right.
    await callAs('manager', service)
    const foundBy = async (typed: string) =>
      (await ecAppointmentApi.adminRecords({ page: 1, size: 50, phone: typed })).list!.map(
        (one) => one.recordNo,
      )
    expect(await foundBy(' 864209 ')).toContain(recordNo)
    // Checks for this booking only, since the digits may occur in the phone number of another one.
    expect(await foundBy('86420')).not.toContain(recordNo)
  })

  it('can’t be cancelled by its visitor after the start, and counts as missed from the next day on', async () => {
    const projectId = await newProject()
    const slotId = await slotOf(projectId)
    await callAs('tourist01', service)
    await book(projectId, slotId)
    const { recordId, remind } = (await mine())[0]!
    // 30 minutes before 14:00, from the default `remindBefore` of a new project.
    expect(remind).toMatchObject({ remindAtList: [`${DAY} 13:30`], remindTimes: 1, remindAdvanceMin: 30 })

    vi.setSystemTime(new Date(`${DAY}T14:20`))
    await callAs('tourist01', service)
    await expect(ecAppointmentApi.cancelRecord(recordId)).rejects.toThrow('场次已开始')
    const isBooked = async () => (await ecAppointmentApi.projects()).at(-1)!.bookedByMe
    expect(await isBooked()).toBe(true)
    vi.setSystemTime(new Date(`${DAY}T15:00`))
    expect(await isBooked()).toBe(false) // The slot has ended.
    vi.setSystemTime(new Date('2027-03-11T09:00'))
    await callAs('tourist01', service)
    // The second entry is the seeded kayak booking, whose state doesn't matter here.
    expect(await mine()).toMatchObject([{ status: 3, statusDesc: '已过期' }, {}])
  })
})

describe('a period for new slots', () => {
  // A list as result means the expected start times, a string the expected refusal. The quota is 5
  // unless a case gives its own.
  it.each([
    ['is cut into whole slots', '09:00', '10:50', ['09:00', '09:30', '10:00']],
    ['that ends before it starts is refused', '11:00', '10:00', '结束时间须晚于开始时间'],
    ['shorter than a slot is refused', '11:00', '11:20', '不足一个 30 分钟的时段'],
    ['with more places than the project holds is refused', '09:00', '10:00', '最多容纳 5 人', 6],
    ['over existing slots is refused', '13:15', '14:15', '与已有时段 14:00 - 15:00 重叠'],
  ])('%s', async (_what, startTime, endTime, result, quota = 5) => {
    const projectId = await newProject({ capacity: 5 })
    // Adds the slot at 14:00 that the last case overlaps. It also appears at the end of the list
    // in the first case, where 110 minutes give three slots of 30 and the remaining 20 are
    // dropped.
    await slotOf(projectId)
    const span = { projectId, date: DAY, startTime, endTime, interval: 30, quota }
    const request = ecAppointmentApi.generateTimeslot(span)
    if (typeof result === 'string') return expect(request).rejects.toThrow(result)
    await request
    const slots = await ecAppointmentApi.timeslots({ projectId })
    expect(slots.map((slot) => slot.startTime)).toEqual([...result, '14:00'])
  })
})
