/*
 * Runs one filter through `withoutEmptyFields`; the name of two spaces is trimmed before the
 * check, so it drops out like null.
 */
import { expect, it } from 'vitest'
import { withoutEmptyFields } from './query'

it('withoutEmptyFields trims texts and leaves out empty fields, but not 0 and false', () => {
  const filter = { keyword: ' 成人票 ', name: '  ', status: 0, open: false, area: undefined, day: null }
  expect(withoutEmptyFields(filter)).toEqual({ keyword: '成人票', status: 0, open: false })
})
