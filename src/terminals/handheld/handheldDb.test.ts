/*
 * Checks how the stored tickets, allowances and waiting records of the handheld work together,
 * without a page or a service. `savePulled` plays a pull, `sellOffline` and `checkOffline` add
 * records, and `removeTx` plays a finished upload. The rule behind many of the tests is that a
 * sale or entry counts exactly once, whether it is still waiting, already uploaded or part of the
 * pulled list. The date stands still at noon, and tests move it by hand where a change of day
 * matters.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { machineStore } from '@/core/lib/shell'
import type { OfflineTicket, OfflineTx } from '@/core/records/offlineTickets'
import type { TicketTypeOnSale } from '@/core/records/tickets'
import { pretendShell } from '#testing/shell'
import {
  appendTx,
  setMissingUser,
  hasUnreadableTx,
  loadQuota,
  loadTickets,
  loadTx,
  matchOffline,
  newClientTxId,
  quotaLeft,
  removeTx,
  savePulled,
  dismissUnreadableTx,
  type TicketSearch,
} from './handheldDb'
import { checkOffline, sellOffline } from './offlineWork'

const NOON = new Date('2027-03-09T12:00:00')
const TODAY = '2027-03-09'

// Only the date is faked. The returned function runs after each test and also removes the failing
// writes of `failWritesTo`.
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: NOON })
  return () => {
    vi.useRealTimers()
    vi.restoreAllMocks()
  }
})

/**
 * TK1 and TK1-2 share a QR code and a phone number, but the first is used up, so a search has to
 * move on to the second. TK3 and TK4 share an ID number, but only TK4 is valid today. TK4 has no
 * `maxUseCount` and still counts as used up after one use.
 */
const TICKETS: OfflineTicket[] = [
  { ticketNo: 'TK1', qrcode: 'TP1.A', certNo: 'ID1', phone: '139', usedCount: 1, maxUseCount: 1 },
  { ticketNo: 'TK1-2', qrcode: 'TP1.A', certNo: 'ID2', phone: '139', maxUseCount: 2 },
  { ticketNo: 'TK2', certNo: '', phone: '' },
  { ticketNo: 'TK3', certNo: 'ID3', validFrom: '2027-03-10', validTo: '2027-03-10' },
  { ticketNo: 'TK4', certNo: 'ID3', usedCount: 1, validFrom: '2027-03-08', validTo: TODAY },
  { ticketNo: 'TKx7' },
]

describe('matchOffline', () => {
  it.each<[string, TicketSearch, string | undefined, 'hit' | 'used up' | 'nothing']>([
    ['a used-up ticket', { ticketNo: 'TK1' }, 'TK1', 'used up'],
    ['the next unused ticket of an order number', { ticketNo: '1' }, 'TK1-2', 'hit'],
    ['the next unused ticket of a QR code', { ticketNo: ' TP1.A ' }, 'TK1-2', 'hit'],
    ['the next unused ticket of a phone number', { phone: '139' }, 'TK1-2', 'hit'],
    ['a ticket without a use limit', { ticketNo: 'TK2' }, 'TK2', 'hit'],
    ['a ticket number in lower case', { ticketNo: 'tk2' }, 'TK2', 'hit'],
    ['a ticket that is stored with a small letter', { ticketNo: 'TKx7' }, 'TKx7', 'hit'],
    ['the ticket of an ID number', { certNo: 'ID2' }, 'TK1-2', 'hit'],
    ['nothing for an empty search', { certNo: ' ', phone: '' }, undefined, 'nothing'],
    ['today’s ticket instead of tomorrow’s', { certNo: 'ID3' }, 'TK4', 'used up'],
    ['nothing if the ticket is valid tomorrow', { ticketNo: 'TK3' }, undefined, 'nothing'],
  ])('finds %s', (_name, search, ticketNo, result) => {
    savePulled(TICKETS, [])
    const found = matchOffline(search)
    expect(found.ticket?.ticketNo).toBe(ticketNo)
    expect(found).toMatchObject({ hit: result === 'hit', usedUp: result === 'used up' })
  })
})

