/*
 * Drives the `/handheld` page with simulated user input against a demo service, and checks what
 * the page shows, what the service books and what stays in the lists of `handheldDb`. Tests
 * usually begin with `open`, which signs a user in and waits for the first pull, and then switch
 * the network with `setOnline`. That function changes the shared `online` variable behind
 * `navigator.onLine` and sends the event the page reacts to. `network.intercept` delays, loses or
 * replaces responses and returns a function that ends this. Sales count towards `cash` only
 * through a shift, so tests that read it open one first.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import {
  withReplyTime,
  silenceLog,
  loseReply,
  openClient,
  screen,
  signInTo,
  waitFor,
  within,
  type Network,
} from '#testing'
import { sellTickets } from '#testing/sales'
import { orderBook } from '#demo/orders/orderBook'
import type { DemoService } from '#demo/index'
import { assignAllowance } from '#demo/offlineTickets/allowances'
import { keyOf, saleModes } from '#demo/saleModes/saleModeCalendar'
import { ticketTypes } from '#demo/tickets/ticketTypes'
import { orderApi } from '@/core/api/orders'
import { shiftApi } from '@/core/api/shifts'
import { machineStore } from '@/core/lib/shell'
import { useAuthStore } from '@/core/session/auth'
import { message } from '@/core/ui/message'
import {
  loadUnfinishedSale,
  loadTickets,
  loadTx,
  loadTypes,
  matchOffline,
  quotaLeft,
  loadQuota,
} from './handheldDb'
import { recordOnlineEntry, type CheckMethod } from './offlineWork'

const TODAY = '2027-03-09'
const NOW = `${TODAY} 10:00`
const ID = '110105199003070025'
const SENIOR = '老人 / 学生优待票 ¥60.00'

/**
 * `navigator.onLine` reads this variable at each access, so an assignment alone changes what the
 * page sees, without an event.
 */
let online = true
vi.spyOn(navigator, 'onLine', 'get').mockImplementation(() => online)
// Tests may end offline and the variable outlives them, so the next one would otherwise start
// without a network.
beforeEach(() => {
  online = true
})

/**
 * Changes the value before it sends the event, because a listener that reads `navigator.onLine`
 * must already see the new state.
 */
function setOnline(isOnline: boolean): void {
  online = isOnline
  window.dispatchEvent(new Event(isOnline ? 'online' : 'offline'))
}

/**
 * Waits for the message of the first pull, so that types and allowances are stored before a test
 * goes offline. `prepare` is spread last and can therefore replace `as` and `now`.
 */
async function open(as: string, prepare?: Parameters<typeof openClient>[1]) {
  const client = await openClient('/handheld', { as, now: NOW, ...prepare })
  await screen.findByText(/票库已更新/)
  return client
}

type User = Awaited<ReturnType<typeof openClient>>['user']

/**
 * Doesn't wait for the result, so each test waits for the text it expects. The quantity stays as
 * the form has it.
 */
async function sell(user: User, phone = '13800001111'): Promise<void> {
  await user.selectOptions(await screen.findByLabelText('票型'), SENIOR)
  await user.click(screen.getByLabelText('手机号'))
  await user.paste(phone)
  await user.click(screen.getByText('出票'))
}

const cash = async () => (await shiftApi.current())?.cashCent

it('the handheld adds online and offline sales to the shift exactly once', async () => {
  const { user, network } = await open('seller01')
  await shiftApi.open()
  await user.click(screen.getByLabelText('增加'))
  await sell(user)
  await screen.findByText('出票成功 · 收款 ¥120.00')
  expect(await cash()).toBe(12_000)

  setOnline(false)
  await screen.findByText('离线作业')
  // The form is back at one ticket after the first sale, so one click makes two again, and 20 - 2
  // leaves 18 of the allowance.
  await user.click(screen.getByLabelText('增加'))
  await sell(user)
  await screen.findByText('离线票（待补传）')
  expect(quotaLeft(loadQuota(), 3)).toBe(18)
  // Read before the upload, which removes the record. The service later knows the sale by this
  // number as its order number.
  const { ticketNo } = loadTx()[0]!

  // The response is lost, so the same records are uploaded twice.
  const undo = network.intercept('/api/v1/device/offline/upload', loseReply)
  setOnline(true)
  await screen.findByText('无法连接到服务，请确认后端已启动')
  // The service has booked the sale, but the machine can't know that and must keep the record.
  expect(loadTx()).toHaveLength(1)
  undo()
  await waitFor(() => expect(screen.getByText('立即同步')).toHaveProperty('disabled', false))
  await user.click(screen.getByText('立即同步'))
  // The second upload finds the sale already booked, so it counts as a duplicate. The cash grows
  // by 12,000 cents once, to 24,000.
  await screen.findByText('补传完成：入库 0 条 / 重复 1 条 / 待裁决 0 条')
  expect(loadTx()).toEqual([])
  expect(await cash()).toBe(24_000)
  expect(await orderApi.query({ orderNo: ticketNo!, limit: 1 })).toMatchObject([{ payStatus: 1 }])
})

