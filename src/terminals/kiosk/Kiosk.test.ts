/*
 * Drives the kiosk's screens as a visitor would, with clicks, keys and pasted text, and checks
 * both what is shown and what the demo service has recorded. Most tests open a client with
 * openKiosk, lead it to a certain step with a helper such as fillCart, and then refuse, delay or
 * lose replies through the client's network. Paid orders are read from the service's own order
 * book, so a wrong total on the screen can't hide a double sale. The tests of idle visitors run on
 * partly faked timers, which they move on by hand.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import {
  withReplyTime,
  fireEvent,
  loseReply,
  openClient,
  passwordOf,
  screen,
  signInTo,
  waitFor,
  within,
} from '#testing'
import { pretendShell } from '#testing/shell'
import { sessions } from '#demo/accounts/users'
import { orderBook } from '#demo/orders/orderBook'
import { ticketTypes } from '#demo/tickets/ticketTypes'
import { orderApi } from '@/core/api/orders'
import { machineStore } from '@/core/lib/shell'
import { useCartStore } from '../shared/cart'
import { cleanIdNo } from './visitorNumbers'

/**
 * Two visitors with different numbers, so that a test can tell whose data has ended up in a field
 * or an order. Both ID numbers end in their correct check digit: the first has a weighted sum of
 * 172, 172 mod 11 is 7, and 7 stands for the digit 5.
 */
const ANNA = { idNo: '110105199003070025', phone: '13800000001' }
const BEN = { idNo: '110105198504120014', phone: '13800000002' }
/**
 * Only the beginning of the name is matched, because the same button also shows how many tickets
 * are chosen.
 */
const ADULT = /^成人票/
const SENIOR = /^老人/

type Client = Awaited<ReturnType<typeof openClient>>
type Options = Parameters<typeof openClient>[1]

/**
 * Waits for the button to appear, and fails if several match. A string must equal the whole name,
 * so '1' finds just the key 1, while a pattern may match a part of it.
 */
const button = (name: string | RegExp) => screen.findByRole<HTMLButtonElement>('button', { name })

/** A fake print window. */
const createPrintWindow = () => Object.assign(new EventTarget(), { document, print: vi.fn(), close: vi.fn() })

// By default no print window can be opened, as when the browser blocks it. The test that prints
// replaces this with a fake window.
beforeEach(() => {
  vi.spyOn(window, 'open').mockReturnValue(null)
})

/**
 * The options come last, so `as: undefined` replaces the default account and opens a kiosk that
 * nobody has signed in to.
 */
const openKiosk = (options?: Options) => openClient('/kiosk', { as: 'kiosk01', ...options })

/** Clicks "完成", which is disabled for the first two seconds. */
async function finish({ user }: Client): Promise<void> {
  const done = await button('完成')
  // A click on a disabled button would have no effect, and the test would fail only later, at a
  // place that doesn't show the cause.
  await waitFor(() => expect(done.disabled).toBe(false))
  await user.click(done)
}

/** Fills in a purchase up to the payment, with one visitor for each ticket. */
async function fillCart({ user }: Client, ...tickets: Array<[name: RegExp, holder: typeof ANNA]>) {
  await user.click(await button('购 票 选择日期与票型，支持身份证 / 手机号'))
  await user.click(await button('下一步：选票型'))
  // One click adds one ticket, so the same type given twice results in a quantity of 2 and two
  // visitors to fill in.
  for (const [name] of tickets) await user.click(await button(name))
  await user.click(await button('下一步：填信息'))
  await screen.findByText('请填写游客信息')
  // The first holder goes into the group of visitor 1, and so on, whatever ticket that group
  // belongs to. The tickets must therefore be passed in the order in which the kiosk lists its
  // visitors.
  for (const [index, [, { idNo, phone }]] of tickets.entries()) {
    const group = within(screen.getByRole('group', { name: `第 ${index + 1} 位游客` }))
    // The click is needed because pasted text goes to the element that has the focus.
    await user.click(group.getByPlaceholderText('身份证号码'))
    await user.paste(idNo)
    await user.click(group.getByPlaceholderText('手机号码'))
    await user.paste(phone)
  }
  await user.click(await button('去支付'))
  await screen.findByText('请选择支付方式')
}

