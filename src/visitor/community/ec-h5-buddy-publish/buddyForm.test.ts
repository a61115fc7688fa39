/*
 * Checks the rules of the buddy form as plain functions, without a page. `form` supplies a valid
 * title and destination, so each row names just the fields it is about. The first table covers the
 * messages of `problemOf`, the second the values that `writeOf` would send.
 */
import { expect, it } from 'vitest'
import { dateOffset } from '@/core/lib/dates'
import { emptyForm, problemOf, writeOf, type BuddyForm } from './buddyForm'

const form = (typed: Partial<BuddyForm>): BuddyForm => ({
  ...emptyForm(),
  title: '周末徒步',
  destName: '海岸古道',
  ...typed,
})

// Swapped coordinates are caught at the latitude: 30.13 is a possible longitude, but 121.94 is
// beyond 90. Today is still a valid departure date, and spaces around the phone number are
// ignored.
it.each<[Partial<BuddyForm>, object | undefined]>([
  [{ title: '  ' }, { title: '请填标题' }],
  [{ destName: '' }, { destName: '请填目的地 / 玩法' }],
  [{ longitude: '200', latitude: '30.13' }, { longitude: '经度应在 -180 到 180 之间' }],
  [{ longitude: '30.13', latitude: '121.94' }, { latitude: '纬度应在 -90 到 90 之间，是否与经度写反了' }],
  [{ contactPhone: '12900010009' }, { contactPhone: '手机号格式不对' }],
  [{ goDate: dateOffset(-1) }, { goDate: '出发日期不能早于今天' }],
  [{ goDate: dateOffset(0), contactPhone: ' 13900010009 ' }, undefined],
])('problemOf a form with %o is %o', (typed, problem) => {
  expect(problemOf(form(typed))).toEqual(problem)
})

it.each<[Partial<BuddyForm>, object]>([
  [
    { expectNum: '', days: 0 },
    { expectNum: 1, days: 1 },
  ],
  [
    { expectNum: 80, days: 45 },
    { expectNum: 50, days: 30 },
  ],
  [{ budgetYuan: 0 }, { budgetYuan: undefined }],
  [{ longitude: '121.94', latitude: ' ' }, { longitude: undefined }],
  [{ longitude: '121.94', latitude: '北纬30' }, { longitude: undefined }],
  [
    { longitude: '121.94', latitude: '30.13' },
    { longitude: 121.94, latitude: 30.13 },
  ],
])('writeOf converts %o to %o', (typed, sent) => {
  const body = writeOf(form(typed))
  // `writeOf` leaves the key out when a coordinate is missing, while `toMatchObject` wants an
  // expected key to exist even if its value is undefined. Copying `longitude` creates it.
  expect({ ...body, longitude: body.longitude }).toMatchObject(sent)
})
