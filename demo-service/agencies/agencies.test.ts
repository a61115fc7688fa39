/*
 * Checks the life of a travel agency against the demo service: its group bookings, credit, sales
 * report and sign-in account. Each test signs in as manager at a fixed time, creates or changes
 * agencies through the API, and looks at the stored accounts and orders directly where the API
 * doesn't show or change them. `bookGroup` submits a booking on the stored records and confirms it
 * through the API, so it needs the manager's sign-in first.
 */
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

/**
 * Has one price for all ticket types, so a group of three costs 3 × 5000 = 15000 cents, well
 * within the credit limit.
 */
const agency: AgencyWrite = {
  name: '听潮假期',
  shortCode: 'tingchao',
  phone: PHONE,
  settleType: 'MONTHLY',
  creditLimitCent: 500000,
  tickets: [{ scope: 'ALL', ticketTypeId: 0, settlePriceCent: 5000 }],
}

function signInAsManager() {
  // Only `Date` is faked, so real timers still run. The date is set before signing in, so that the
  // session starts at the faked time.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${TODAY}T09:00`) })
  onTestFinished(() => {
    vi.useRealTimers()
  })
  return callAs('manager')
}

const createAgency = async (changes = {}) => Number((await agencyApi.save({ ...agency, ...changes }))!.id)

/** Books and confirms a group of three at ¥50.00 each. */
async function bookGroup({ world }: DemoService, agencyId: number, bookingDate: string) {
  // A fixed seed gives the same three visitors in each run. The leader is sent separately, so only
  // the other two are passengers.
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

it('refuses to delete an agency whose group is still to come, also after a partial refund', async () => {
  const service = await signInAsManager()
  const agencyId = await createAgency()
  const { id, orderNo } = await bookGroup(service, agencyId, TOMORROW)
  // Takes back more than one person's price of 5000 cents. The credit must follow the refunded
  // amount, 15000 − 6000 = 9000, and not the price of the two remaining people, 10000.
  await refund(orderNo!, 6000)
  await expect(agencyApi.remove(agencyId)).rejects.toThrow('还有 1 个已确认的团队未入园')

  // Booking and credit count only the two remaining people.
  expect(await teamBookingApi.detail(id)).toMatchObject({ totalCount: 2, settleAmountCent: 9000 })
  expect((await agencyApi.detail(agencyId)).usedCreditCent).toBe(9000)
})

it('keeps the sales of a deleted agency in the report', async () => {
  const service = await signInAsManager()
  const agencyId = await createAgency()
  const { orderNo } = await bookGroup(service, agencyId, TODAY)
  // The group is booked for today, so the agency could not be deleted while a ticket is unused.
  for (const ticket of orderBook(service.world.tenant(1)).find(orderNo!)!.tickets) ticket.usedCount = 1

  const today = { from: TODAY, to: TODAY }
  const settled = async () => {
    const rows: ReportRow[] = (await reportApi.agencySales(today))?.rows ?? []
    // Adds up the rows of all agencies, so the total may exceed the 15000 cents of this group.
    return rows.reduce((sum, { settleAmountCent }) => sum + Number(settleAmountCent), 0)
  }
  const before = await settled()
  await agencyApi.remove(agencyId)
  expect(await settled()).toBe(before)
  // Makes sure that the comparison above wasn't between two empty reports.
  expect(before).toBeGreaterThanOrEqual(15000)
})

it('reports no settlement for an agency whose only group was cancelled', async () => {
  const service = await signInAsManager()
  const { id } = await bookGroup(service, await createAgency(), TOMORROW)
  await teamBookingApi.cancel(id)
  const rows: ReportRow[] = (await reportApi.agencySales({ from: TODAY, to: TODAY }))?.rows ?? []
  // The agency keeps its row after the cancellation, but with zeros and no settlement time.
  const row = rows.find(({ shortCode }) => shortCode === agency.shortCode)
  expect(row).toMatchObject({ qty: 0, settleAmountCent: 0 })
  expect(row!.lastSettleTime).toBeUndefined()
})

describe('the account of an agency', () => {
  // Has the same phone number as the new agency, which is how saving finds the account.
  const visitor = {
    username: `u${PHONE}`,
    phone: PHONE,
    roleCode: 'VISITOR',
    tenantId: 1,
    status: 1,
    passwordHash: '',
  }

  it('reuses the account that the contact had as a visitor', async () => {
    const { world } = await signInAsManager()
    const { userId } = users(world.platform).add(visitor)
    const agencyId = await createAgency()
    // The array must match in length too, so a second account with this phone number would fail
    // the test.
    expect(users(world.platform).where(({ phone }) => phone === PHONE)).toMatchObject([
      { userId, agencyId, username: 'tingchao', roleCode: 'AGENCY' },
    ])
  })

  it('keeps its name and password when a former visitor becomes the contact', async () => {
    const service = await signInAsManager()
    users(service.world.platform).add(visitor)
    // Gives the first agency the visitor's phone number. The visitor's account takes over the name
    // and password hash of `agency01`, and the old account is removed.
    await agencyApi.save({ ...agency, id: 1, shortCode: 'agency01' })
    expect(users(service.world.platform).where(({ agencyId }) => agencyId === 1)).toHaveLength(1)
    await callAs('agency01', service)
    expect((await teamBookingApi.mine({ pageNo: 1, pageSize: 1 })).total).toBeGreaterThan(0)
  })

  it('gets the agency’s code as its user name again when the agency is saved', async () => {
    const { world } = await signInAsManager()
    const agencyId = await createAgency()
    const accounts = () => users(world.platform).where((user) => user.agencyId === agencyId)
    // No account has the agency's code as its name now, so saving must fall back on the agency's
    // first account.
    accounts()[0]!.username = 'renamed'
    await agencyApi.save({ ...agency, id: agencyId })
    expect(accounts()).toMatchObject([{ username: 'tingchao', phone: PHONE }])
  })

  it('can’t have the phone number of another account', async () => {
    const { world } = await signInAsManager()
    const [seller] = users(world.platform).where(({ username }) => username === 'seller01')
    await expect(createAgency({ phone: seller!.phone })).rejects.toThrow('该手机号已绑定其他账号')
  })
})
