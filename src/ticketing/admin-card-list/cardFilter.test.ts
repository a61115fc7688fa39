import { expect, it } from 'vitest'
import { noFilter, queryOf } from './cardFilter'

it('sends only what was chosen, and 0 is a choice', () => {
  const given = (filter: object) => JSON.parse(JSON.stringify(queryOf({ ...noFilter(), ...filter })))
  expect(given({})).toEqual({})
  expect(given({ activateStatus: null, status: 0, bought: ['2026-12-01', '2026-12-31'] })).toEqual({
    status: 0,
    dateFrom: '2026-12-01',
    dateTo: '2026-12-31',
  })
  expect(given({ activateStatus: 0 })).toEqual({ activateStatus: 0 })
})
