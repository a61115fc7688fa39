import { beforeEach, describe, expect, it, vi } from 'vitest'
import { machineStore } from '@/core/lib/shell'
import type { OfflineTicket, OfflineTx } from '@/core/records/offlineTickets'
import type { TicketTypeOnSale } from '@/core/records/tickets'
import { pretendShell } from '#testing/shell'
import {
  appendTx,
  claimTx,
  hasUnreadableTx,
  loadQuota,
  loadTickets,
  loadTx,
  matchOffline,
  newClientTxId,
  quotaLeft,
  removeTx,
  savePulled,
  settleUnreadableTx,
  type Search,
} from './handheldDb'
import { checkOffline, sellOffline } from './offlineWork'

const NOON = new Date('2027-03-09T12:00:00')
const TODAY = '2027-03-09'

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: NOON })
  return () => {
    vi.useRealTimers()
    vi.restoreAllMocks()
  }
})

const TICKETS: OfflineTicket[] = [
  { ticketNo: 'TK1', qrcode: 'TP1.A', certNo: 'ID1', phone: '139', usedCount: 1, maxUseCount: 1 },
  { ticketNo: 'TK1-2', qrcode: 'TP1.A', certNo: 'ID2', phone: '139', maxUseCount: 2 },
  { ticketNo: 'TK2', certNo: '', phone: '' },
  { ticketNo: 'TK3', certNo: 'ID3', validFrom: '2027-03-10', validTo: '2027-03-10' },
  { ticketNo: 'TK4', certNo: 'ID3', usedCount: 1, validFrom: '2027-03-08', validTo: TODAY },
]

describe('a search', () => {
  it.each<[string, Search, string | undefined, 'hit' | 'used up' | 'nothing']>([
    ['a ticket that is used up', { ticketNo: 'TK1' }, 'TK1', 'used up'],
    ['the next ticket of an order by its number', { ticketNo: '1' }, 'TK1-2', 'hit'],
    ['the next ticket of a QR code', { ticketNo: ' TP1.A ' }, 'TK1-2', 'hit'],
    ['the next ticket of a phone', { phone: '139' }, 'TK1-2', 'hit'],
    ['a ticket without a number of uses, once', { ticketNo: 'TK2' }, 'TK2', 'hit'],
    ['an ID card', { certNo: 'ID2' }, 'TK1-2', 'hit'],
    ['nobody for nothing', { certNo: ' ', phone: '' }, undefined, 'nothing'],
    ['no ticket of tomorrow, but the one of today', { certNo: 'ID3' }, 'TK4', 'used up'],
    ['no ticket of tomorrow', { ticketNo: 'TK3' }, undefined, 'nothing'],
  ])('finds %s', (_name, search, ticketNo, end) => {
    savePulled(TICKETS, [])
    const found = matchOffline(search)
    expect(found.ticket?.ticketNo).toBe(ticketNo)
    expect(found).toMatchObject({ hit: end === 'hit', usedUp: end === 'used up' })
  })
})

it.each([
  [12, '12', 2],
  ['12', 12, 2],
  [13, 13, 0],
  [14, 14, undefined],
])('tells what is left of type %o', (stored, asked, left) => {
  const counts = stored === 13 ? { totalQty: 5, usedQty: 7 } : { totalQty: 2 }
  expect(quotaLeft(stored === 14 ? [] : [{ ticketTypeId: stored, ...counts }], asked)).toBe(left)
})

const SENIOR = { ticketTypeId: 3, name: '优待票', priceCent: 6000 } as TicketTypeOnSale
const HAND = { deviceId: 5, userId: 3 }
const holder = { name: '现场游客', idNo: '', phone: '138', certType: 'phone' }
const sell = (qty: number) => sellOffline({ type: SENIOR, qty, holder }, HAND)

const QUOTA = [{ ticketTypeId: 3, totalQty: 5, usedQty: 0 }]

