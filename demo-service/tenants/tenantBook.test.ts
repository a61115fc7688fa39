/*
 * Tests the tenant functions together with the calls that they affect. Three tests sign in with
 * `callAs`, change the record of tenant 1 directly and then use the client APIs to see which calls
 * are refused, with which text and for whom. The record from `get(1)` is the live one, so a
 * changed field counts from the next call on. The last test only checks functions that make codes
 * from text.
 */
import { expect, it } from 'vitest'
import { callAs, passwordOf, signInTo } from '#testing'
import { authApi } from '@/core/api/accounts'
import { ecTicketApi } from '@/core/api/ec/orders'
import { reportApi } from '@/core/api/reports'
import { scenicApi } from '@/core/api/scenic'
import { teamBookingApi } from '@/core/api/teamBookings'
import { tenantNoticeApi } from '@/core/api/tenants'
import { ticketTypeApi } from '@/core/api/tickets'
import { resumeModules, stopModules, tenants } from './tenantBook'
import { databaseNameOf, initialsOf, regionCodeOf } from './tenantCodes'

const FIRST = { pageNo: 1, pageSize: 10 }

it('refuses the calls of stopped modules with the reason, until they are resumed', async () => {
  const { world } = await callAs('manager')
  const tenant = tenants(world.platform).get(1)

  stopModules(world.platform, tenant, { scope: 'MODULE', modules: ['ticket'], reason: '合同到期' })
  await expect(ticketTypeApi.page(FIRST)).rejects.toThrow('「智慧票务」已停止使用（合同到期）')
  await scenicApi.scenics()
  expect(await tenantNoticeApi.pending()).toMatchObject([{ title: '系统停止使用' }])

  // Replaces the stop of "ticket" without resuming it first, so ticket calls work again on the
  // next line.
  stopModules(world.platform, tenant, { scope: 'MODULE', modules: ['hanfu'], reason: '' })
  await ticketTypeApi.page(FIRST)

  // With the scope "ALL", the empty list is ignored and the tenant's own modules are stopped. The
  // empty reason becomes "欠费".
  stopModules(world.platform, tenant, { scope: 'ALL', modules: [], reason: '' })
  await expect(ticketTypeApi.page(FIRST)).rejects.toThrow('（欠费）')
  resumeModules(world.platform, tenant)
  await ticketTypeApi.page(FIRST)
})

it('shows the reason for a stop only to administrators and finance staff of the park', async () => {
  const service = await callAs('manager')
  const park = tenants(service.world.platform).get(1)
  stopModules(service.world.platform, park, { scope: 'ALL', modules: [], reason: '欠费 68,000 元' })
  const cockpit = () => reportApi.cockpit({ from: '2027-01-01', to: '2027-01-02' })
  await expect(ticketTypeApi.page(FIRST)).rejects.toThrow('欠费 68,000 元')
  await expect(cockpit()).rejects.toThrow(/^暂停服务，请联系景区$/) // The cockpit is shown on a wall display that visitors can see.

  for (const [username, call] of [
    ['tourist01', ecTicketApi.saleList],
    ['agency01', teamBookingApi.mine],
    ['leader01', cockpit],
  ] as Array<[string, () => Promise<unknown>]>) {
    // Passing `service` signs the next user in to the same world, where the stop is still in
    // force.
    await callAs(username, service)
    // The pattern is anchored at both ends because a plain string would also match a longer
    // message that goes on to name the reason.
    await expect(call()).rejects.toThrow(/^暂停服务，请联系景区$/)
    await expect(tenantNoticeApi.markAllRead()).rejects.toThrow('没有该操作的权限')
  }
  await callAs('finance01', service)
  await tenantNoticeApi.markAllRead()
  expect(await tenantNoticeApi.pending()).toEqual([])
  // Read marks are kept for each user, so the notice that finance01 has read is still pending for
  // the manager.
  await callAs('manager', service)
  expect(await tenantNoticeApi.pending()).toHaveLength(1)
})

it('signs out the users of a locked tenant and refuses new sign-ins', async () => {
  const service = await callAs('manager')
  const tenant = tenants(service.world.platform).get(1)
  tenant.locked = true
  await expect(ticketTypeApi.page(FIRST)).rejects.toThrow()
  const signIn = (username: string) => authApi.login({ username, password: passwordOf(username) })
  await expect(signIn('manager')).rejects.toThrow('请联系平台运营')
  await expect(signIn('tourist01')).rejects.toThrow('请联系景区')
  tenant.locked = false
  expect(await signInTo(service, 'manager')).toMatchObject({ user: { username: 'manager' } })
})

it('makes codes from names and regions', () => {
  // The dot and the blanks give no letter, while Latin letters and digits stay as they are.
  expect(initialsOf('澄湾·岩汐 A1 鹭绒')).toBe('CWYXA1LR')
  expect(regionCodeOf('浙江', '宁波市')).toBe('3302')
  // An empty city isn't found, so its index of -1 plus 1 gives "00".
  expect(regionCodeOf('台湾', '')).toBe('7100')
  expect(databaseNameOf('澄湾岩汐国家地质公园', 'BAK', '2026-03-31')).toBe('CWYXGJ_BAK_20260331')
})