/**
 * The refusal is in the body's code; the HTTP status is still 200. Each call creates a new
 * response, because a body can be read only once.
 */
const refused = (msg: string) => () => Promise.resolve(Response.json({ code: 3001, msg, data: null }))

/**
 * Lets a kiosk sign in by itself. It has to be stored before the client first needs the account,
 * so tests call it before opening the client or while preparing it.
 */
const storeAccount = () =>
  machineStore.write(
    'tp_kiosk_account',
    JSON.stringify({ username: 'kiosk01', password: passwordOf('kiosk01') }),
  )

/**
 * Orders without a payment time are left out, so an order that was created but refused at the
 * payment doesn't count as sold.
 */
const soldAtKiosk = ({ service }: Client) =>
  orderBook(service.world.tenant(1)).orders.filter(
    ({ channel, payTime, userId }) => channel === 'self_kiosk' && payTime && userId === 11,
  )

describe('a purchase at the kiosk', () => {
  it('pays each line only once, even if the payment is repeated', async () => {
    const client = await openKiosk()
    const { user, network } = client
    await fillCart(client, [ADULT, ANNA], [SENIOR, BEN])
    let payments = 0
    // The first request pays the adult ticket of ¥120.00 and the second one is refused. That
    // leaves ¥60.00 of the ¥180.00, which is the amount on the retry button.
    const undo = network.intercept('/api/v1/order/pay', (pass) =>
      ++payments === 2 ? refused('付款码已失效')() : pass(),
    )
    await user.click(await button('确认支付 ¥180.00'))
    await screen.findByText(/付款码已失效/)
    undo()

    // The payment succeeds, but its response is lost.
    const undoLoss = network.intercept('/api/v1/order/pay', loseReply)
    await user.click(await button('重试支付 ¥60.00'))
    await screen.findByText(/上次付款结果未知/)
    undoLoss()
    // While the result is unknown, the visitor must not go back and change a purchase that may
    // already be paid.
    expect((await button('上一步')).disabled).toBe(true)
    await user.click(await button('重试确认'))
    await screen.findByText('购票成功')
    screen.getByText('共 2 张票 · 实付 ¥180.00')
    expect(screen.getAllByAltText('入园二维码')).toHaveLength(2)
    // Each cart line is an order of its own: 12,000 + 6,000 = 18,000 cents, the ¥180.00 on the
    // screen. A retry that created another paid order would show up as a third amount.
    expect(soldAtKiosk(client).map(({ amountCent }) => amountCent)).toEqual([12_000, 6_000])
    // The ticket can be found by the visitor's ID card, although its type needs no names.
    expect(await orderApi.query({ idNo: BEN.idNo, limit: 5 })).toHaveLength(1)
  })

  it('still issues the paid tickets when the visitor gives up the others', async () => {
    const client = await openKiosk()
    const { user, network } = client
    await fillCart(client, [ADULT, ANNA], [SENIOR, BEN])
    let payments = 0
    network.intercept('/api/v1/order/pay', (pass) => (++payments === 2 ? refused('余额不足')() : pass()))
    await user.click(await button('确认支付 ¥180.00'))
    await screen.findByText(/余额不足/)
    await user.click(await button(/^返回首页/))
    await screen.findByText('已付款的门票')
    screen.getByText('共 1 张票 · 实付 ¥120.00')
    await finish(client)
    await screen.findByText('请触摸屏幕开始')
    // Counts the calls of the whole test, so the return to the start screen has not loaded the
    // weather a second time.
    expect(network.calls.filter((call) => call.includes('/weather/current'))).toHaveLength(1)
  })

  it('offers neither member cards nor types that are sold only at windows', async () => {
    const { user, service } = await openKiosk()
    // Type 3 is the senior ticket. The change is made while the start screen is open, so the list
    // shown later must already respect it.
    ticketTypes(service.world.tenant(1)).change(3, { channelLimitJson: '["window"]' })
    await user.click(await button(/^购 票/))
    await user.click(await button('下一步：选票型'))
    // The adult ticket must be there first. The two checks below don't wait, and would also pass
    // on a list that is still empty.
    await button(ADULT)
    expect(screen.queryByText(/年卡/)).toBeNull()
    expect(screen.queryByRole('button', { name: SENIOR })).toBeNull()
  })

  it('can be changed and restarted after a refused payment, within the limit per ID card', async () => {
    const client = await openKiosk()
    const { user, network } = client
    await fillCart(client, [SENIOR, ANNA], [SENIOR, ANNA])
    const undo = network.intercept('/api/v1/order/pay', refused('余额不足'))
    await user.click(await button('确认支付 ¥120.00'))
    await screen.findByText(/余额不足/)
    undo()
    await user.click(await button('上一步'))
    // The holders of an existing order can't be changed, because that would create a second order.
    const holders = await screen.findAllByRole<HTMLFieldSetElement>('group', { name: /位游客$/ })
    expect(holders.map(({ disabled }) => disabled)).toEqual([true, true])
    await user.click(await button('上一步'))
    await user.click(await button(SENIOR))
    // The two tickets from before are still in the cart, and this click adds one: 2 + 1 = 3.
    within(await button(SENIOR)).getByText('3')

    await user.click(await button(/^返回首页/))
    // Starts from an empty cart with the same ID card for both tickets. The tickets of the refused
    // order must not use up that card's limit.
    await fillCart(client, [SENIOR, ANNA], [SENIOR, ANNA])
    await user.click(await button('确认支付 ¥120.00'))
    await screen.findByText('共 2 张票 · 实付 ¥120.00')
    expect(soldAtKiosk(client)).toHaveLength(1)
  })

  it('asks the visitor to confirm a changed price before the payment', async () => {
    const client = await openKiosk()
    await fillCart(client, [SENIOR, BEN])
    // Changed after the cart was filled, so the kiosk still shows ¥60.00 and learns the new price
    // only when it tries to pay.
    ticketTypes(client.service.world.tenant(1)).change(3, { priceCent: 7_000 })
    await client.user.click(await button('确认支付 ¥60.00'))
    await screen.findByText(/应收已由 ¥60.00 调整为 ¥70.00/)
    // The first click has paid nothing. Only the click on the button with the new amount does.
    expect(soldAtKiosk(client)).toEqual([])
    await client.user.click(await button('重试支付 ¥70.00'))
    await screen.findByText('共 1 张票 · 实付 ¥70.00')
  })
})