// Type ids may be numbers or strings and must match either way. An overdrawn allowance, 5 - 7,
// gives 0, while a type without an allowance gives undefined.
it.each([
  [12, '12', 2],
  ['12', 12, 2],
  [13, 13, 0],
  [14, 14, undefined],
])('quotaLeft finds the allowance stored for type %o by the id %o', (stored, searched, left) => {
  const counts = stored === 13 ? { totalQty: 5, usedQty: 7 } : { totalQty: 2 }
  expect(quotaLeft(stored === 14 ? [] : [{ ticketTypeId: stored, ...counts }], searched)).toBe(left)
})

const SENIOR = { ticketTypeId: 3, name: '优待票', priceCent: 6000 } as TicketTypeOnSale
const ORIGIN = { deviceId: 5, userId: 3 }
const holder = { name: '现场游客', idNo: '', phone: '138', certType: 'phone' }
const sell = (qty: number) => sellOffline({ type: SENIOR, qty, holder }, ORIGIN)

const QUOTA = [{ ticketTypeId: 3, totalQty: 5, usedQty: 0 }]

/** Makes writes to one list fail, as when the storage is full. */
function failWritesTo(key: string): void {
  const write = machineStore.write.bind(machineStore)
  vi.spyOn(machineStore, 'write').mockImplementation((to, text) => {
    if (to === key) throw new Error('full')
    write(to, text)
  })
}

// Runs the same tests with and without the pretended shell. `setUp` returns its own clean-up
// function, which the inner `beforeEach` hands on to Vitest.
describe.each([
  ['in the app', () => pretendShell()],
  ['in a browser', () => () => {}],
])('the offline lists %s', (_name, setUp) => {
  beforeEach(() => {
    const cleanUp = setUp()
    savePulled(TICKETS, QUOTA)
    return cleanUp
  })

  // A sale that can't be recorded is refused with a text, while a check throws, which
  // `checkStoredTickets` turns into a result. In both cases tickets and allowances must not show a
  // use that has no record.
  it('stay unchanged when a sale or check can’t be stored', () => {
    failWritesTo('hh_tx')
    expect(sell(2)).toEqual({ refusal: '本机存储写入失败，没有出票，请勿收款' })
    expect(() => checkOffline('qrcode', 'TK2', ORIGIN)).toThrow('full')
    expect([loadTx(), loadTickets(), loadQuota()]).toEqual([[], TICKETS, QUOTA])
  })

  it.each([
    ['a pull', 'hh_quota', () => savePulled([], [])],
    ['an upload', 'hh_tx', () => removeTx(loadTx())],
  ])('are all restored when one list of %s can’t be stored', (_name, key, work) => {
    // Creates waiting records first, so that a list which is lost or only half changed differs
    // from `before`.
    sell(2)
    checkOffline('qrcode', 'TK2', ORIGIN)
    const before = [loadTx(), loadTickets(), loadQuota()]
    failWritesTo(key)
    expect(work).toThrow('full')
    expect([loadTx(), loadTickets(), loadQuota()]).toEqual(before)
  })

  // The first text is broken JSON, the second is valid JSON but not an array. Both count as
  // unreadable, and selling goes on with a new list while the old text is kept under a key with
  // the current time.
  it.each(['{"half', '{"not":"a list"}'])('keep a copy of the unreadable text %s', (text) => {
    machineStore.write('hh_tx', text)
    expect(loadTx()).toEqual([])
    expect(sell(1)).toHaveProperty('ticketNo')
    expect(loadTx()).toHaveLength(1)
    expect(machineStore.read(`hh_tx_unreadable_${NOON.getTime()}`)).toBe(text)
    // The warning stays until staff have dismissed it.
    expect(hasUnreadableTx()).toBe(true)
    dismissUnreadableTx()
    expect(hasUnreadableTx()).toBe(false)
  })

  it('include sales and checks that are not uploaded yet', () => {
    sell(2)
    // A sale of yesterday, which must not reduce today's allowance.
    vi.setSystemTime(new Date('2027-03-08T23:59:00'))
    sell(1)
    vi.setSystemTime(NOON)
    expect(checkOffline('idcard', 'ID2', ORIGIN)).toEqual({ ticketTypeName: '', qty: 1, left: 1 })
    expect(checkOffline('qrcode', 'TK9', ORIGIN)).toBeUndefined()

    savePulled(TICKETS, [{ ticketTypeId: '3', totalQty: 10, usedQty: 1 }])
    // 10 in total, less 1 used at the service and 2 sold here today, leaves 7. Yesterday's ticket
    // isn't subtracted.
    expect(quotaLeft(loadQuota(), 3)).toBe(7)
    // The pulled list doesn't know the first entry yet, so its waiting record is applied again: 2
    // uses less 1 and this one leave 0.
    expect(checkOffline('idcard', 'ID2', ORIGIN)).toMatchObject({ left: 0 })
    expect(checkOffline('idcard', 'ID2', ORIGIN)).toBeUndefined()
  })

  it('lose only uploaded records, which still count until the next pull', () => {
    sell(1)
    checkOffline('qrcode', 'TK2', ORIGIN)
    const sent = loadTx()
    sell(1)
    // Removes what was sent but not the sale made since. Both sales still count: 5 - 1 - 1 = 3.
    removeTx(sent)
    expect(loadTx()).toHaveLength(1)
    expect(quotaLeft(loadQuota(), 3)).toBe(3)
    expect(checkOffline('qrcode', 'TK2', ORIGIN)).toBeUndefined()
  })
})

