/*
 * Covers both shapes of the reply: one amount, even 0, is enough for a period row, and null gives
 * no rows.
 */
import { expect, it } from 'vitest'
import { revenueRows } from './revenueRows'

const row = { dim: '线上', ticket: 1, ec: 2 }

it.each([
  [{ ticketAmount: 120.5 }, [{ dim: '本期', ticket: 120.5, ec: undefined }]],
  [{ ecAmountPrev: 0, list: [row] }, [{ dim: '上期', ticket: undefined, ec: 0 }]],
  [{ list: [row] }, [row]],
  [[row], [row]],
  [null, []],
])('turns the reply %j into table rows', (reply, rows) => expect(revenueRows(reply)).toEqual(rows))