it('the kiosk uses the service’s date when its own clock is a day ahead', async () => {
  const { network, user } = await openKiosk({ now: '2027-03-09 10:00' })
  // The time is taken before the next line moves the clock. Replies therefore say 9 March while
  // the machine says 10 March, a difference of 24 hours.
  network.intercept('/api/v1/device/status/report', withReplyTime(new Date()))
  vi.setSystemTime(new Date('2027-03-10T10:00'))
  await user.click(await button(/^购 票/))
  const today = await button(/^今天 3月9日/)
  screen.getByText(/^2027年3月9日星期二/)
  await user.click(today)
  await user.click(await button('下一步：选票型'))
  await screen.findByText(/^2027-03-09 · /)
})

it('the kiosk has a separate cart line for each day', async () => {
  const { user } = await openKiosk({ now: '2027-03-09 10:00' })
  await user.click(await button(/^购 票/))
  await user.click(await button('下一步：选票型'))
  await user.click(await button(SENIOR))
  await user.click(await button('上一步'))
  await user.click(await button(/^明天/))
  await user.click(await button('下一步：选票型'))
  await screen.findByText(/^2027-03-10 · /)
  expect(within(await button(SENIOR)).queryByText('1')).toBeNull()
  await user.click(await button(SENIOR))
  // The screen shows the counts of one day at a time, so both lines are read from the store.
  // Today's ticket and tomorrow's must not be merged into one line with a quantity of 2.
  const days = useCartStore().lines.map(({ bookDate, qty }) => [bookDate, qty])
  expect(days).toEqual([
    ['2027-03-09', 1],
    ['2027-03-10', 1],
  ])
})

