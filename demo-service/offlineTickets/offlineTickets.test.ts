/*
 * Runs the offline upload through the app's API modules against a demo service that is created
 * anew for each test. A typical test opens a shift in the morning, uploads records that a handheld
 * made at 11:30, and then compares the shift's cash, the orders or the pending list. Held records
 * are decided after signing in as a manager, so the order of the `callAs` calls matters: requests
 * are made as the user named last. The helpers and the service share one clock, which moves only
 * when the test code sets it.
 */
import { beforeEach, expect, it } from 'vitest'
import { callAs, passwordOf } from '#testing'
import { sellTickets } from '#testing/sales'
import { createDemoService } from '#demo/index'
import { ticketTypes } from '#demo/tickets/ticketTypes'
import { resumeModules, stopModules, tenants } from '#demo/tenants/tenantBook'
import { checkApi } from '@/core/api/checks'
import { deviceOfflineApi } from '@/core/api/offlineTickets'
import { orderApi } from '@/core/api/orders'
import { shiftApi } from '@/core/api/shifts'
import type { OfflineCheck, OfflineSale, OfflineTx } from '@/core/records/offlineTickets'

/**
 * The time of an upload, an hour and a half after the records of `common` were made.
 */
const NOW = new Date('2027-03-09T13:00:00+08:00').getTime()
const HANDHELD = 5
const SENIOR = 3

let service: ReturnType<typeof createDemoService>
/**
 * Not reset between tests. It keeps each `clientTxId` different, so that a record is a duplicate
 * only if a test sends the same object again.
 */
let recordCount = 0
let clock = 0

beforeEach(async () => {
  // 15 minutes before the records are made, so that a shift opened at the start of a test covers
  // them.
  clock = new Date('2027-03-09T11:15:00+08:00').getTime()
  service = await callAs('seller01', createDemoService({ password: passwordOf, now: () => clock }))
})

/**
 * `occurredAt` is in UTC: 03:30 is 11:30 at +08:00, the `createTime` that the first test expects
 * of the order.
 */
const common = () => ({
  clientTxId: `HH5-${NOW}-${++recordCount}`,
  occurredAt: '2027-03-09 03:30:00',
  certNo: '',
  phone: '13800001111',
  ticketNo: `HH${String(7_000_000_000 + recordCount)}`,
})
/**
 * Two tickets at 6000 cents make the 12,000. A test that changes `qty` must change `amountCent`
 * too, or the price no longer matches.
 */
const sale = (fields: Partial<OfflineSale> = {}): OfflineSale => ({
  ...common(),
  txType: 'SELL',
  ticketTypeId: SENIOR,
  qty: 2,
  certs: [{ name: '现场游客', idNo: '', phone: '13800001111', certType: 'phone' }],
  amountCent: 12_000,
  ...fields,
})
const check = (ticketNo: string, matchResult: OfflineCheck['matchResult'] = 'HIT'): OfflineCheck => ({
  ...common(),
  txType: 'CHECK',
  method: 'qrcode',
  phone: '',
  ticketNo,
  matchResult,
})
/**
 * Sets the clock to 13:00 on 9 March, so a test that has moved on to a later day can't use this
 * helper without turning time back.
 */
const upload = (...items: OfflineTx[]) => {
  clock = NOW
  return deviceOfflineApi.upload({ deviceId: HANDHELD, items })
}
const pending = async () => (await deviceOfflineApi.pending({ pageNo: 1, pageSize: 100 })).rows
/**
 * Reads the open shift of whoever is signed in, so tests return to `seller01` before they ask for
 * it.
 */
const cash = async () => (await shiftApi.current())?.cashCent

it('books an offline sale once, in the shift of its seller and with the number of the printed ticket', async () => {
  await shiftApi.open()
  const sold = sale()
  expect(await upload(sold)).toEqual({ accepted: 1, duplicated: 0, pending: 0 })
  // `sold` is recognised by its `clientTxId`, so only the new sale is added: 2 × 12,000 = 24,000
  // in cash, and 4 of the 20 tickets of the allowance.
  expect(await upload(sold, sale())).toEqual({ accepted: 1, duplicated: 1, pending: 0 })
  expect(await cash()).toBe(24_000)
  expect(await orderApi.query({ orderNo: sold.ticketNo, limit: 5 })).toMatchObject([
    { payStatus: 1, personCount: 2, createTime: '2027-03-09 11:30:00', slot: 'A-08:00-12:00' },
  ])
  expect(await deviceOfflineApi.quota({ deviceId: HANDHELD })).toContainEqual({
    ticketTypeId: SENIOR,
    totalQty: 20,
    usedQty: 4,
  })
})

