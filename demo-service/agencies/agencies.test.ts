import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { callAs, passwordOf } from '#testing'
import { agencyApi } from '@/core/api/agencies'
import { refundApi } from '@/core/api/refunds'
import { reportApi } from '@/core/api/reports'
import { teamBookingApi } from '@/core/api/teamBookings'
import type { AgencyWrite } from '@/core/records/agencies'
import type { ReportRow } from '@/core/records/reports'
import { users } from '../accounts/users'
import { createDice } from '../core/dice'
import { makeVisitor } from '../core/visitors'
import type { DemoService } from '../index'
import { orderBook } from '../orders/orderBook'
import { submitTeam } from '../teamBookings/teamBook'
import { agencies } from './agencyBook'

const TODAY = '2027-03-02'
const TOMORROW = '2027-03-03'
const PHONE = '13800002222'

const agency: AgencyWrite = {
  name: '听潮假期',
  shortCode: 'tingchao',
  phone: PHONE,
  settleType: 'MONTHLY',
  creditLimitCent: 500000,
  tickets: [{ scope: 'ALL', ticketTypeId: 0, settlePriceCent: 5000 }],
}

function office() {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${TODAY}T09:00`) })
  onTestFinished(() => void vi.useRealTimers())
  return callAs('manager')
}

const open = async (changes = {}) => Number((await agencyApi.save({ ...agency, ...changes }))!.id)

/** A confirmed group of three at ¥50.00 each. */
async function expectGroup({ world }: DemoService, agencyId: number, bookingDate: string) {
  const dice = createDice(1)
  const [leader, ...members] = [makeVisitor(dice), makeVisitor(dice), makeVisitor(dice)]
  const scope = world.tenant(1)
  const { id } = submitTeam(scope, agencies(scope).get(agencyId), {
    bookingDate,
    ticketTypeId: 4,
    leaderName: leader!.name,
    leaderPhone: leader!.phone,
    leaderCertNo: leader!.idNo,
    passengers: members.map(({ name, idNo }) => ({ name, certNo: idNo })),
  })
  await teamBookingApi.confirm(id)
  return teamBookingApi.detail(id)
}

const refund = (orderNo: string, amountCent: number) =>
  refundApi.apply({ orderNo, type: 'CUSTOM', amountCent, authPassword: passwordOf('manager') })

it('can’t be deleted while a group is still to come, also after a part of it was given back', async () => {
  const service = await office()
  const agencyId = await open()
  const { id, orderNo } = await expectGroup(service, agencyId, TOMORROW)
  await refund(orderNo!, 6000)
  await expect(agencyApi.remove(agencyId)).rejects.toThrow('还有 1 个已确认的团队未入园')

  // What its booking says is what its credit and the gate say.
  expect(await teamBookingApi.detail(id)).toMatchObject({ totalCount: 2, settleAmountCent: 9000 })
  expect((await agencyApi.detail(agencyId)).usedCreditCent).toBe(9000)
})

it('leaves its sales in the report when it is deleted', async () => {
  const service = await office()
  const agencyId = await open()
  const { orderNo } = await expectGroup(service, agencyId, TODAY)
  for (const ticket of orderBook(service.world.tenant(1)).find(orderNo!)!.tickets) ticket.usedCount = 1

  const today = { from: TODAY, to: TODAY }
  const settled = async () => {
    const rows: ReportRow[] = (await reportApi.agencySales(today))?.rows ?? []
    return rows.reduce((sum, { settleAmountCent }) => sum + Number(settleAmountCent), 0)
  }
  const before = await settled()
  await agencyApi.remove(agencyId)
  expect(await settled()).toBe(before)
  expect(before).toBeGreaterThanOrEqual(15000)
})

it('has settled nothing when its only group was called off', async () => {
  const service = await office()
  const { id } = await expectGroup(service, await open(), TOMORROW)
  await teamBookingApi.cancel(id)
  const rows: ReportRow[] = (await reportApi.agencySales({ from: TODAY, to: TODAY }))?.rows ?? []
  const row = rows.find(({ shortCode }) => shortCode === agency.shortCode)
  expect(row).toMatchObject({ qty: 0, settleAmountCent: 0 })
  expect(row!.lastSettleTime).toBeUndefined()
})

describe('the account of an agency', () => {
  const visitor = {
    username: `u${PHONE}`,
    phone: PHONE,
    roleCode: 'VISITOR',
    tenantId: 1,
    status: 1,
    secret: '',
  }

  it('is the one that its contact had as a visitor', async () => {
    const { world } = await office()
    const { userId } = users(world.platform).add(visitor)
    const agencyId = await open()
    expect(users(world.platform).where(({ phone }) => phone === PHONE)).toMatchObject([
      { userId, agencyId, username: 'tingchao', roleCode: 'AGENCY' },
    ])
  })

  it('keeps its name and password when a former visitor becomes the contact', async () => {
    const service = await office()
    users(service.world.platform).add(visitor)
    await agencyApi.save({ ...agency, id: 1, shortCode: 'agency01' })
    expect(users(service.world.platform).where(({ agencyId }) => agencyId === 1)).toHaveLength(1)
    await callAs('agency01', service)
    expect((await teamBookingApi.mine({ pageNo: 1, pageSize: 1 })).total).toBeGreaterThan(0)
  })

  it('is still its own after it was renamed', async () => {
    const { world } = await office()
    const agencyId = await open()
    const accounts = () => users(world.platform).where((user) => user.agencyId === agencyId)
    accounts()[0]!.username = 'renamed'
    await agencyApi.save({ ...agency, id: agencyId })
    expect(accounts()).toMatchObject([{ username: 'tingchao', phone: PHONE }])
  })

  it('can’t take the phone of somebody else’s staff', async () => {
    const { world } = await office()
    const [seller] = users(world.platform).where(({ username }) => username === 'seller01')
    await expect(open({ phone: seller!.phone })).rejects.toThrow('该手机号已绑定其他账号')
  })
})
