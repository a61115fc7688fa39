/*
 * Checks how the trip form is restored from storage and how its dates and tags are corrected, with
 * the clock fixed so that "today" and the coming Saturday are known. Stored forms go through the
 * real storage key, so the tests also cover reading and parsing.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { LIKE_TAG_DEFAULTS } from '@/core/records/ec/trips'
import { dayCountOf, correctEndDate, replaceSynonyms, savedForm, tagsIn, dateLimitsOf } from './tripForm'

beforeEach(() => {
  // Only Date is faked; real timers and promises keep running.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-03T09:00') }) // A Wednesday.
})
afterEach(() => {
  vi.useRealTimers()
})

/**
 * A string is stored as it is, which allows broken JSON; other values are serialized first.
 */
const storeAndRead = (form: unknown) => {
  localStorage.setItem('tp_trip_pref', typeof form === 'string' ? form : JSON.stringify(form))
  return savedForm()
}

// Columns: label, clock (empty keeps the Wednesday), stored form, then the expected start, end and
// day count. On a Saturday the default start is a week later, and 2027-04-21 is cut to the 15th
// day, 2027-04-15.
it.each([
  ['nothing stored', '2027-03-03T09:00', '', '2027-03-06', '2027-03-08', 3],
  ['nothing stored on a Saturday', '2027-03-06T09:00', '', '2027-03-13', '2027-03-15', 3],
  ['invalid JSON', '2027-03-03T09:00', '{"startDate":', '2027-03-06', '2027-03-08', 3],
  ['days without an end date', '', { startDate: '2027-04-01', days: 5 }, '2027-04-01', '2027-04-05', 5],
  [
    'an end before the start',
    '',
    { startDate: '2027-04-10', endDate: '2027-04-01' },
    '2027-04-10',
    '2027-04-11',
    2,
  ],
  [
    'an end too far away',
    '',
    { startDate: '2027-04-01', endDate: '2027-04-21' },
    '2027-04-01',
    '2027-04-15',
    15,
  ],
  ['a past trip', '', { startDate: '2027-01-01', endDate: '2027-01-01' }, '2027-01-01', '2027-01-01', 1],
  ['an invalid date', '', { startDate: '2027-02-31', days: 'x' }, '2027-03-06', '2027-03-08', 3],
])('savedForm has valid dates after %s', (_, now, form, start, end, days) => {
  if (now) vi.setSystemTime(new Date(now))
  const opened = storeAndRead(form)
  expect([opened.startDate, opened.endDate, dayCountOf(opened)]).toEqual([start, end, days])
})

it('savedForm ignores invalid values, and replaces synonyms by the offered tags', () => {
  // "toString" exists on every plain object, so a bare property lookup would take it for a valid
  // code. The number 7 is dropped, and the two words for "拍照打卡" become one tag.
  expect(
    storeAndRead({
      transport: 'toString',
      pace: 'TIGHT',
      mustVisit: ['街区', 7],
      likeTags: ['摄影', '拍照'],
    }),
  ).toMatchObject({
    transport: 'SELF_DRIVE',
    pace: 'TIGHT',
    mustVisit: ['网红街区'],
    likeTags: ['拍照打卡'],
  })
  // "海边" stays because it is itself offered here, "吃货" becomes "美食", and "滑雪" stays as an unknown
  // word.
  expect(replaceSynonyms(['海边', '美食'], ['海边', '吃货', '滑雪'])).toEqual(['海边', '美食', '滑雪'])
  // Unlike replaceSynonyms, tagsIn drops words that aren't offered, such as "滑雪".
  expect(tagsIn('海边，亲子/咖啡 摄影、滑雪', LIKE_TAG_DEFAULTS, 8)).toEqual([
    '看海',
    '遛娃',
    '咖啡',
    '拍照打卡',
  ])
  expect(tagsIn('海边，亲子', LIKE_TAG_DEFAULTS, 1)).toEqual(['看海'])
})

it('dateLimitsOf allows every possible trip, also after a past one', () => {
  const limits = (startDate: string, endDate: string) => dateLimitsOf({ ...savedForm(), startDate, endDate })
  expect(limits('2027-01-01', '2027-01-05').start).toEqual({ min: '2027-03-03', max: undefined })
  // With at most 15 days, the start may be 14 days before the end (2027-03-11), and the end 14
  // days after the start (2027-04-03).
  expect(limits('2027-03-20', '2027-03-25')).toEqual({
    start: { min: '2027-03-11', max: '2027-03-25' },
    end: { min: '2027-03-20', max: '2027-04-03' },
  })
  expect(limits('', '')).toEqual({ start: { min: '2027-03-03', max: undefined }, end: {} })
  // A missing end date becomes the day after the start.
  expect(correctEndDate('2027-03-20', '')).toBe('2027-03-21')
})
