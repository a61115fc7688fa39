/*
 * Generates the starting data of the appointment tables from a few project rows and one daily
 * timetable. Dates are counted from the scope's current day, so past, running and coming slots
 * exist whenever the data is built. The bookings refer to slots by id but are made from a second
 * call of `seedTimeslots`; this works because the ids there follow from position alone. All random
 * choices for bookings are drawn from one shared dice, so an added or moved draw shifts the values
 * of the bookings after it.
 */
import { people } from '../../accounts/people'
import { daysUntil } from '../../core/days'
import { createDice } from '../../core/dice'
import { by } from '../../core/lists'
import { makeVisitor, type Person } from '../../core/visitors'
import type { Scope } from '../../core/world'
import type { Appointment, BlacklistRecord, Project, Timeslot } from './appointmentBook'

/**
 * Today is the first of these days: the offsets run from 0 to 29.
 */
const DAYS_AHEAD = 30
/**
 * Counted back from yesterday; today's slots come from `seedTimeslots`.
 */
const DAYS_PAST = 12
const DAY_MS = 86_400_000

/** Slots of past days are deleted, so their bookings have no slot id. */
type Seeded<T extends { id: number }> = Omit<T, 'id'> & { id?: number }

/** Settings of a new project that the office's form doesn't have. */
export const NEW_PROJECT: Pick<Project, 'needRealname' | 'maxQty' | 'dailyLimitPerPhone' | 'remindBefore'> = {
  needRealname: 0,
  maxQty: 5,
  dailyLimitPerPhone: 2,
  remindBefore: [30],
}

/**
 * Rows give only what differs from `NEW_PROJECT`. A project without an entry in `PROGRAMME`, such
 * as the last one, gets no slots and no bookings.
 */
const SEEDED: Array<Omit<Project, keyof typeof NEW_PROJECT> & Partial<Project>> = [
  {
    id: 1,
    name: '玻璃栈道体验',
    location: '望潮崖东侧',
    capacity: 12,
    dailyLimit: 80,
    priceYuan: 38,
    description: '每场 12 人，请穿平底鞋，提前 10 分钟到检录口。恐高、心脏病患者与孕妇不宜参加。',
    hot: true,
    needRealname: 1,
    remindBefore: [60, 30],
  },
  {
    id: 2,
    name: '海湾皮划艇',
    location: '月牙湾码头',
    capacity: 20,
    dailyLimit: 160,
    priceYuan: 68.5,
    description: '教练随行，提供救生衣与更衣处。风力超过 5 级时改期。',
    hot: true,
    announcedQueue: 26,
  },
  {
    id: 3,
    name: '贝壳拓印工坊',
    location: '渔村文化馆二层',
    capacity: 8,
    dailyLimit: null,
    priceYuan: 0,
    description: '亲手拓一幅海贝画带回家，适合带孩子的家庭。',
    hot: false,
    maxQty: 3,
  },
  { id: 4, name: '灯塔夜观星空', capacity: null, dailyLimit: null, priceYuan: null, hot: false },
]

/**
 * The row is spread last, so its values win: project 1 reminds 60 and 30 minutes ahead, but keeps
 * the default `maxQty` of 5.
 */
export const seedProjects = (): Project[] => SEEDED.map((project) => ({ ...NEW_PROJECT, ...project }))

/** The hours at which each project starts, and the places of each slot. */
const PROGRAMME = [
  { projectId: 1, hours: [9, 10, 11, 13, 14, 15, 16, 17], quota: 12 },
  { projectId: 2, hours: [9, 10, 11, 14, 15, 16], quota: 20 },
  { projectId: 3, hours: [10, 11, 14, 15, 16], quota: 8 },
]

/**
 * The leading zero matters, because start times are compared and sorted as strings: '09:00' comes
 * before '10:00'.
 */
const oClock = (hour: number) => `${String(hour).padStart(2, '0')}:00`

/**
 * The order is fixed by `PROGRAMME`: the first eight entries belong to project 1, and index 4 is
 * its slot at 14:00.
 */
const slotsOn = (date: string): Array<Seeded<Timeslot>> =>
  PROGRAMME.flatMap(({ projectId, hours, quota }) =>
    hours.map((hour) => ({
      projectId,
      date,
      startTime: oClock(hour),
      endTime: oClock(hour + 1),
      quota,
    })),
  )

/** A month of slots for each project. */
export const seedTimeslots = (scope: Scope): Timeslot[] =>
  Array.from({ length: DAYS_AHEAD }, (_, day) => slotsOn(scope.day(day)))
    .flat()
    .map((slot, index) => ({ ...slot, id: index + 1 }))

/** A visitor who missed three bookings and is on the blacklist. */
const blacklistedVisitor: Person = { ...makeVisitor(createDice(71)), name: '贺迟迟' }