describe('when a visitor leaves, the kiosk', () => {
  // setTimeout is not in the list and keeps running in real time, so short pauses made with it
  // still end by themselves.
  const TIMERS = ['Date', 'setInterval', 'clearInterval'] as const
  // Moves the faked clock on and runs the intervals that fall due, without really waiting.
  const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

  beforeEach(() => {
    vi.useFakeTimers({ toFake: [...TIMERS] })
    // Vitest runs the returned function after each test of this group, so that later tests get
    // real timers again.
    return () => {
      vi.useRealTimers()
    }
  })

  it('returns to its start screen after two minutes, but not during a payment', async () => {
    const client = await openKiosk()
    const { user, network } = client
    await fillCart(client, [SENIOR, BEN])
    let respond = () => {}
    // The function passed to a Promise runs at once, so `respond` is already the real one when the
    // payment starts.
    const responded = new Promise<void>((resolve) => (respond = resolve))
    const undo = network.intercept('/api/v1/order/pay', () => responded.then(refused('付款码已失效')))
    await user.click(await button('确认支付 ¥60.00'))
    await screen.findByText('正在支付，请不要离开…')
    // Five minutes are well beyond the limit of two, yet the payment screen must stay while the
    // request is open.
    await wait(300)
    expect((await button('返回首页')).disabled).toBe(true)

    respond()
    undo()
    await screen.findByText(/付款码已失效/)
    await wait(95)
    screen.getByText(/还在吗/)
    await user.click(screen.getByText('继续操作'))
    // The click has restarted the countdown: 95 + 119 seconds would otherwise be far over the
    // limit of 120. One more second then reaches it exactly.
    await wait(119)
    screen.getByText('请选择支付方式')
    await wait(1)
    await screen.findByText('长时间无操作，已返回首页')
    await user.click(await button(/^购 票/))
    await user.click(await button('下一步：选票型'))
    // The button is disabled because the previous visitor's ticket is no longer in the cart.
    expect((await button('下一步：填信息')).disabled).toBe(true)
  })

  it('clears the cart before a seller signs in on the same machine', async () => {
    const client = await openKiosk({ as: undefined, prepare: () => storeAccount() })
    // Without a login the kiosk stays signed out while the cart is filled, so the seller's sign-in
    // below is the first one on this machine.
    client.network.disconnect('/api/v1/auth/login')
    await fillCart(client, [SENIOR, BEN])
    await client.router.push('/login/seller')
    client.auth.persist(await signInTo(client.service, 'seller01'))
    await waitFor(() => expect(useCartStore().isEmpty).toBe(true))
  })

  it('warns against buying again if the result of the payment is unknown', async () => {
    const client = await openKiosk()
    const { user, network } = client
    await fillCart(client, [SENIOR, BEN])
    network.intercept('/api/v1/order/pay', loseReply)
    await user.click(await button('确认支付 ¥60.00'))
    await screen.findByText('请勿重复付款，点「重试确认」查询结果')
    expect(screen.queryByText('请将付款码对准扫码口')).toBeNull()
    // An unknown result doesn't hold up the return to the start screen, unlike a payment that is
    // still running.
    await wait(120)
    await screen.findByText('长时间无操作，已返回首页')
    const warning = screen.getByText(/^刚才的付款结果未知，请勿重复购票：稍后点「取票」/)
    await user.click(await button(/^购 票/))
    await screen.findByText('请选择游玩日期')
    // Watches the element found above, which must leave the page once the next purchase begins.
    await waitFor(() => expect(warning.isConnected).toBe(false))
  })

  it('ignores an ID card whose data arrives afterwards', async () => {
    const client = await openKiosk()
    const { user, network } = client
    const releases: Array<() => void> = []
    const holdBack = (pass: () => Promise<Response>) =>
      new Promise<void>((resolve) => releases.push(resolve)).then(pass)
    network.intercept('/api/v1/device/idcard/read', holdBack)
    await user.click(await button(/^取 票/))
    await screen.findByText('请将身份证放置于读卡区')
    // The card reader acts as a keyboard: it types the number and ends with Enter.
    await user.keyboard(`${ANNA.idNo}{Enter}`)
    await waitFor(() => expect(releases).toHaveLength(1))
    // The first visitor's time runs out while the card is still being looked up. The answer is
    // released only after the next visitor has opened the same screen.
    await wait(120)
    await user.click(await button(/^取 票/))
    await screen.findByText('请将身份证放置于读卡区')
    releases[0]!()
    // Nothing is expected to appear, so there is nothing to wait for. The pause gives a late
    // answer the time to show up wrongly.
    await new Promise((resolve) => setTimeout(resolve, 200))
    screen.getByText('请将身份证放置于读卡区')
    expect(screen.queryByText(/^已读取/)).toBeNull()
  })
})