// A failed request for the devices must not wipe the stored allowance of 20. With a device chosen
// before, the allowance is still requested; without one, the pull fails and the stored list has to
// survive.
it.each([
  ['the device was chosen before', true],
  ['no device was ever chosen', false],
])('the handheld keeps the allowance when the devices can’t be loaded and %s', async (_name, hasDevice) => {
  silenceLog('error')
  const prepare = ({ network }: { network: Network }) => {
    localStorage.setItem('hh_quota', JSON.stringify([{ ticketTypeId: 3, totalQty: 20 }]))
    if (!hasDevice) network.disconnect('/api/v1/device/list')
  }
  const { router, network } = await openClient('/handheld', { as: 'seller01', now: NOW, prepare })
  if (hasDevice) {
    await screen.findByText(/票库已更新/)
    // Leaving for the login page and coming back opens the page anew, now with the device list
    // unreachable.
    await router.replace('/login/handheld')
    network.disconnect('/api/v1/device/list')
    await router.replace('/handheld')
    // One request came from the first opening. The second proves that the pull went on without the
    // device list.
    await waitFor(() =>
      expect(network.calls.filter((call) => call.includes('/offline/quota'))).toHaveLength(2),
    )
    await waitFor(() => expect(screen.getByText('拉取票库')).toHaveProperty('disabled', false))
  } else await screen.findByText('票库拉取失败，继续使用本地库')
  expect(quotaLeft(loadQuota(), 3)).toBe(20)
})

// A payment with a lost response may have gone through, so an offline ticket on top could charge
// the visitor twice. The page asks first, and going back leaves no record.
it('the handheld asks for confirmation before it sells offline while an online sale may have succeeded', async () => {
  const { user, network, service } = await open('seller01')
  await shiftApi.open()
  const undo = network.intercept('/api/v1/order/pay', loseReply)
  await sell(user)
  await screen.findByText('结果未知，请重试确认')
  setOnline(false)
  await user.click(screen.getByText('重试确认'))
  await user.click(await screen.findByText('返回'))
  expect(loadTx()).toEqual([])

  // With the network back, the retry confirms the first order instead of creating another one.
  undo()
  setOnline(true)
  await user.click(screen.getByText('重试确认'))
  await screen.findByText('出票成功 · 收款 ¥60.00')
  const sold = orderBook(service.world.tenant(1)).orders.filter(
    ({ buyerPhone }) => buyerPhone === '13800001111',
  )
  expect(sold).toHaveLength(1)
})

it('the handheld keeps showing the last sale until the next one starts, and keeps what was typed during the sale', async () => {
  const { user, network } = await open('seller01')
  await shiftApi.open()
  const phone = screen.getByLabelText<HTMLInputElement>('手机号')
  // Types while the payment is under way, before the service gets the request. If the page cleared
  // the fields at the end of the sale, the 139 would be lost.
  const undo = network.intercept('/api/v1/order/pay', async (pass) => {
    await user.clear(phone)
    await user.type(phone, '139')
    return pass()
  })
  await sell(user)
  await screen.findByText('出票成功 · 收款 ¥60.00')
  expect(phone.value).toBe('139')

  undo()
  await user.clear(phone)
  // The phone number is empty, so the form refuses before a sale starts, and the last result must
  // stay.
  await user.click(screen.getByText('出票'))
  await screen.findByText('请填身份证号或手机号')
  screen.getByText('出票成功 · 收款 ¥60.00')
})

