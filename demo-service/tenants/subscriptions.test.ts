import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { tenantApi } from '@/core/api/tenants'
import type { SettleType } from '@/core/records/tenants'

const TENANT = 4 // It has the ticket module alone.
const subscribe = (settleType: SettleType, ...codes: string[]) =>
  tenantApi.subscribe({
    tenantId: TENANT,
    settleType,
    modules: codes.map((code) => ({ code, unitPriceCent: 1, duration: 1 })),
  })
const billed = async () => (await tenantApi.settleStatement({ tenantId: TENANT }))?.items ?? []

it('bills new modules once, at the prices of the catalogue, a month at a twelfth', async () => {
  await callAs('admin')
  const before = await billed()
  await subscribe('YEAR', 'ticket', 'hanfu', 'theater')
  expect((await billed())[0]).toMatchObject({ amountCent: 480_000 + 980_000, amountYuan: '14600.00' })

  await subscribe('MONTH', 'hanfu', 'app')
  expect((await billed())[0]).toMatchObject({ amountCent: 56_667, status: 0 })
  await expect(subscribe('YEAR', 'app')).rejects.toThrow('已开通')
  expect(await billed()).toHaveLength(before.length + 2)
})

it('shows a tenant its own catalogue, whichever it asks for, and no statements', async () => {
  await callAs('manager')
  const cockpit = (await tenantApi.moduleCatalog(TENANT)).find(({ moduleCode }) => moduleCode === 'cockpit')
  expect(cockpit?.subscribed).toBe(true)
  await expect(tenantApi.settleStatement()).rejects.toThrow()
})