it('checkOffline accepts a ticket for several days once per day, also after an upload', () => {
  const days = { maxUseCount: 3, validFrom: '2027-03-08', validTo: '2027-03-10' }
  savePulled(
    [
      { ticketNo: 'TK5', ...days },
      { ticketNo: 'TK6', usedCount: 1, usedOn: TODAY, ...days },
    ],
    [],
  )
  const check = (ticketNo: string) => checkOffline('qrcode', ticketNo, ORIGIN)?.left
  // TK5 has 2 of 3 uses left after its first entry, but the second on the same day is refused. TK6
  // is refused because `usedOn` says that it was used today.
  expect([check('TK5'), check('TK5'), check('TK6')]).toEqual([2, undefined, undefined])
  removeTx(loadTx())
  expect(check('TK5')).toBeUndefined()
  vi.setSystemTime(new Date('2027-03-10T00:01:00'))
  // A new day allows one more entry each. TK5 has 3 - 2 = 1 use left, and so has TK6, with one use
  // from the list and one from here.
  expect([check('TK5'), check('TK6')]).toEqual([1, 1])
})

it('checkOffline refuses a second entry today while yesterday’s check is not uploaded yet', () => {
  const days = { maxUseCount: 3, validFrom: '2027-03-08', validTo: '2027-03-10' }
  savePulled([{ ticketNo: 'TK5', ...days }], [])
  vi.setSystemTime(new Date('2027-03-08T12:00:00'))
  checkOffline('qrcode', 'TK5', ORIGIN)
  vi.setSystemTime(NOON)
  // The new list has an entry of today that was made elsewhere. Yesterday's waiting record must
  // not hide it.
  savePulled([{ ticketNo: 'TK5', usedCount: 1, usedOn: TODAY, ...days }], [])
  expect(checkOffline('qrcode', 'TK5', ORIGIN)).toBeUndefined()
})

it('sales and entries count only once when they are uploaded but the response was lost', () => {
  const ticket = { ticketNo: 'TK5', maxUseCount: 2, validFrom: TODAY, validTo: '2027-03-10' }
  savePulled([ticket], QUOTA)
  sell(2)
  checkOffline('qrcode', 'TK5', ORIGIN)
  // The ticket of the offline sale is in the pulled list, which shows that the service already has
  // the sale although its record is still here.
  const sold = { ticketNo: `TK${loadTx()[0]!.ticketNo}`, validFrom: TODAY, validTo: TODAY }
  savePulled([{ ...ticket, usedCount: 1, usedOn: TODAY }, sold], [{ ...QUOTA[0]!, usedQty: 2 }])
  vi.setSystemTime(NOON.getTime() + 1000)
  sell(1)
  // 5 - 2 - 1 = 2: the first sale is in `usedQty` and must not be subtracted again, but the sale
  // after the pull must.
  expect(quotaLeft(loadQuota(), 3)).toBe(2)
  expect(checkOffline('qrcode', 'TK5', ORIGIN)).toBeUndefined()
  vi.setSystemTime(new Date('2027-03-10T00:01:00'))
  // 2 uses less yesterday's and this one leave 0. Counting yesterday's entry twice would refuse
  // this one.
  expect(checkOffline('qrcode', 'TK5', ORIGIN)).toMatchObject({ left: 0 })
})