/**
 * Lets the service handle the request but never delivers the response, so the page waits forever.
 */
const keepWaiting = (pass: () => Promise<Response>) => pass().then(() => new Promise<Response>(() => {}))

it.each([
  ['lost its response', loseReply],
  ['was still waiting for its response', keepWaiting],
])('the handheld completes a sale that %s after a reload, without a second order', async (_name, reply) => {
  const { user, network, service, router } = await open('seller01')
  await shiftApi.open()
  const undo = network.intercept('/api/v1/order/create', reply)
  await sell(user)
  // With `keepWaiting` there is no text to wait for, because the request never ends.
  if (reply === loseReply) await screen.findByText('结果未知，请重试确认')
  undo()

  // Opening the page again stands for a reload, so the unfinished sale has to come from storage.
  await router.replace('/login/seller')
  await router.replace('/handheld')
  await screen.findByText('上一笔「老人 / 学生优待票」1 张尚未完成，请重试确认')
  await user.click(screen.getByText('重试确认'))
  await screen.findByText('出票成功 · 收款 ¥60.00')
  const sold = orderBook(service.world.tenant(1)).orders.filter(
    ({ buyerPhone }) => buyerPhone === '13800001111',
  )
  expect(sold).toHaveLength(1)
  expect(loadUnfinishedSale(sold[0]!.userId!)).toBeUndefined()
})

// Each row has the name of the case, the steps that lead to the refusal and the sentence the page
// must show. Rows open a shift or go offline themselves where they need it.
it.each<[string, (user: User, service: DemoService) => Promise<unknown>, string]>([
  [
    'a sale without an ID or phone number',
    (user) => user.click(screen.getByText('出票')),
    '请填身份证号或手机号',
  ],
  [
    'more tickets than the offline allowance',
    async (user) => {
      setOnline(false)
      // 19 clicks raise the quantity from 1 to 20, the whole allowance, so the next sale finds 0
      // left.
      for (let i = 0; i < 19; i++) await user.click(screen.getByLabelText('增加'))
      await sell(user)
      await screen.findByText('离线票（待补传）')
      await sell(user)
    },
    '离线票额不足（剩 0 张）',
  ],
  [
    'more tickets per ID number than a real-name day allows',
    async (user, service) => {
      saleModes(service.world.tenant(1)).put({
        key: keyOf(1, TODAY),
        scenicId: 1,
        date: TODAY,
        mode: 'REALNAME',
      })
      await user.click(screen.getByText('拉取票库'))
      // The offline check goes by the stored types, so the limit of 1 must have arrived before the
      // network goes. Two tickets then exceed it.
      await waitFor(() => expect(loadTypes()[0]!.perCertLimit).toBe(1))
      setOnline(false)
      await user.type(screen.getByLabelText('证件号'), '11010519491231002X')
      await user.click(screen.getByLabelText('增加'))
      await user.click(screen.getByText('出票'))
    },
    '证件尾号 002X 今天最多可购 1 张，已达上限',
  ],
  [
    'more tickets per ID number than allowed, online and offline sales together',
    async (user) => {
      await shiftApi.open()
      // Sells two tickets online and then tries two offline: 2 + 2 exceeds the limit of 3,
      // although neither sale does so alone.
      for (const isUp of [true, false]) {
        setOnline(isUp)
        // `type` adds to the text that is there, so the second round relies on the field being
        // empty after the first sale.
        await user.type(screen.getByLabelText('证件号'), '11010519491231002X')
        await user.click(screen.getByLabelText('增加'))
        await user.click(screen.getByText('出票'))
        if (isUp) await screen.findByText(/^出票成功/)
      }
    },
    '证件尾号 002X 今天最多可购 3 张，已达上限',
  ],
  [
    'a real-name ticket without an ID number',
    async (user) => {
      await user.type(screen.getByLabelText('手机号'), '138')
      await user.click(screen.getByText('出票'))
    },
    '「成人票」需要实名，请填证件号',
  ],
])('the handheld refuses %s', async (_name, work, sentence) => {
  const { user, service } = await open('seller01')
  await work(user, service)
  await screen.findByText(sentence)
})

