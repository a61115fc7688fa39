/*
 * Follows a group booking through the API, from its submission by a travel agency to confirmation,
 * entry or cancellation by the park. The tests switch between an agency and a manager on the same
 * service, since each side may do different steps. The agency's used credit is the thread that
 * ties them together: confirming charges it, cancelling gives it back. Time is faked, so that
 * booking dates stay valid and a test can let the day pass.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { callAs } from '#testing'
import { agencyApi } from '@/core/api/agencies'
import { checkApi } from '@/core/api/checks'
import { orderApi } from '@/core/api/orders'
import { teamBookingApi } from '@/core/api/teamBookings'
import type { TeamBookingSubmitRequest } from '@/core/records/teamBookings'
import { createDice } from '../core/dice'
import { makeVisitor } from '../core/visitors'
import type { DemoService } from '../index'

/**
 * One leader and two members make a group of three, which is where the factor 3 in the expected
 * amounts and quantities comes from.
 */
const dice = createDice(1)
const [leader, ...members] = [makeVisitor(dice), makeVisitor(dice), makeVisitor(dice)]

/**
 * The changes are spread last, so a test overrides single fields of an otherwise valid request.
 */
const group = (changes: Partial<TeamBookingSubmitRequest> = {}): TeamBookingSubmitRequest => ({
  bookingDate: '2027-03-02',
  ticketTypeId: 4,
  leaderName: leader!.name,
  leaderPhone: leader!.phone,
  leaderCertNo: leader!.idNo,
  passengers: members.map(({ name, idNo }) => ({ name, certNo: idNo })),
  ...changes,
})

/** Signs in as an agency, on a day that isn't a real-name day. */
function signInAsAgency() {
  // Only Date is faked. Timers keep running, so asynchronous work in the service isn't held up.
  // The clock is restored when the test ends, also when it fails.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-02T09:00') })
  onTestFinished(() => {
    vi.useRealTimers()
  })
  return callAs('agency01')
}
/**
 * Reads the credit with whoever is signed in at that moment, so the order of the callAs calls
 * matters.
 */
const credit = async () => (await agencyApi.detail(1)).usedCreditCent

/**
 * Leaves the manager signed in. A test that goes on as the agency has to sign in again.
 */
async function submitGroup(service: DemoService, changes?: Partial<TeamBookingSubmitRequest>) {
  await callAs('agency01', service)
  const { id } = (await teamBookingApi.submit(group(changes))) as { id: number }
  await callAs('manager', service)
  return id
}