it('an ID card does not overwrite what the visitor has typed since closing the card dialog', async () => {
  const { user, network } = await openKiosk()
  await user.click(await button(/^购 票/))
  await user.click(await button('下一步：选票型'))
  await user.click(await button(SENIOR))
  await user.click(await button('下一步：填信息'))
  const idNo = await screen.findByPlaceholderText<HTMLInputElement>('身份证号码')
  await waitFor(() => expect(document.activeElement).toBe(idNo))
  const connect = network.disconnect('/api/v1/device/idcard/read')
  await user.keyboard(`${BEN.idNo}{Enter}`)
  await screen.findByText(/^无法连接/)
  // The reader's keys were typed while this field had the focus, but after a failed lookup the
  // number doesn't stay in it.
  expect(idNo.value).toBe('')
  connect()

  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  network.intercept('/api/v1/device/idcard/read', (pass) => released.then(pass))
  await user.click(await button('刷身份证'))
  await screen.findByText('请将身份证放置于读卡区')
  // The keys of the reader go to whatever has the focus, so typing must not begin before the
  // dialog has taken it.
  await waitFor(() => expect(document.activeElement?.getAttribute('aria-label')).toMatch(/读卡器/))
  await user.keyboard(`${BEN.idNo}{Enter}`)
  await user.click(await button('返回'))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await user.click(idNo)
  await user.paste(ANNA.idNo)
  release()
  await network.answered()
  // The answer for the other visitor's card came after this number was pasted, and must not
  // replace it.
  expect(idNo.value).toBe(ANNA.idNo)

  await user.click(await button('去支付'))
  await screen.findByText('第 1 位游客的手机号码不正确')
})