it('the handheld accepts a ticket once offline, even if the machine’s clock is a day ahead', async () => {
  const { user, network } = await open('gate01')
  await shiftApi.open()
  const { qrcode } = await sellTickets(1)
  await user.click(screen.getByText('拉取票库'))
  await waitFor(() => expect(screen.getByText('拉取票库')).toHaveProperty('disabled', false))
  // By the machine's date, the ticket sold for the 9th has now expired.
  vi.setSystemTime(new Date('2027-03-10T10:00:00'))
  network.intercept('/api/v1/shift/', withReplyTime(NOW.replace(' ', 'T')))
  // Sent only for the time in its response, 10:00 on the 9th. Without it, the offline check would
  // go by the machine's date.
  await shiftApi.current()

  setOnline(false)
  const result = () => within(document.querySelector<HTMLElement>('.light-panel')!)
  await user.keyboard(`${qrcode}{Enter}`)
  result().getByText('离线放行（本地票库命中）')
  // The scanner reads the same ticket again within three seconds.
  await user.keyboard(`${qrcode}{Enter}`)
  // Still the first result, and no second record: a repeated reading within three seconds counts
  // as the same visitor.
  result().getByText('老人 / 学生优待票 剩余 0 次')
  expect(loadTx()).toHaveLength(1)
  // Exactly 3000 ms is already a new visitor, because `checkWithoutNetwork` repeats a result only
  // below that. The ticket is used up by now, so the entry is left for a decision.
  vi.setSystemTime(Date.now() + 3000)
  await user.keyboard(`${qrcode}{Enter}`)
  result().getByText('未命中本地票库 · 待裁决')
})

describe('an open handheld page', () => {
  beforeEach(() => {
    // Fakes the date and the intervals, so that `wait` can trigger the repeated pulls.
    // `setTimeout` stays real.
    vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] })
    return () => {
      vi.useRealTimers()
    }
  })

  const wait = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * 60_000)

  // `now: undefined` replaces the default of `open`, so the time set here stays. The message of
  // the first pull is closed, because the tests check that later pulls show none.
  async function openAt(time: string) {
    vi.setSystemTime(new Date(`${TODAY}T${time}`))
    const client = await open('seller01', { now: undefined })
    message.closeAll()
    await client.user.selectOptions(screen.getByLabelText('票型'), SENIOR)
    await screen.findByText('离线票额剩余 20 张')
    return client
  }

  // The date in each row is the one the new allowance is assigned for. From 23:59, 1.5 minutes
  // lead to 00:00:30 of the next day.
  it.each([
    ['every five minutes', '10:00', TODAY, () => wait(5)],
    ['after midnight', '23:59', '2027-03-10', () => wait(1.5)],
    ['when the network is back', '10:00', TODAY, () => [false, true].forEach(setOnline)],
  ])('updates tickets and allowances %s without a message', async (_name, time, saleDate, pass) => {
    const { service } = await openAt(time)
    await shiftApi.open()
    const { qrcode } = await sellTickets(1)
    const allowance = { deviceId: 5, ticketTypeId: 3, saleDate }
    // `add: false` sets the allowance to 7 instead of adding 7 to the 20.
    assignAllowance(service.world.tenant(1), { ...allowance, qty: 7, add: false })
    await pass()
    await screen.findByText('离线票额剩余 7 张')
    // The ticket is for today, so the list pulled after midnight must not have it.
    expect(loadTickets().some((ticket) => ticket.qrcode === qrcode)).toBe(saleDate === TODAY)
    await waitFor(() => expect(document.querySelector('.el-message')).toBeNull())
  })

  it('subtracts a sale from the allowance only once, even if the response to the upload was lost', async () => {
    const { user, network } = await openAt('10:00')
    await shiftApi.open()
    setOnline(false)
    await sell(user)
    network.intercept('/api/v1/device/offline/upload', loseReply)
    setOnline(true)
    await screen.findByText('无法连接到服务，请确认后端已启动')
    await wait(5)
    // The sold ticket is in the list, so this pull already includes the sale. The allowance must
    // be 20 - 1 = 19; subtracting the kept record as well would give 18.
    await waitFor(() => expect(loadTickets().some(({ phone }) => phone === '13800001111')).toBe(true))
    expect(quotaLeft(loadQuota(), 3)).toBe(19)
  })

  // The last column is the `needRealname` of type 3 in the stored list after the change: empty if
  // the type is gone, 1 if it now needs an ID number.
  it.each([
    ['is taken off sale', { status: 0 }, []],
    ['becomes a real-name type', { needRealname: 1 }, [1]],
  ])(
    'can complete a sale with an unknown result when its type %s meanwhile',
    async (_name, change, names) => {
      const { user, network, service } = await openAt('10:00')
      await shiftApi.open()
      const undo = network.intercept('/api/v1/order/pay', loseReply)
      await sell(user)
      await screen.findByText('结果未知，请重试确认')
      undo()
      Object.assign(ticketTypes(service.world.tenant(1)).get(3), change)
      await wait(5)
      const storedTypes = () => loadTypes().filter((type) => type.ticketTypeId === 3)
      // The change must have reached the machine first, as a retry with the old list would prove
      // nothing.
      await waitFor(() => expect(storedTypes().map((type) => type.needRealname)).toEqual(names))
      await user.click(screen.getByText('重试确认'))
      await screen.findByText('出票成功 · 收款 ¥60.00')
    },
  )

  it('keeps the stored lists, without a message, when the service is unreachable', async () => {
    const { network } = await openAt('10:00')
    const before = [loadTickets(), loadQuota(), loadTypes()]
    network.disconnect()
    // Eleven minutes cover two pulls, at five and at ten.
    await wait(11)
    expect([loadTickets(), loadQuota(), loadTypes()]).toEqual(before)
    await waitFor(() => expect(document.querySelector('.el-message')).toBeNull())
  })
})

