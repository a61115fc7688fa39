/*
 * Checks at which age a traveller needs a guardian, and how the three booking forms differ when an
 * ID number is incomplete or malformed. Each row gives one number and the expected answer of each
 * form.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { isUnder14 } from './travellers'

// Month 2 is March. Half an hour before midnight, a clock that runs ahead would already make the
// "turns 14 tomorrow" row fail. Only `Date` is faked, so timers keep running.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 2, 9, 23, 30) }))
afterEach(() => void vi.useRealTimers())

/**
 * 6 + 8 + 4 characters give the required 18. The check digit need not be right, as `isUnder14`
 * doesn't verify it.
 */
const born = (birthDate: string, end = '0040') => `110105${birthDate}${end}`

// The forms part in two rows. For 20140009 the ticket form rejects month 0, while the others count
// 2027 - 2014 = 13. With 004A at the end only the appointment form refuses, since it checks the
// whole number and the others just the birth date.
test.each([
  // traveller, certificate, number, [saved traveller, ticket, appointment]
  ['turns 14 today', 'idcard', born('20130309'), [false, false, false]],
  ['turns 14 tomorrow', 'idcard', born('20130310'), [true, true, true]],
  ['turned 14 last month, later in the month', 'idcard', born('20130228'), [false, false, false]],
  ['turns 14 next month, earlier in the month', 'idcard', born('20130401'), [true, true, true]],
  ['born in a year to come', 'idcard', born('20300101'), [true, true, true]],
  ['typed with spaces and a small x', 'idcard', ' 110105 2019 0101 004x ', [true, true, true]],
  ['typed with full-width characters', 'idcard', '１１０１０５２０１９０１０１００４ｘ', [true, true, true]],
  ['with the last digit missing', 'idcard', born('20190101', '004'), [false, false, false]],
  ['without a month, by the year alone', 'idcard', born('20140009'), [true, false, true]],
  ['with another letter at the end', 'idcard', born('20190101', '004A'), [true, true, false]],
  ['with a letter in the birth date', 'idcard', born('2019010A'), [false, false, false]],
  ['a passport of 18 digits', 'passport', born('20190101'), [false, false, false]],
])('isUnder14 in the three forms: %s', (_, certType, certNo, expected) => {
  // The order must match the columns of the expected values.
  const forms = ['savedTraveller', 'ticket', 'appointment'] as const
  expect(forms.map((form) => isUnder14(certType, certNo, form))).toEqual(expected)
})