/** Bookings of past days, some of them missed, and of the coming week. */
export function seedAppointments(scope: Scope): Appointment[] {
  const dice = createDice(20_110)
  const seeded: Array<Omit<Appointment, 'recordId'>> = []

  /** 0 booked, 1 verified, 2 cancelled. Most visitors came to past slots, half of them to the running ones. */
  function statusNow(start: number): Appointment['status'] {
    // Of 100 draws, 94 and above mean cancelled, whatever the time. More than an hour after the
    // start, which is the length of a slot, draws below 90 are verified and 90 to 93 stay booked,
    // which `statusOf` shows as missed from the next day on.
    const draw = dice.below(100)
    if (draw >= 94) return 2
    const passed = scope.now() - start
    if (passed > 3600_000) return draw < 90 ? 1 : 0
    return passed > 0 && draw < 50 ? 1 : 0
  }

  // Fields in `more` replace the generated ones, including the drawn status.
  function book(slot: Seeded<Timeslot>, qty: number, person: Person, more: Partial<Appointment> = {}): void {
    const { id: timeslotId, projectId, date: slotDate, startTime, endTime } = slot
    const project = SEEDED.find(({ id }) => id === projectId)!
    const start = new Date(`${slotDate}T${startTime}`).getTime()
    // Puts the creation at least 90 minutes before the start, or before now if the slot is still
    // to come. For a slot that began two hours ago, the booking is at least three and a half hours
    // old.
    const bookedAgo = scope.now() - Math.min(start, scope.now()) + (90 + dice.below(2600)) * 60_000
    seeded.push({
      userId: 0,
      projectId,
      projectName: project.name,
      priceYuan: project.priceYuan ?? 0,
      timeslotId,
      slotDate,
      startTime,
      endTime,
      qty,
      contactName: person.name,
      phone: person.phone,
      certNos: project.needRealname ? [person.idNo] : [],
      status: statusNow(start),
      verifyCode: String(100_000 + dice.below(900_000)),
      createTime: scope.time(-bookedAgo),
      ...more,
    })
  }

  for (let daysAgo = DAYS_PAST; daysAgo > 0; daysAgo--) {
    const slots = slotsOn(scope.day(-daysAgo))
    for (const slot of slots) if (dice.chance(0.3)) book(slot, 1 + dice.below(3), makeVisitor(dice))
    // Runs for 12, 8 and 4 days ago, which gives the three missed bookings that the blacklist
    // entry mentions. The status is set to 0 because a drawn one could be verified or cancelled.
    if (daysAgo % 4 === 0) book(slots[4]!, 1, blacklistedVisitor, { status: 0 })
  }

  for (const slot of seedTimeslots(scope)) {
    const daysAhead = daysUntil(scope, slot.date)
    // The workshop is nearly full for some days. Other projects have fewer bookings the later the day.
    const isNearlyFull = slot.projectId === 3 && daysAhead < 5
    // The workshop gets 7 or 8 of its 8 places taken. Elsewhere the bound shrinks from 8 today to
    // 1 a week ahead, so from then on nothing is booked; `Math.max` keeps it from reaching zero.
    let left = isNearlyFull ? slot.quota - dice.below(2) : dice.below(Math.max(1, 8 - daysAhead))
    // Splits the places into parties of one to three. The last party is cut to what is left, so a
    // slot is never overbooked.
    while (left > 0) {
      const qty = Math.min(left, 1 + dice.below(3))
      book(slot, qty, makeVisitor(dice))
      left -= qty
    }
  }

  const kayak = seedTimeslots(scope).find(({ projectId, date }) => projectId === 2 && date === scope.day(1))!
  const visitor = people.find(({ username }) => username === 'tourist01')!
  const { userId, realName: name, phone } = visitor
  // The empty ID number is not stored, since project 2 doesn't ask for real names.
  book(kayak, 2, { name, phone, idNo: '' }, { userId, status: 0 })
  // Ids are given after sorting, so that they follow the creation times and not the order of
  // generation.
  return seeded.sort(by('createTime')).map((one, index) => ({ ...one, recordId: index + 1 }))
}

/**
 * The first entry covers all projects for 60 days. The second has no expiry and applies to project
 * 1 only.
 */
export const seedBlacklist = (scope: Scope): BlacklistRecord[] => [
  {
    id: 1,
    name: blacklistedVisitor.name,
    phone: blacklistedVisitor.phone,
    idNo: blacklistedVisitor.idNo,
    reason: '三次预约未到场',
    expireTime: scope.time(60 * DAY_MS),
  },
  {
    id: 2,
    name: '钱多多',
    phone: '13700010072',
    reason: '多次代抢玻璃栈道名额，并在检录口加价转让给其他游客',
    projectId: 1,
  },
]