it.each([
  ['an ID card', BEN.idNo],
  ['a code that is no ID card', 'TKW27030900001'],
])('the kiosk lets the visitor type the phone number while %s is looked up', async (_name, code) => {
  const { user, network } = await openKiosk()
  await user.click(await button(/^购 票/))
  await user.click(await button('下一步：选票型'))
  await user.click(await button(SENIOR))
  await user.click(await button('下一步：填信息'))
  const idNo = await screen.findByPlaceholderText<HTMLInputElement>('身份证号码')
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  network.intercept('/api/v1/device/idcard/read', (pass) => released.then(pass))
  await user.keyboard(`${code}{Enter}`)
  // The number is in the field before the lookup is answered, in the form that cleanIdNo gives it.
  expect(idNo.value).toBe(cleanIdNo(code))
  const phone = screen.getByPlaceholderText<HTMLInputElement>('手机号码')
  await waitFor(() => expect(document.activeElement).toBe(phone))
  await user.click(await button('1'))
  release()
  // The field is locked during the lookup, so its release shows that the answer has been handled.
  await waitFor(() => expect(idNo.disabled).toBe(false))
  // Covers both cases: a name is filled in for the ID card, and the field stays empty for the
  // other code.
  expect(!!screen.getByLabelText<HTMLInputElement>('姓名').value).toBe(code === BEN.idNo)
  await user.click(await button('3'))
  // One digit was typed before the answer and one after it. The answer has neither moved the focus
  // nor cleared the phone number.
  expect(phone.value).toBe('13')
})

describe('a pick-up at the kiosk', () => {
  async function buyElsewhere(): Promise<void> {
    const sale = { ticketTypeId: 3, qty: 3, certs: [], channel: 'self_kiosk' }
    // Two paid orders of three tickets each, so six tickets can be picked up.
    for (let orders = 0; orders < 2; orders++) {
      const certs = [{ ...ANNA, name: '', certType: 'idcard' }]
      const { orderNo } = await orderApi.create({ ...sale, certs })
      await orderApi.pay({ orderNo, payMethod: 'wx' })
    }
    // An unpaid order, which must not be offered.
    await orderApi.create({ ...sale, certs: [{ ...ANNA, name: '', certType: 'idcard' }] })
  }

  async function pickUp({ user }: Client) {
    await buyElsewhere()
    await user.click(await button(/^取 票/))
    await user.click(await button('订票手机号'))
    await user.click(await screen.findByPlaceholderText('请输入订票手机号'))
    // Leaves out the last digit to see that an incomplete number is refused. The digit is added
    // afterwards.
    for (const digit of ANNA.phone.slice(0, -1)) await user.click(await button(digit))
    await user.click(await button('查询订单'))
    await screen.findByText('手机号码格式不正确')
    await user.click(await button(ANNA.phone.at(-1)!))
    await user.click(await button('查询订单'))
    await screen.findByText('共查到 2 笔可取票订单')
    await user.click(await button('下一步'))
    await user.click(await button('确认取票'))
  }

  it('prints the orders of a phone number, and closes the print window at the end', async () => {
    const printWindow = createPrintWindow()
    // The fake window shares the test's own document. Really opening and writing it would wipe out
    // the kiosk's page.
    vi.spyOn(document, 'open').mockReturnValue(document as never)
    vi.spyOn(document, 'write').mockReturnValue()
    vi.mocked(window.open).mockReturnValue(printWindow as never)
    const client = await openKiosk()
    await pickUp(client)
    await screen.findByText('已打印 6 张门票，请取走您的门票')
    await waitFor(() => expect(client.network.calls).toContain('POST /api/v1/device/status/report'))
    // The window must stay open until the visitor has finished, not just until the tickets are
    // printed.
    expect(printWindow.close).not.toHaveBeenCalled()
    await finish(client)
    await waitFor(() => expect(printWindow.close).toHaveBeenCalled())
  })

  it('has an X key when the visitor switches from phone to ID number', async () => {
    const { user } = await openKiosk()
    await user.click(await button(/^取 票/))
    await user.click(await button('订票手机号'))
    await user.click(await button('输入证件号'))
    const field = await screen.findByPlaceholderText('请输入身份证号码')
    await user.click(await button('1'))
    await user.click(await button('X'))
    expect(field).toHaveProperty('value', '1X')
  })

  it('shows a message when the tickets could not be printed', async () => {
    await pickUp(await openKiosk())
    await screen.findByText('门票没有打印')
    expect(screen.queryByText(/已打印/)).toBeNull()
    // There is one code for each of the two orders, not one for each of the six tickets.
    expect(screen.getAllByAltText('门票二维码')).toHaveLength(2)
  })
})