describe('a group booking', () => {
  it('uses the agency’s credit when it is confirmed, and admits the whole group by the leader’s ID card', async () => {
    const service = await signInAsAgency()
    // The ID number is entered with spaces around and inside it. The check at the gate further
    // down uses the plain number and must still find the group.
    const id = await submitGroup(service, {
      leaderCertNo: ` ${leader!.idNo.slice(0, 6)} ${leader!.idNo.slice(6)} `,
    })
    // Read after the submission, so the difference shows what the confirmation alone charges: 3 ×
    // 6800 = 20400 cents.
    const before = await credit()
    await teamBookingApi.confirm(id, '南门集合')
    expect((await credit()) - before).toBe(3 * 6800)
    // A second confirmation must fail and must not charge again, hence the repeated check of the
    // same difference.
    await expect(teamBookingApi.confirm(id)).rejects.toThrow('该预约已确认')
    expect((await credit()) - before).toBe(3 * 6800)

    const { smsContent } = await teamBookingApi.detail(id)
    expect(smsContent).toContain('南门集合')
    // The ID card of the leader alone admits all three people, and this single check completes the
    // booking.
    expect(await checkApi.verify({ method: 'idcard', idNo: leader!.idNo })).toMatchObject({
      valid: true,
      qty: 3,
    })
    expect((await teamBookingApi.detail(id)).status).toBe('DONE')
  })

  it('can be cancelled only by the staff of the park once its day has passed', async () => {
    const service = await signInAsAgency()
    const id = await submitGroup(service)
    await teamBookingApi.confirm(id)
    // Moves the clock from 2 March, the day of the visit, to 20 March. The agency is then refused,
    // while the manager can still cancel.
    vi.setSystemTime(new Date('2027-03-20T09:00'))
    await callAs('agency01', service)
    await expect(teamBookingApi.cancel(id)).rejects.toThrow('请联系景区')
    await callAs('manager', service)
    await teamBookingApi.cancel(id)
    expect((await teamBookingApi.detail(id)).status).toBe('CANCELLED')
  })

  it('returns the credit and admits nobody after its cancellation', async () => {
    const service = await signInAsAgency()
    // Read before the submission, so the final comparison covers the whole cycle: whatever the
    // booking took must have been returned.
    const before = await callAs('manager', service).then(credit)
    const id = await submitGroup(service)
    await teamBookingApi.confirm(id)
    // The code is fetched while the booking is confirmed, to prove that a code handed out earlier
    // stops working.
    const { teamQrcode } = await teamBookingApi.detail(id)
    await teamBookingApi.cancel(id)
    expect(await credit()).toBe(before)
    expect(await checkApi.verify({ method: 'qrcode', qrcode: teamQrcode })).toMatchObject({ valid: false })
    expect(await checkApi.verify({ method: 'idcard', idNo: leader!.idNo })).toMatchObject({ valid: false })
  })

  it('can’t be exchanged at the window, which would turn credit into cash', async () => {
    const service = await signInAsAgency()
    const id = await submitGroup(service)
    await teamBookingApi.confirm(id)
    // The order number is read after the confirmation, because the exchange refers to an order and
    // not to the booking.
    const { orderNo } = await teamBookingApi.detail(id)
    const exchange = { orderNo: orderNo!, newTicketTypeId: 3, payMethod: 'cash' as const }
    await expect(orderApi.exchange(exchange)).rejects.toThrow('请由旅行社取消后重新预约')
  })

  it('keeps the price at which it was booked', async () => {
    const service = await signInAsAgency()
    const id = await submitGroup(service)
    const { tickets = [], ...agency } = await agencyApi.detail(1)
    // The price rises from 6800 to 9900 cents after the submission. The booking must still show
    // 20400 and not 29700.
    const dearer = tickets.map((line) => ({ ...line, settlePriceCent: 9900 }))
    await agencyApi.save({ ...agency, settleType: 'MONTHLY', tickets: dearer })
    expect((await teamBookingApi.detail(id)).settleAmountCent).toBe(3 * 6800)
  })

  it('can’t be confirmed when the credit has been used up since', async () => {
    const service = await signInAsAgency()
    const id = await submitGroup(service)
    const { tickets = [], ...agency } = await agencyApi.detail(1)
    // Leaves exactly 100 cents of credit. That is the ¥1.00 in the expected message, against
    // ¥204.00 for the group.
    const creditLimitCent = agency.usedCreditCent + 100
    await agencyApi.save({ ...agency, settleType: 'MONTHLY', tickets, creditLimitCent })
    await expect(teamBookingApi.confirm(id)).rejects.toThrow('剩余授信 ¥1.00，不足以结算本团 ¥204.00')
    // A refused confirmation leaves the booking pending, so it can be tried again.
    expect((await teamBookingApi.detail(id)).status).toBe('PENDING')
  })

  // Each case changes one field of the valid request. In the last one the leader is also the only
  // passenger, so the same ID number appears twice.
  it.each([
    ['a type without a price', { ticketTypeId: 5 }, '未授权给贵社'],
    ['a day that is over', { bookingDate: '2027-03-01' }, '入园日期已过'],
    ['a wrong ID number', { leaderCertNo: '110105199003070026' }, '不正确，请核对'],
    [
      'a person who is listed twice',
      { passengers: [{ name: leader!.name, certNo: leader!.idNo }] },
      '重复，请核对名单',
    ],
  ])('is refused for %s', async (_what, changes, sentence) => {
    await signInAsAgency()
    await expect(teamBookingApi.submit(group(changes))).rejects.toThrow(sentence)
  })

  it('is stored only once when the same request is repeated', async () => {
    await signInAsAgency()
    // The second argument identifies the request. Repeating it must return the first result and
    // not a booking with a new id.
    const first = await teamBookingApi.submit(group(), 'same key')
    expect(await teamBookingApi.submit(group(), 'same key')).toEqual(first)
  })

  it('can’t be seen or cancelled by another agency', async () => {
    const service = await signInAsAgency()
    // The manager's list covers several agencies, so it supplies the id of a booking that isn't
    // from the signed-in one.
    const foreign = (
      await callAs('manager', service).then(() => teamBookingApi.adminList({ pageNo: 1, pageSize: 50 }))
    ).rows.find(({ agencyName }) => agencyName === '海岬假日旅行社')!
    await callAs('agency01', service)
    // The agency gets the message for a booking that doesn't exist, so the answer doesn't reveal
    // that the id belongs to someone else.
    await expect(teamBookingApi.detail(foreign.id)).rejects.toThrow('团队预约不存在')
    await expect(teamBookingApi.cancel(foreign.id)).rejects.toThrow('团队预约不存在')
  })
})