it('sellOffline refuses more tickets for one ID number than its limit', () => {
  savePulled([{ ticketNo: 'TK1', certNo: 'ID1', validFrom: TODAY, validTo: TODAY }], [])
  const sellTo = (idNo: string, qty: number) =>
    Object.keys(sellOffline({ type: SENIOR, qty, holder: { ...holder, idNo } }, ORIGIN))[0]
  // The pulled ticket already counts for ID1, so with a limit of 3 the sums are 1 + 3, 1 + 1, 2 +
  // 2 and 2 + 1. A refused sale adds nothing, and ID2 has its own count.
  expect([sellTo('ID1', 3), sellTo('ID1', 1), sellTo('ID1', 2), sellTo('ID1', 1), sellTo('ID2', 3)]).toEqual([
    'refusal',
    'ticketNo',
    'refusal',
    'ticketNo',
    'ticketNo',
  ])
})

it('sellOffline counts uploaded sales towards the limit per ID number, and only once after the next pull', () => {
  const sellTo = (qty: number) =>
    Object.keys(sellOffline({ type: SENIOR, qty, holder: { ...holder, idNo: 'ID1' } }, ORIGIN))[0]
  sellTo(2)
  const sent = loadTx()
  removeTx(sent)
  // The record is gone after the upload, but its two tickets still count: 2 + 2 is more than 3.
  expect(sellTo(2)).toBe('refusal')
  const ticket = { certNo: 'ID1', validFrom: TODAY, validTo: TODAY }
  savePulled(
    ['', '-2'].map((end) => ({ ...ticket, ticketNo: `TK${sent[0]!.ticketNo}${end}` })),
    [],
  )
  // The pulled tickets are the two sold before. If they counted twice, the single ticket would be
  // refused too.
  expect([sellTo(2), sellTo(1)]).toEqual(['refusal', 'ticketNo'])
})

it('setMissingUser changes only records without a user', () => {
  sell(1)
  const [{ userId: _, ...old }] = loadTx() as [OfflineTx]
  appendTx(old as OfflineTx)
  setMissingUser(4)
  expect(loadTx().map(({ userId }) => userId)).toEqual([3, 4])
})

// The number of stored records is part of the id, so it differs when the clock doesn't. A missing
// device id becomes 0.
it('newClientTxId is different for two records of the same millisecond', () => {
  const ids = [1, 2].map(() => {
    const clientTxId = newClientTxId(undefined, loadTx().length)
    appendTx({ clientTxId } as OfflineTx)
    return clientTxId
  })
  expect(ids).toEqual([`HH0-${NOON.getTime()}-0`, `HH0-${NOON.getTime()}-1`])
})

it('checkOffline finds a ticket by an ID number that was scanned as a code', () => {
  savePulled(TICKETS, [])
  expect(checkOffline('qrcode', 'id2', ORIGIN)).toMatchObject({ qty: 1 })
})

it('sellOffline refuses an ID number with a wrong check digit or length', () => {
  const sellTo = (idNo: string) => sellOffline({ type: SENIOR, qty: 1, holder: { ...holder, idNo } }, ORIGIN)
  // The correct check digit of the first number is 5, not 4. The others have 17 and 19 digits
  // instead of 18.
  for (const idNo of ['110105199003070024', '11010519900307002', '1101051990030700255'])
    expect(sellTo(idNo)).toHaveProperty('refusal')
  // X is a valid check digit, and a document number of another form is accepted without this
  // check.
  for (const idNo of ['11010519491231002X', 'E12345678']) expect(sellTo(idNo)).toHaveProperty('ticketNo')
})
