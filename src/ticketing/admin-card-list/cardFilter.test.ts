/*
 * Checks which filter inputs end up in the card query.
 */
import { expect, it } from 'vitest'
import { noFilter, queryOf } from './cardFilter'

it('sends only selected filters, and treats 0 as a selection', () => {
  // The round trip through JSON drops undefined keys, so that only the filters really sent are
  // compared.
  const sentQuery = (filter: object) => JSON.parse(JSON.stringify(queryOf({ ...noFilter(), ...filter })))
  expect(sentQuery({})).toEqual({})
  expect(sentQuery({ activateStatus: null, status: 0, purchaseDays: ['2026-12-01', '2026-12-31'] })).toEqual({
    status: 0,
    dateFrom: '2026-12-01',
    dateTo: '2026-12-31',
  })
  expect(sentQuery({ activateStatus: 0 })).toEqual({ activateStatus: 0 })
})