it('the handheld refuses a used ticket offline, even if an older list arrives after the entry', async () => {
  const { user, network } = await open('gate01')
  await shiftApi.open()
  const [one, other] = [await sellTickets(1), await sellTickets(1)]
  const isUsed = ({ qrcode = '' }) => matchOffline({ ticketNo: qrcode }).usedUp
  await user.click(screen.getByText('拉取票库'))
  await waitFor(() => expect(matchOffline({ ticketNo: other.qrcode }).hit).toBe(true))
  await user.keyboard(`${one.qrcode}{Enter}`)
  await screen.findByText('核验通过')
  setOnline(false)
  // The online check marks the stored ticket at once, without another pull.
  expect(isUsed(one)).toBe(true)

  let release: (() => void) | undefined
  // Fetches the list before it waits, so the held copy shows the second ticket as unused. Once
  // `release` is set, the test knows that the copy exists.
  const undo = network.intercept('/api/v1/device/offline/ticket-sync', async (pass) => {
    const reply = await pass()
    await new Promise<void>((resolve) => (release = resolve))
    return reply
  })
  setOnline(true)
  await waitFor(() => expect(release).toBeDefined())
  undo()
  setOnline(false)
  await user.keyboard(`${other.qrcode}{Enter}`)
  await screen.findByText('离线放行（本地票库命中）')
  setOnline(true)
  await screen.findByText('补传完成：入库 1 条 / 重复 0 条 / 待裁决 0 条')
  await waitFor(() => expect(screen.getByText('拉取票库')).toHaveProperty('disabled', false))
  // The old list arrives when the entry is uploaded and its record removed, so a waiting record no
  // longer shows that the ticket was used.
  release!()
  // The page shows nothing to wait for when it handles the late list, so it gets 50 ms.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(isUsed(other)).toBe(true)
})

// At the time of the entry there is no stored ticket to mark. The held list was made before the
// entry and shows the ticket as unused, so the entry has to be applied when the list arrives.
it('the handheld refuses a used ticket offline that was missing in the stored list at the time of entry', async () => {
  const { user, network } = await open('gate01')
  await shiftApi.open()
  const { qrcode } = await sellTickets(1)
  let release: (() => void) | undefined
  network.intercept('/api/v1/device/offline/ticket-sync', async (pass) => {
    const reply = await pass()
    await new Promise<void>((resolve) => (release = resolve))
    return reply
  })
  await user.click(screen.getByText('拉取票库'))
  await waitFor(() => expect(release).toBeDefined())
  await user.keyboard(`${qrcode}{Enter}`)
  await screen.findByText('核验通过')
  release!()
  await waitFor(() => expect(matchOffline({ ticketNo: qrcode }).ticket).toBeDefined())
  expect(matchOffline({ ticketNo: qrcode }).usedUp).toBe(true)
})