it('the start screen loads the park’s new picture when the old one can’t be loaded', async () => {
  const picture = (url: string) => ({ surface: 'kiosk', url, enabled: true })
  // The handler reads this variable at each request, so a new value appears in the next reply.
  let parkPicture = picture('/old.png')
  await openKiosk({
    prepare: ({ network }) =>
      void network.intercept('/api/v1/ui/bg/get', async () => Response.json({ code: 0, data: parkPicture })),
  })
  const shown = () => document.querySelector<HTMLImageElement>('.idle img')?.getAttribute('src')
  await waitFor(() => expect(shown()).toBe('/old.png'))
  parkPicture = picture('/new.png')
  fireEvent.error(document.querySelector('.idle img')!)
  await waitFor(() => expect(shown()).toBe('/new.png'))
  // The service still names the picture that has just failed, so the kiosk shows none instead of
  // trying it again. The result is undefined only when there is no image element at all.
  fireEvent.error(document.querySelector('.idle img')!)
  await waitFor(() => expect(shown()).toBeUndefined())
})

it('the media settings refuse an invalid picture address', async () => {
  const { user } = await openKiosk()
  await user.click(await button('待机设置'))
  // A URL parser accepts this path and takes "C:" for its scheme, so it isn't enough to check that
  // the address can be parsed.
  await user.type(await screen.findByLabelText('景区大图'), 'C:/park.jpg')
  await user.click(await button('保存'))
  await screen.findByText('请填写 http、https 地址或以 / 开头的站内路径')
  expect(localStorage.getItem('tp_kiosk_idle_img')).toBeNull()
})

describe('the kiosk’s account', () => {
  it('must exist before errors of the version check are shown', async () => {
    onTestFinished(pretendShell())
    const { network } = await openKiosk({ as: undefined })
    await waitFor(() => expect(network.calls.some((call) => call.includes('/version/check'))).toBe(true))
    // The check has been requested, but its error could appear a little later.
    await new Promise((resolve) => setTimeout(resolve, 200))
    expect(screen.queryByText(/^版本检查失败/)).toBeNull()
  })

  it('is entered only once, together with the device', async () => {
    const { user, auth, network } = await openKiosk({ as: undefined })
    await user.click(await button(/^购 票/))
    await user.click(await button('填入演示账号'))
    await user.click(await button('激活'))
    await user.click(await button('完成'))
    await screen.findByText('请选择游玩日期')
    expect(auth.user?.username).toBe('kiosk01')
    await screen.findByText(/ZZ-C01/)
    expect(network.calls.filter((call) => call.includes('/auth/login'))).toHaveLength(1)
  })

  it('signs in again when its session expires during a sale, without a login page', async () => {
    storeAccount()
    const client = await openKiosk()
    await fillCart(client, [SENIOR, BEN])
    const { platform } = client.service.world
    // Ends the sessions on the service only. The client doesn't know of it until the payment is
    // rejected.
    for (const { sessionId } of sessions(platform).all()) sessions(platform).remove(sessionId)
    await client.user.click(await button('确认支付 ¥60.00'))
    await screen.findByText('购票成功')
    expect(client.router.currentRoute.value.name).toBe('kiosk')
    expect(soldAtKiosk(client)).toHaveLength(1)
  })

  it('can sign in as late as at the payment, without losing the cart', async () => {
    storeAccount()
    const client = await openKiosk({ as: undefined })
    const reconnect = client.network.disconnect('/api/v1/auth/login')
    await fillCart(client, [SENIOR, BEN])
    // The login works again only now, with the cart already filled, so the payment has to sign in
    // first.
    reconnect()
    await client.user.click(await button('确认支付 ¥60.00'))
    await screen.findByText('购票成功')
    expect(soldAtKiosk(client)).toHaveLength(1)
  })
})