/** Writing to one list fails, as on a full machine. */
function refuseToWrite(key: string): void {
  const write = machineStore.write.bind(machineStore)
  vi.spyOn(machineStore, 'write').mockImplementation((to, text) => {
    if (to === key) throw new Error('full')
    write(to, text)
  })
}

describe.each([
  ['in the app', () => pretendShell()],
  ['in a browser', () => () => {}],
])('the store %s', (_name, begin) => {
  beforeEach(() => {
    const end = begin()
    savePulled(TICKETS, QUOTA)
    return end
  })

  it('sells nothing and lets nobody in when it can not be written', () => {
    refuseToWrite('hh_tx')
    expect(sell(2)).toEqual({ refusal: '本机存储写入失败，没有出票，请勿收款' })
    expect(() => checkOffline('qrcode', 'TK2', HAND)).toThrow('full')
    expect([loadTx(), loadTickets(), loadQuota()]).toEqual([[], TICKETS, QUOTA])
  })

  it.each([
    ['a pull', 'hh_quota', () => savePulled([], [])],
    ['an upload', 'hh_tx', () => removeTx(loadTx())],
  ])('keeps all lists when one of %s can not be written', (_name, key, work) => {
    sell(2)
    checkOffline('qrcode', 'TK2', HAND)
    const before = [loadTx(), loadTickets(), loadQuota()]
    refuseToWrite(key)
    expect(work).toThrow('full')
    expect([loadTx(), loadTickets(), loadQuota()]).toEqual(before)
  })

  it.each(['{"half', '{"not":"a list"}'])('puts %s aside before it is replaced', (text) => {
    machineStore.write('hh_tx', text)
    expect(loadTx()).toEqual([])
    expect(sell(1)).toHaveProperty('ticketNo')
    expect(loadTx()).toHaveLength(1)
    expect(machineStore.read(`hh_tx_unreadable_${NOON.getTime()}`)).toBe(text)
    // Nobody has looked at them yet.
    expect(hasUnreadableTx()).toBe(true)
    settleUnreadableTx()
    expect(hasUnreadableTx()).toBe(false)
  })

  it('counts what the service has not been told on top of what it says', () => {
    sell(2)
    vi.setSystemTime(new Date('2027-03-08T23:59:00'))
    sell(1)
    vi.setSystemTime(NOON)
    expect(checkOffline('idcard', 'ID2', HAND)).toEqual({ ticketTypeName: '', qty: 1, left: 1 })
    expect(checkOffline('qrcode', 'TK9', HAND)).toBeUndefined()

    savePulled(TICKETS, [{ ticketTypeId: '3', totalQty: 10, usedQty: 1 }])
    expect(quotaLeft(loadQuota(), 3)).toBe(7)
    expect(checkOffline('idcard', 'ID2', HAND)).toMatchObject({ left: 0 })
    expect(checkOffline('idcard', 'ID2', HAND)).toBeUndefined()
  })

  it('removes only what was uploaded, and counts it until the next pull', () => {
    sell(1)
    checkOffline('qrcode', 'TK2', HAND)
    const sent = loadTx()
    sell(1)
    removeTx(sent)
    expect(loadTx()).toHaveLength(1)
    expect(quotaLeft(loadQuota(), 3)).toBe(3)
    expect(checkOffline('qrcode', 'TK2', HAND)).toBeUndefined()
  })
})

it('lets a ticket for several days in once on each, also when its first use is uploaded', () => {
  const days = { maxUseCount: 3, validFrom: '2027-03-08', validTo: '2027-03-10' }
  savePulled(
    [
      { ticketNo: 'TK5', ...days },
      { ticketNo: 'TK6', usedCount: 1, usedOn: TODAY, ...days },
    ],
    [],
  )
  const check = (ticketNo: string) => checkOffline('qrcode', ticketNo, HAND)?.left
  expect([check('TK5'), check('TK5'), check('TK6')]).toEqual([2, undefined, undefined])
  removeTx(loadTx())
  expect(check('TK5')).toBeUndefined()
  vi.setSystemTime(new Date('2027-03-10T00:01:00'))
  expect([check('TK5'), check('TK6')]).toEqual([1, 1])
})