it.each<[string, CheckMethod, text: string, people: number]>([
  ['an ID number that was scanned as a code', 'qrcode', ID, 1],
  ['a code of the visitor shop', 'qrcode', 'EC27030900001', 1],
  ['their leader’s ID card', 'idcard', ID, 2],
])(
  'the handheld marks the tickets of visitors who entered with %s as used',
  async (_name, method, text, qty) => {
    const { user } = await open('gate01')
    await shiftApi.open()
    const certs = [ID, '110105198504120014'].map((idNo) => ({ name: '李安', idNo, certType: 'idcard' }))
    const { orderNo } = await sellTickets(qty, certs.slice(0, qty))
    await user.click(screen.getByText('拉取票库'))
    // The last person of the order: the visitor, or the companion when two entered with the
    // leader's card.
    const last = { certNo: certs[qty - 1]!.idNo }
    await waitFor(() => expect(matchOffline(last).hit).toBe(true))
    // Passes a reply directly, without a request, so the service knows of no entry and the mark
    // can come only from the local lists.
    recordOnlineEntry(method, text, { userId: 1 }, { valid: true, orderNo, qty })
    expect(matchOffline(last).usedUp).toBe(true)
  },
)

it('the handheld does not use up a companion’s ticket when the same ID card is read twice', async () => {
  const { user } = await open('gate01')
  await shiftApi.open()
  const certs = [ID, '110105198504120014'].map((idNo) => ({ name: '李安', idNo, certType: 'idcard' }))
  const { orderNo } = await sellTickets(2, certs)
  await user.click(screen.getByText('拉取票库'))
  await waitFor(() => expect(matchOffline({ certNo: ID }).hit).toBe(true))
  // Each reading reports one person. The second must not move on to the other ticket of the order
  // because the first is used up.
  for (let reading = 0; reading < 2; reading++)
    recordOnlineEntry('idcard', ID, { userId: 1 }, { valid: true, orderNo, qty: 1 })
  expect(matchOffline({ certNo: certs[1]!.idNo }).hit).toBe(true)
})

it('the handheld starts a background pull only when no check is running', async () => {
  const { user, network } = await open('gate01')
  const pulls = () => network.calls.filter((call) => call.includes('/ticket-sync')).length
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  network.intercept('/api/v1/check/verify', (pass) => released.then(pass))
  await user.keyboard('TP1.not-a-ticket{Enter}')
  for (const isOnline of [false, true]) setOnline(isOnline)
  // Gives a pull that started too early time to show up. The one counted so far is from opening
  // the page.
  await new Promise((resolve) => setTimeout(resolve, 200))
  expect(pulls()).toBe(1)
  release()
  await screen.findByText('禁止通行')
  // The pull is postponed, not dropped: it follows when the check has ended.
  await waitFor(() => expect(pulls()).toBe(2))
})

it('the handheld stores only today’s tickets when there is no room for all', async () => {
  const { user } = await open('gate01')
  const isForToday = ({ validFrom = '' }) => validFrom <= TODAY
  expect(loadTickets().every(isForToday)).toBe(false)
  // Bound before the spy replaces the method, or the mock would call itself.
  const write = machineStore.write.bind(machineStore)
  const store = vi.spyOn(machineStore, 'write').mockImplementation((key, text) => {
    // Fails for lists with a ticket valid from tomorrow, so the full list doesn't fit but today's
    // does.
    if (text.includes('"validFrom":"2027-03-10"')) throw new Error('full')
    write(key, text)
  })
  onTestFinished(() => store.mockRestore())
  await user.click(screen.getByText('拉取票库'))
  await waitFor(() => expect(loadTickets().every(isForToday)).toBe(true))
  // `every` is also true for an empty list, so this rules out that the tickets were simply lost.
  expect(loadTickets()).not.toEqual([])
})