// In each case an ordinary sale first uses 2 of the 20 tickets, which leaves the 18 in the first
// message. The second case took 10,000 for two tickets that cost 12,000.
it.each<[string, Partial<OfflineSale>, string]>([
  ['beyond the offline allowance', { qty: 20, amountCent: 120_000 }, '离线票额不足（剩 18 张）'],
  ['at another price', { amountCent: 10_000 }, '收款与当前售价不符'],
  ['of a type that is not for handhelds', { ticketTypeId: 4 }, '不在该渠道销售'],
])('holds a sale %s until staff approve it, and then books it unchanged', async (_name, fields, reason) => {
  await shiftApi.open()
  const late = sale(fields)
  expect(await upload(sale(), late)).toEqual({ accepted: 1, duplicated: 0, pending: 1 })
  await callAs('manager', service)
  const [record] = await pending()
  expect(record!.rejectReason).toContain(reason)
  const decision = { id: record!.id, action: 'PASS', reason: '人工裁决通过' } as const
  await deviceOfflineApi.resolve(decision)
  // Another approval would book the sale twice, so it must be refused.
  await expect(deviceOfflineApi.resolve(decision)).rejects.toThrow('已裁决')
  expect(await pending()).toEqual([])
  await callAs('seller01', service)
  expect(await cash()).toBe(12_000 + late.amountCent)
})

it.each([
  ['has closed the shift since', '周小满已交班', 6000],
  ['never opened a shift', '沈知远未开班', undefined],
])('holds a sale for approval when its seller %s', async (_name, reason, cashCent) => {
  // Only the closed case expects an amount, so `cashCent` also tells the cases apart. The `userId`
  // in the record decides whose sale it is, although `gate01` uploads it.
  const isClosed = !!cashCent
  const sold = { ...sale({ qty: 1, amountCent: 6000 }), userId: isClosed ? 3 : 2 }
  if (isClosed) {
    await shiftApi.open()
    clock = NOW
    await shiftApi.close({ handoverCent: 6000 })
    await shiftApi.open()
  }
  await callAs('gate01', service)
  expect(await upload(sold)).toMatchObject({ pending: 1 })
  await callAs('manager', service)
  const [record] = await pending()
  expect(record!.rejectReason).toBe(reason)
  await deviceOfflineApi.resolve({ id: record!.id, action: 'PASS', reason: '人工裁决通过' })
  expect(await pending()).toEqual([])
  expect(await orderApi.query({ orderNo: sold.ticketNo, limit: 5 })).toMatchObject([{ payStatus: 1 }])
  await callAs('seller01', service)
  // Index 1 is the closed shift, behind the one opened after it. The approval adds the 6000 to the
  // shift that covers 11:30, which then matches the 6000 handed over.
  if (isClosed) expect((await shiftApi.history({}))[1]).toMatchObject({ cashCent, diffCent: 0 })
})

it('books sales from before the suspension of a park, and later ones only after its end and an approval', async () => {
  await shiftApi.open()
  const { platform } = service.world
  const park = tenants(platform).get(1)
  // The suspension starts between the sale of 11:30 and the late one, whose 04:30 UTC is 12:30
  // here. Both are uploaded at 13:00, so the time of the sale decides and not that of the upload.
  clock = new Date('2027-03-09T12:00:00+08:00').getTime()
  stopModules(platform, park, { scope: 'MODULE', modules: ['ticket'], reason: '' })
  const late = sale({ occurredAt: '2027-03-09 04:30:00' })
  expect(await upload(sale(), late)).toEqual({ accepted: 1, duplicated: 0, pending: 1 })

  await callAs('manager', service)
  const [record] = await pending()
  const decision = { id: record!.id, action: 'PASS', reason: '人工裁决通过' } as const
  // The refusal must leave the record pending, or the same decision couldn't succeed after
  // `resumeModules`.
  await expect(deviceOfflineApi.resolve(decision)).rejects.toThrow('售出时景区已暂停服务')
  resumeModules(platform, park)
  await deviceOfflineApi.resolve(decision)
  await callAs('seller01', service)
  expect(await cash()).toBe(24_000)
})

