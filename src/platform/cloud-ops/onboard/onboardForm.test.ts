/*
 * Checks the rules of the sign-up form without a page: which fees are valid, when a contract is
 * marked, how the ID preview reads and what is sent.
 */
import { expect, it, vi } from 'vitest'
import { FEE_PATTERN } from '@/core/records/tenants'
import { endsSoon, formOf, scenicIdPreview, requestOf } from './onboardForm'

it.each([
  ['68000', true],
  ['68000.5', true],
  ['68000.50', true],
  ['68000.505', false],
  ['6.8e4', false],
  ['-1', false],
  ['.5', false],
])('accepts %s as a fee: %s', (fee, accepted) => {
  expect(FEE_PATTERN.test(fee)).toBe(accepted)
})

it('marks contracts that end within thirty local days', () => {
  // Late evening local time: west of Greenwich, the UTC date is already 2 January. Thirty days
  // from 1 January is 31 January, the last marked day.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-01-01T23:30') })
  const flagged = ['2026-12-01', '2027-01-01', '2027-01-31', '2027-02-01', undefined].map((contractEnd) =>
    endsSoon({ tenantId: 1, name: '', contractEnd }),
  )
  // Restored before the check, so a failure can't leave the clock faked.
  vi.useRealTimers()
  expect(flagged).toEqual([true, true, true, false, false])
})

it.each([
  ['', '', ''],
  ['浙江', '', '浙江 · 地市 → 省份码+地市码+四位序号'],
  ['浙江', '温州市', '浙江 · 温州市 → 省份码+地市码+四位序号'],
])('previews how the ID for %s%s is built', (province, city, preview) => {
  expect(scenicIdPreview({ province, city })).toBe(preview)
})

it('sends an empty fee as 0, and a phone number only if it was typed', () => {
  expect(requestOf(formOf())).toMatchObject({ feeYuan: 0 })
  const form = formOf({ tenantId: 1, name: '临澜古城', contactPhone: '13805120033' })
  expect(requestOf(form)).not.toHaveProperty('contactPhone')
})