it('the handheld keeps a visitor’s second ticket valid offline after an online entry with the first one', async () => {
  const { user } = await open('gate01')
  await shiftApi.open()
  const phone = '13911112222'
  const buy = () => sellTickets(1, [{ name: '王小明', idNo: '', phone, certType: 'phone' }])
  const orders = [await buy(), await buy()]
  await user.click(screen.getByText('拉取票库'))
  await waitFor(() => expect(matchOffline({ phone }).hit).toBe(true))
  await user.click(screen.getByText('手机号'))
  await user.click(screen.getByLabelText('输入手机号'))
  await user.paste(phone)
  await user.click(screen.getByText('核验'))
  await screen.findByText('核验通过')
  // Either ticket may be the one the service used, so the order details decide which of the two
  // must be used up locally.
  for (const { orderNo, qrcode } of orders) {
    const [ticket] = (await orderApi.detail(orderNo)).items!
    expect(matchOffline({ ticketNo: qrcode }).usedUp).toBe(ticket!.usedCount === 1)
  }
})

it('the handheld lets a whole group in offline by its QR code, but only once', async () => {
  const { user } = await open('gate01')
  await shiftApi.open()
  const { orderNo, qrcode } = await sellTickets(10)
  await user.click(screen.getByText('拉取票库'))
  await waitFor(() => expect(screen.getByText('拉取票库')).toHaveProperty('disabled', false))
  setOnline(false)
  await user.keyboard(`${qrcode}{Enter}`)
  await screen.findByText('离线放行 10 人（本地票库命中）')
  // Within three seconds the page would just repeat the first result.
  vi.setSystemTime(Date.now() + 3000)
  await user.keyboard(`${qrcode}{Enter}`)
  await screen.findByText('未命中本地票库 · 待裁决')
  setOnline(true)
  // Each of the ten people has a record, and the refused second reading is uploaded too, for a
  // decision.
  await screen.findByText('补传完成：入库 10 条 / 重复 0 条 / 待裁决 1 条')
  expect((await orderApi.detail(orderNo)).items!.every(({ usedCount }) => usedCount === 1)).toBe(true)
})

it('the handheld shows the check page to an inspector also when the role is in `role` instead of `roleCode`', async () => {
  const { router, auth, service } = await openClient('/login/handheld')
  const session = await signInTo(service, 'gate01')
  // Stores a changed session directly, so that the page finds the role only in `role`.
  auth.persist({ ...session, user: { ...session.user, roleCode: undefined, role: 'inspector' } })
  await router.replace('/handheld')
  await screen.findByText('检票核验')
})

it('the handheld keeps showing the newer result when an earlier check gets its response late', async () => {
  const { user, network } = await open('gate01')
  await shiftApi.open()
  const { qrcode } = await sellTickets(1)
  let release = () => {}
  // Waits before it passes the request on, so the first check is still open when the second has
  // its result.
  const undo = network.intercept('/api/v1/check/verify', async (pass) => {
    await new Promise<void>((resolve) => (release = resolve))
    return pass()
  })
  await user.keyboard(`${qrcode}{Enter}`)
  undo()
  await user.keyboard('TP1.not-a-ticket{Enter}')
  await screen.findByText('禁止通行')
  release()
  await screen.findByText(/^较早的核验：核验通过/)
  // The late result appears only as text, and the light stays red for the visitor who was checked
  // last.
  expect(document.querySelector('.light-panel')!.className).toContain('light-red')
})

it('the handheld keeps its records when the response to the upload is empty, and can upload them again', async () => {
  const log = silenceLog('error')
  const { user, network } = await open('seller01')
  await shiftApi.open()
  setOnline(false)
  await sell(user)
  // Answers without calling the service, so nothing is booked and the repeated upload counts as
  // stored, not as a duplicate.
  const undo = network.intercept('/api/v1/device/offline/upload', async () =>
    Response.json({ code: 0, data: null }),
  )
  setOnline(true)
  await screen.findByText('补传失败')
  expect(log).toHaveBeenCalledOnce()
  expect(loadTx()).toHaveLength(1)
  undo()
  await waitFor(() => expect(screen.getByText('立即同步')).toHaveProperty('disabled', false))
  await user.click(screen.getByText('立即同步'))
  await screen.findByText('补传完成：入库 1 条 / 重复 0 条 / 待裁决 0 条')
})

