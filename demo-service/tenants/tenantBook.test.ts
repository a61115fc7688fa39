import { expect, it } from 'vitest'
import { callAs, signedIn } from '#testing'
import { ticketTypeApi } from '@/core/api/tickets'
import { scenicApi } from '@/core/api/scenic'
import { tenantNoticeApi } from '@/core/api/tenants'
import { resumeUse, stopUse, tenants } from './tenantBook'
import { databaseNameOf, initialsOf, regionCodeOf } from './tenantCodes'

const FIRST = { pageNo: 1, pageSize: 10 }

it('closes the calls of stopped modules, tells the tenant why, and opens them again', async () => {
  const { world } = await callAs('manager')
  const tenant = tenants(world.platform).get(1)

  stopUse(world.platform, tenant, { scope: 'MODULE', modules: ['ticket'], reason: '合同到期' })
  await expect(ticketTypeApi.page(FIRST)).rejects.toThrow('「智慧票务」已停止使用（合同到期）')
  await scenicApi.scenics()
  expect(await tenantNoticeApi.pending()).toMatchObject([{ title: '系统停止使用' }])

  stopUse(world.platform, tenant, { scope: 'MODULE', modules: ['hanfu'], reason: '' })
  await ticketTypeApi.page(FIRST)

  stopUse(world.platform, tenant, { scope: 'ALL', modules: [], reason: '' })
  await expect(ticketTypeApi.page(FIRST)).rejects.toThrow('（欠费）')
  resumeUse(world.platform, tenant)
  await ticketTypeApi.page(FIRST)
})

it('signs out who belongs to a locked tenant, and lets nobody in', async () => {
  const service = await callAs('manager')
  const tenant = tenants(service.world.platform).get(1)
  tenant.locked = true
  await expect(ticketTypeApi.page(FIRST)).rejects.toThrow()
  expect(await signedIn(service, 'manager')).toBeNull()
  tenant.locked = false
  expect(await signedIn(service, 'manager')).toMatchObject({ user: { username: 'manager' } })
})

it('makes codes from names and regions', () => {
  expect(initialsOf('澄湾·岩汐 A1')).toBe('CWYXA1')
  expect(regionCodeOf('浙江', '宁波市')).toBe('3302')
  expect(regionCodeOf('台湾', '')).toBe('7100')
  expect(databaseNameOf('澄湾岩汐国家地质公园', 'BAK', '2026-03-31')).toBe('CWYXGJ_BAK_20260331')
})