it('lets nobody in twice today because of a check of yesterday that is still stored', () => {
  const days = { maxUseCount: 3, validFrom: '2027-03-08', validTo: '2027-03-10' }
  savePulled([{ ticketNo: 'TK5', ...days }], [])
  vi.setSystemTime(new Date('2027-03-08T12:00:00'))
  checkOffline('qrcode', 'TK5', HAND)
  vi.setSystemTime(NOON)
  savePulled([{ ticketNo: 'TK5', usedCount: 1, usedOn: TODAY, ...days }], [])
  expect(checkOffline('qrcode', 'TK5', HAND)).toBeUndefined()
})

it('counts once what the service knows already, though its answer was lost', () => {
  const ticket = { ticketNo: 'TK5', maxUseCount: 2, validFrom: TODAY, validTo: '2027-03-10' }
  savePulled([ticket], QUOTA)
  sell(2)
  checkOffline('qrcode', 'TK5', HAND)
  const sold = { ticketNo: `TK${loadTx()[0]!.ticketNo}`, validFrom: TODAY, validTo: TODAY }
  savePulled([{ ...ticket, usedCount: 1, usedOn: TODAY }, sold], [{ ...QUOTA[0]!, usedQty: 2 }])
  vi.setSystemTime(NOON.getTime() + 1000)
  sell(1)
  expect(quotaLeft(loadQuota(), 3)).toBe(2)
  expect(checkOffline('qrcode', 'TK5', HAND)).toBeUndefined()
  vi.setSystemTime(new Date('2027-03-10T00:01:00'))
  expect(checkOffline('qrcode', 'TK5', HAND)).toMatchObject({ left: 0 })
})

it('sells no more tickets on one ID number than the service would book', () => {
  savePulled([{ ticketNo: 'TK1', certNo: 'ID1', validFrom: TODAY, validTo: TODAY }], [])
  const sellTo = (idNo: string, qty: number) =>
    Object.keys(sellOffline({ type: SENIOR, qty, holder: { ...holder, idNo } }, HAND))[0]
  expect([sellTo('ID1', 3), sellTo('ID1', 1), sellTo('ID1', 2), sellTo('ID1', 1), sellTo('ID2', 3)]).toEqual([
    ...['refusal', 'ticketNo', 'refusal', 'ticketNo', 'ticketNo'],
  ])
})

it('remembers what an ID number has bought after the upload, and once when a pull knows of it', () => {
  const sellTo = (qty: number) =>
    Object.keys(sellOffline({ type: SENIOR, qty, holder: { ...holder, idNo: 'ID1' } }, HAND))[0]
  sellTo(2)
  const sent = loadTx()
  removeTx(sent)
  expect(sellTo(2)).toBe('refusal')
  const ticket = { certNo: 'ID1', validFrom: TODAY, validTo: TODAY }
  savePulled(
    ['', '-2'].map((end) => ({ ...ticket, ticketNo: `TK${sent[0]!.ticketNo}${end}` })),
    [],
  )
  expect([sellTo(2), sellTo(1)]).toEqual(['refusal', 'ticketNo'])
})

it('gives the records of an earlier version to whoever is there, and leaves the others to their sellers', () => {
  sell(1)
  const [{ userId: _, ...old }] = loadTx() as [OfflineTx]
  appendTx(old as OfflineTx)
  claimTx(4)
  expect(loadTx().map(({ userId }) => userId)).toEqual([3, 4])
})

it('names each record of a millisecond differently', () => {
  const names = [1, 2].map(() => {
    const clientTxId = newClientTxId(undefined, loadTx().length)
    appendTx({ clientTxId } as OfflineTx)
    return clientTxId
  })
  expect(names).toEqual([`HH0-${NOON.getTime()}-0`, `HH0-${NOON.getTime()}-1`])
})