it('the handheld asks the seller to confirm a changed price before the payment', async () => {
  const { user, service } = await open('seller01')
  await shiftApi.open()
  // The price changes after the pull, so the page still offers the ticket at ¥60.00.
  ticketTypes(service.world.tenant(1)).get(3).priceCent = 7000
  await sell(user)
  await screen.findByText('应收已由 ¥60.00 调整为 ¥70.00，请核对后再收款')
  screen.getByText('¥70.00')
  // The first click only led to the question. The second accepts the new price and pays, so the
  // cash is 7000.
  await user.click(screen.getByText('出票'))
  await screen.findByText('出票成功 · 收款 ¥70.00')
  expect(await cash()).toBe(7000)
})

it('the handheld sells offline at the prices of the last pull', async () => {
  const { user, service } = await open('seller01')
  await user.selectOptions(screen.getByLabelText('票型'), SENIOR)
  ticketTypes(service.world.tenant(1)).get(3).priceCent = 7000
  await user.click(screen.getByText('拉取票库'))
  await screen.findByText('老人 / 学生优待票 ¥70.00')
  await screen.findByText('应收已由 ¥60.00 调整为 ¥70.00，请核对后再收款')
  setOnline(false)
  await user.selectOptions(screen.getByLabelText('票型'), '老人 / 学生优待票 ¥70.00')
  await user.type(screen.getByLabelText('手机号'), '13800001111')
  await user.click(screen.getByText('出票'))
  await screen.findByText('出票成功 · 收款 ¥70.00')
})

it('the handheld warns about unreadable records on the machine', async () => {
  await open('seller01', { prepare: () => localStorage.setItem('hh_tx', '{"half') })
  screen.getByText(/本机有流水无法读取/)
})

it('the handheld books an offline sale to its seller, also when another user uploads it', async () => {
  const { user, router, service } = await open('seller01')
  await shiftApi.open()
  setOnline(false)
  await sell(user)
  await sell(user)
  await user.click(screen.getByText('退出'))
  await user.click(await screen.findByText('留在本页'))
  expect(router.currentRoute.value.path).toBe('/handheld')
  await user.click(screen.getByText('退出'))
  await user.click(await screen.findByText('仍要退出'))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/handheld'))

  useAuthStore().persist(await signInTo(service, 'gate01'))
  // Set without an event, so the change itself triggers nothing on the page.
  online = true
  message.closeAll()
  // The old message has the same text as the next one, so the wait after opening the page could
  // otherwise end too early.
  await waitFor(() => expect(screen.queryByText(/票库已更新/)).toBeNull())
  await router.replace('/handheld')
  await screen.findByText(/票库已更新/)
  await user.click(screen.getByText('立即同步'))
  await screen.findByText('补传完成：入库 2 条 / 重复 0 条 / 待裁决 0 条')
  // The uploading user has no cash from this; the 2 × 6,000 cents belong to the seller's shift.
  expect(await cash()).toBeUndefined()
  useAuthStore().persist(await signInTo(service, 'seller01'))
  expect(await cash()).toBe(12_000)
})

it('the handheld asks for confirmation before signing out when the service is unreachable despite a network', async () => {
  const { user, auth, network } = await open('seller01')
  // `navigator.onLine` stays true, so only a failed request can tell the page that the service is
  // out of reach.
  network.disconnect()
  await user.click(screen.getByText('退出'))
  await user.click(await screen.findByText('留在本页'))
  expect(auth.isLogin).toBe(true)
})

it('the handheld hides the sale form after signing out when the login page can’t be opened', async () => {
  const { user, router } = await open('seller01')
  // Blocks the way to the login page, so this page stays open after signing out and has to hide
  // the form itself.
  router.beforeResolve(() => false)
  setOnline(false)
  await user.click(screen.getByText('退出'))
  await user.click(await screen.findByText('仍要退出'))
  await waitFor(() => expect(screen.queryByText('出票')).toBeNull())
})
