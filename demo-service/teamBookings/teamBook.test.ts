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

const dice = createDice(1)
const [leader, ...members] = [makeVisitor(dice), makeVisitor(dice), makeVisitor(dice)]

const group = (changes: Partial<TeamBookingSubmitRequest> = {}): TeamBookingSubmitRequest => ({
  bookingDate: '2027-03-02',
  ticketTypeId: 4,
  leaderName: leader!.name,
  leaderPhone: leader!.phone,
  leaderCertNo: leader!.idNo,
  passengers: members.map(({ name, idNo }) => ({ name, certNo: idNo })),
  ...changes,
})

/** A park on a quiet Tuesday, with the agency signed in. */
function park() {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-02T09:00') })
  onTestFinished(() => void vi.useRealTimers())
  return callAs('agency01')
}
const credit = async () => (await agencyApi.detail(1)).usedCreditCent

async function booked(service: DemoService, changes?: Partial<TeamBookingSubmitRequest>) {
  await callAs('agency01', service)
  const { id } = (await teamBookingApi.submit(group(changes))) as { id: number }
  await callAs('manager', service)
  return id
}

describe('a group booking', () => {
  it('uses the agency’s credit once it is confirmed, and the leader’s ID card admits everybody', async () => {
    const service = await park()
    const id = await booked(service, {
      leaderCertNo: ` ${leader!.idNo.slice(0, 6)} ${leader!.idNo.slice(6)} `,
    })
    const before = await credit()
    await teamBookingApi.confirm(id, '南门集合')
    expect((await credit()) - before).toBe(3 * 6800)
    await expect(teamBookingApi.confirm(id)).rejects.toThrow('该预约已确认')
    expect((await credit()) - before).toBe(3 * 6800)

    const { smsContent } = await teamBookingApi.detail(id)
    expect(smsContent).toContain('南门集合')
    expect(await checkApi.verify({ method: 'idcard', idNo: leader!.idNo })).toMatchObject({
      valid: true,
      qty: 3,
    })
    expect((await teamBookingApi.detail(id)).status).toBe('DONE')
  })

  it('is the office’s to cancel once its day is over', async () => {
    const service = await park()
    const id = await booked(service)
    await teamBookingApi.confirm(id)
    vi.setSystemTime(new Date('2027-03-20T09:00'))
    await callAs('agency01', service)
    await expect(teamBookingApi.cancel(id)).rejects.toThrow('请联系景区')
    await callAs('manager', service)
    await teamBookingApi.cancel(id)
    expect((await teamBookingApi.detail(id)).status).toBe('CANCELLED')
  })

  it('that was cancelled admits nobody, and gives credit and places back', async () => {
    const service = await park()
    const before = await callAs('manager', service).then(credit)
    const id = await booked(service)
    await teamBookingApi.confirm(id)
    const { teamQrcode } = await teamBookingApi.detail(id)
    await teamBookingApi.cancel(id)
    expect(await credit()).toBe(before)
    expect(await checkApi.verify({ method: 'qrcode', qrcode: teamQrcode })).toMatchObject({ valid: false })
    expect(await checkApi.verify({ method: 'idcard', idNo: leader!.idNo })).toMatchObject({ valid: false })
  })

  it('is changed by its agency alone: at the window it would turn credit into cash', async () => {
    const service = await park()
    const id = await booked(service)
    await teamBookingApi.confirm(id)
    const { orderNo } = await teamBookingApi.detail(id)
    const wish = { orderNo: orderNo!, newTicketTypeId: 3, payMethod: 'cash' as const }
    await expect(orderApi.exchange(wish)).rejects.toThrow('请由旅行社取消后重新预约')
  })

  it('keeps the price at which it was booked', async () => {
    const service = await park()
    const id = await booked(service)
    const { tickets = [], ...agency } = await agencyApi.detail(1)
    const dearer = tickets.map((line) => ({ ...line, settlePriceCent: 9900 }))
    await agencyApi.save({ ...agency, settleType: 'MONTHLY', tickets: dearer })
    expect((await teamBookingApi.detail(id)).settleAmountCent).toBe(3 * 6800)
  })

  it('isn’t confirmed when the credit was used up meanwhile', async () => {
    const service = await park()
    const id = await booked(service)
    const { tickets = [], ...agency } = await agencyApi.detail(1)
    const creditLimitCent = agency.usedCreditCent + 100
    await agencyApi.save({ ...agency, settleType: 'MONTHLY', tickets, creditLimitCent })
    await expect(teamBookingApi.confirm(id)).rejects.toThrow('剩余授信 ¥1.00，不足以结算本团 ¥204.00')
    expect((await teamBookingApi.detail(id)).status).toBe('PENDING')
  })

  it.each([
    ['a type without a price', { ticketTypeId: 5 }, '未授权给贵社'],
    ['a day that is over', { bookingDate: '2027-03-01' }, '入园日期已过'],
    ['a wrong ID number', { leaderCertNo: '110105199003070026' }, '不正确，请核对'],
    [
      'a person named twice',
      { passengers: [{ name: leader!.name, certNo: leader!.idNo }] },
      '重复，请核对名单',
    ],
  ])('is refused for %s', async (_what, changes, sentence) => {
    await park()
    await expect(teamBookingApi.submit(group(changes))).rejects.toThrow(sentence)
  })

  it('is written down once, however often the same request arrives', async () => {
    await park()
    const first = await teamBookingApi.submit(group(), 'same key')
    expect(await teamBookingApi.submit(group(), 'same key')).toEqual(first)
  })

  it('is out of reach for another agency', async () => {
    const service = await park()
    const foreign = (
      await callAs('manager', service).then(() => teamBookingApi.adminList({ pageNo: 1, pageSize: 50 }))
    ).rows.find(({ agencyName }) => agencyName === '海岬假日旅行社')!
    await callAs('agency01', service)
    await expect(teamBookingApi.detail(foreign.id)).rejects.toThrow('团队预约不存在')
    await expect(teamBookingApi.cancel(foreign.id)).rejects.toThrow('团队预约不存在')
  })
})