it('books the valid records of an upload and holds the invalid ones for staff', async () => {
  await shiftApi.open()
  const longName = sale({ certs: [{ ...sale().certs[0]!, name: '长'.repeat(45) }] })
  const half = { ...sale(), amountCent: null } as unknown as OfflineSale
  const nobody = sale({ certs: [] })
  const items = [check(`https://example.com/${'x'.repeat(400)}`, 'MISS'), half, longName, nobody, sale()]
  // Booked are `longName`, `nobody` and the plain sale, 3 × 12,000 = 36,000. The check finds no
  // ticket, and `half` has no amount.
  expect(await upload(...items)).toEqual({ accepted: 3, duplicated: 0, pending: 2 })
  expect(await upload(...items)).toMatchObject({ duplicated: 5 })
  expect(await cash()).toBe(36_000)

  await callAs('manager', service)
  const broken = (await pending()).find(({ clientTxId }) => clientTxId === half.clientTxId)!
  const decide = (action: 'PASS' | 'REJECT') =>
    deviceOfflineApi.resolve({ id: broken.id, action, reason: '人工裁决' })
  await expect(decide('PASS')).rejects.toThrow('流水内容有误')
  await decide('REJECT')
  expect(await pending()).toHaveLength(1)
})

it('marks a checked ticket as used, and holds checks of used or unknown tickets for staff', async () => {
  await shiftApi.open()
  const { orderNo, qrcode } = await sellTickets(3)
  const synced = await deviceOfflineApi.ticketSync({ deviceId: HANDHELD, days: 3 })
  // The three tickets of the order share one QR code but have a row each.
  expect(synced.filter((ticket) => ticket.qrcode === qrcode)).toHaveLength(3)

  const ticketNo = `TK${orderNo}`
  // The two checks of `ticketNo` have different ids, so the second isn't a duplicate but a
  // repeated use.
  expect(await upload(check(ticketNo), check(ticketNo), check(qrcode, 'MISS'), check('X1', 'MISS'))).toEqual({
    accepted: 1,
    duplicated: 0,
    pending: 3,
  })
  const uses = async () => (await orderApi.detail(orderNo)).items?.map(({ usedCount }) => usedCount)
  expect(await uses()).toEqual([1, 0, 0])
  expect(await deviceOfflineApi.ticketSync({ deviceId: HANDHELD, days: 3 })).toContainEqual(
    expect.objectContaining({ ticketNo, usedCount: 1, usedOn: '2027-03-09' }),
  )

  await callAs('manager', service)
  const [again, scanned, unknown] = await pending()
  const pass = (id: unknown) =>
    deviceOfflineApi.resolve({ id: id as number, action: 'PASS', reason: '人工裁决通过' })
  await expect(pass(again!.id)).rejects.toThrow('已在别处核销')
  await pass(scanned!.id)
  await expect(pass(unknown!.id)).rejects.toThrow('未找到')
  // Approving the scanned QR code admits the two tickets that were still unused; the one checked
  // before isn't counted again.
  expect(await uses()).toEqual([1, 1, 1])
  for (const { id } of [again!, unknown!])
    await deviceOfflineApi.resolve({ id, action: 'REJECT', reason: '人工驳回' })
  expect(await pending()).toEqual([])
})

it('admits a visitor only once a day, also when the entry of the day before is uploaded late', async () => {
  await shiftApi.open()
  ticketTypes(service.world.tenant(1)).get(5).validityType = 'DAY3'
  const { orderNo } = await orderApi.create({ ticketTypeId: 5, qty: 1, certs: [], channel: 'window' })
  const { qrcode } = await orderApi.pay({ orderNo, payMethod: 'wx' })
  clock += 24 * 60 * 60_000
  await callAs('gate01', service)
  const enter = async () => (await checkApi.verify({ method: 'qrcode', qrcode })).lightColor
  expect(await enter()).toBe('green')
  clock += 60_000
  // A check made on 9 March that arrives on 10 March, after that day's entry.
  const late = { deviceId: HANDHELD, items: [check(`TK${orderNo}`)] }
  expect(await deviceOfflineApi.upload(late)).toMatchObject({ accepted: 1 })
  // The late entry must not replace the newer check time, or the ticket would look unused today
  // and could open the gate again.
  expect(await enter()).toBe('yellow')
})

it('increases an offline allowance or replaces it', async () => {
  await callAs('manager', service)
  const request = { deviceId: HANDHELD, ticketTypeId: SENIOR, saleDate: '2027-03-09', qty: 20 }
  // The allowance starts at 20, so adding 20 gives 40, and replacing it gives 20 again.
  expect(await deviceOfflineApi.assignQuota({ ...request, add: true })).toEqual({
    totalQty: 40,
    remainQty: 40,
  })
  expect(await deviceOfflineApi.assignQuota({ ...request, add: false })).toEqual({
    totalQty: 20,
    remainQty: 20,
  })
})
