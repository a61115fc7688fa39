import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import {
  dated,
  fireEvent,
  loseReply,
  openClient,
  passwordOf,
  screen,
  signedIn,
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

const ANNA = { idNo: '110105199003070025', phone: '13800000001' }
const BEN = { idNo: '110105198504120014', phone: '13800000002' }
const ADULT = /^成人票/
const SENIOR = /^老人/

type Client = Awaited<ReturnType<typeof openClient>>
type Options = Parameters<typeof openClient>[1]

const button = (name: string | RegExp) => screen.findByRole<HTMLButtonElement>('button', { name })

/** The window that prints; null for a browser that blocks it. */
const paper = () => Object.assign(new EventTarget(), { document, print: vi.fn(), close: vi.fn() })

beforeEach(() => void vi.spyOn(window, 'open').mockReturnValue(null))

const openKiosk = (options?: Options) => openClient('/kiosk', { as: 'kiosk01', ...options })

/** The last page lets nobody go who hasn't seen it. */
async function finish({ user }: Client): Promise<void> {
  const done = await button('完成')
  await waitFor(() => expect(done.disabled).toBe(false))
  await user.click(done)
}

/** Up to the payment, with one visitor for each ticket. */
async function choose({ user }: Client, ...tickets: Array<[name: RegExp, holder: typeof ANNA]>) {
  await user.click(await button('购 票 选择日期与票型，支持身份证 / 手机号'))
  await user.click(await button('下一步：选票型'))
  for (const [name] of tickets) await user.click(await button(name))
  await user.click(await button('下一步：填信息'))
  await screen.findByText('请填写游客信息')
  for (const [place, [, { idNo, phone }]] of tickets.entries()) {
    const group = within(screen.getByRole('group', { name: `第 ${place + 1} 位游客` }))
    await user.click(group.getByPlaceholderText('身份证号码'))
    await user.paste(idNo)
    await user.click(group.getByPlaceholderText('手机号码'))
    await user.paste(phone)
  }
  await user.click(await button('去支付'))
  await screen.findByText('请选择支付方式')
}

const refused = (msg: string) => () => Promise.resolve(Response.json({ code: 3001, msg, data: null }))

const knowsAccount = () =>
  machineStore.write(
    'tp_kiosk_account',
    JSON.stringify({ username: 'kiosk01', password: passwordOf('kiosk01') }),
  )

const soldAtKiosk = ({ service }: Client) =>
  orderBook(service.world.tenant(1)).orders.filter(
    ({ channel, payTime, userId }) => channel === 'self_kiosk' && payTime && userId === 11,
  )

describe('a purchase', () => {
  it('pays each line once, however often the rest is tried', async () => {
    const client = await openKiosk()
    const { user, network } = client
    await choose(client, [ADULT, ANNA], [SENIOR, BEN])
    let payments = 0
    const undo = network.intercept('/api/v1/order/pay', (pass) =>
      ++payments === 2 ? refused('付款码已失效')() : pass(),
    )
    await user.click(await button('确认支付 ¥180.00'))
    await screen.findByText(/付款码已失效/)
    undo()

    // The service takes the money, but its answer is lost.
    const undoLoss = network.intercept('/api/v1/order/pay', loseReply)
    await user.click(await button('重试支付 ¥60.00'))
    await screen.findByText(/上次付款结果未知/)
    undoLoss()
    expect((await button('上一步')).disabled).toBe(true)
    await user.click(await button('重试确认'))
    await screen.findByText('购票成功')
    screen.getByText('共 2 张票 · 实付 ¥180.00')
    expect(screen.getAllByAltText('入园二维码')).toHaveLength(2)
    expect(soldAtKiosk(client).map(({ amountCent }) => amountCent)).toEqual([12_000, 6_000])
    // Also where no names are needed, the ticket is found by its visitor's card.
    expect(await orderApi.query({ idNo: BEN.idNo, limit: 5 })).toHaveLength(1)
  })

  it('gives whoever gives up the tickets that are paid', async () => {
    const client = await openKiosk()
    const { user, network } = client
    await choose(client, [ADULT, ANNA], [SENIOR, BEN])
    let payments = 0
    network.intercept('/api/v1/order/pay', (pass) => (++payments === 2 ? refused('余额不足')() : pass()))
    await user.click(await button('确认支付 ¥180.00'))
    await screen.findByText(/余额不足/)
    await user.click(await button(/^返回首页/))
    await screen.findByText('已付款的门票')
    screen.getByText('共 1 张票 · 实付 ¥120.00')
    await finish(client)
    await screen.findByText('请触摸屏幕开始')
    expect(network.calls.filter((call) => call.includes('/weather/current'))).toHaveLength(1)
  })

  it('offers no card, which would not open the gate, and nothing that only the window sells', async () => {
    const { user, service } = await openKiosk()
    ticketTypes(service.world.tenant(1)).change(3, { channelLimitJson: '["window"]' })
    await user.click(await button(/^购 票/))
    await user.click(await button('下一步：选票型'))
    await button(ADULT)
    expect(screen.queryByText(/年卡/)).toBeNull()
    expect(screen.queryByRole('button', { name: SENIOR })).toBeNull()
  })

  it('can be changed and begun anew after a refused payment, within the limit of one ID card', async () => {
    const client = await openKiosk()
    const { user, network } = client
    await choose(client, [SENIOR, ANNA], [SENIOR, ANNA])
    const undo = network.intercept('/api/v1/order/pay', refused('余额不足'))
    await user.click(await button('确认支付 ¥120.00'))
    await screen.findByText(/余额不足/)
    undo()
    await user.click(await button('上一步'))
    // What is ordered stays as it is, or it would be ordered twice.
    const holders = await screen.findAllByRole<HTMLFieldSetElement>('group', { name: /位游客$/ })
    expect(holders.map(({ disabled }) => disabled)).toEqual([true, true])
    await user.click(await button('上一步'))
    await user.click(await button(SENIOR))
    within(await button(SENIOR)).getByText('3')

    await user.click(await button(/^返回首页/))
    await choose(client, [SENIOR, ANNA], [SENIOR, ANNA])
    await user.click(await button('确认支付 ¥120.00'))
    await screen.findByText('共 2 张票 · 实付 ¥120.00')
    expect(soldAtKiosk(client)).toHaveLength(1)
  })

  it('asks for another look when the price has changed, and takes the new one', async () => {
    const client = await openKiosk()
    await choose(client, [SENIOR, BEN])
    ticketTypes(client.service.world.tenant(1)).change(3, { priceCent: 7_000 })
    await client.user.click(await button('确认支付 ¥60.00'))
    await screen.findByText(/应收已由 ¥60.00 调整为 ¥70.00/)
    expect(soldAtKiosk(client)).toEqual([])
    await client.user.click(await button('重试支付 ¥70.00'))
    await screen.findByText('共 1 张票 · 实付 ¥70.00')
  })
})

it('sells for the park’s today when the clock of the machine is wrong by a day', async () => {
  const { network, user } = await openKiosk({ now: '2027-03-09 10:00' })
  network.intercept('/api/v1/device/status/report', dated(new Date()))
  vi.setSystemTime(new Date('2027-03-10T10:00'))
  await user.click(await button(/^购 票/))
  const today = await button(/^今天 3月9日/)
  screen.getByText(/^2027年3月9日星期二/)
  await user.click(today)
  await user.click(await button('下一步：选票型'))
  await screen.findByText(/^2027-03-09 · /)
})

describe('the next visitor', () => {
  const TIMERS = ['Date', 'setInterval', 'clearInterval'] as const
  const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

  beforeEach(() => {
    vi.useFakeTimers({ toFake: [...TIMERS] })
    return () => void vi.useRealTimers()
  })

  it('finds a clean screen after one who went away, but no payment is left in the middle', async () => {
    const client = await openKiosk()
    const { user, network } = client
    await choose(client, [SENIOR, BEN])
    let answer = () => {}
    const late = new Promise<void>((resolve) => (answer = resolve))
    const undo = network.intercept('/api/v1/order/pay', () => late.then(refused('付款码已失效')))
    await user.click(await button('确认支付 ¥60.00'))
    await screen.findByText('正在支付，请不要离开…')
    await wait(300)
    expect((await button('返回首页')).disabled).toBe(true)

    answer()
    undo()
    await screen.findByText(/付款码已失效/)
    await wait(95)
    screen.getByText(/还在吗/)
    await user.click(screen.getByText('继续操作'))
    await wait(119)
    screen.getByText('请选择支付方式')
    await wait(1)
    await screen.findByText('长时间无操作，已返回首页')
    await user.click(await button(/^购 票/))
    await user.click(await button('下一步：选票型'))
    expect((await button('下一步：填信息')).disabled).toBe(true)
  })

  it('leaves no tickets to the seller who signs in on the same machine', async () => {
    const client = await openKiosk({ as: undefined, prepare: () => knowsAccount() })
    client.network.disconnect('/api/v1/auth/login')
    await choose(client, [SENIOR, BEN])
    await client.router.push('/login/seller')
    client.auth.persist(await signedIn(client.service, 'seller01'))
    await waitFor(() => expect(useCartStore().isEmpty).toBe(true))
  })

  it('tells one who went away from a payment without an answer not to buy again', async () => {
    const client = await openKiosk()
    const { user, network } = client
    await choose(client, [SENIOR, BEN])
    network.intercept('/api/v1/order/pay', loseReply)
    await user.click(await button('确认支付 ¥60.00'))
    await screen.findByText('请勿重复付款，点「重试确认」查询结果')
    expect(screen.queryByText('请将付款码对准扫码口')).toBeNull()
    await wait(120)
    await screen.findByText('长时间无操作，已返回首页')
    const warning = screen.getByText(/^刚才的付款结果未知，请勿重复购票：稍后点「取票」/)
    await user.click(await button(/^购 票/))
    await screen.findByText('请选择游玩日期')
    await waitFor(() => expect(warning.isConnected).toBe(false))
  })

  it('sees nothing that was looked up for the one before', async () => {
    const client = await openKiosk()
    const { user, network } = client
    const answers: Array<() => void> = []
    const hold = (pass: () => Promise<Response>) =>
      new Promise<void>((resolve) => answers.push(resolve)).then(pass)
    network.intercept('/api/v1/device/idcard/read', hold)
    await user.click(await button(/^取 票/))
    await screen.findByText('请将身份证放置于读卡区')
    await user.keyboard(`${ANNA.idNo}{Enter}`)
    await waitFor(() => expect(answers).toHaveLength(1))
    await wait(120)
    await user.click(await button(/^取 票/))
    await screen.findByText('请将身份证放置于读卡区')
    answers[0]!()
    await new Promise((resolve) => setTimeout(resolve, 200))
    screen.getByText('请将身份证放置于读卡区')
    expect(screen.queryByText(/^已读取/)).toBeNull()
  })
})

it('leaves what a visitor types alone when their card comes late, and fills the field that it was read over', async () => {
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
  await user.click(await button('1'))
  expect(idNo.value).toBe('1')
  await user.clear(idNo)
  connect()

  let answer = () => {}
  const late = new Promise<void>((resolve) => (answer = resolve))
  network.intercept('/api/v1/device/idcard/read', (pass) => late.then(pass))
  await user.click(await button('刷身份证'))
  await screen.findByText('请将身份证放置于读卡区')
  await waitFor(() => expect(document.activeElement?.getAttribute('aria-label')).toMatch(/读卡器/))
  await user.keyboard(`${BEN.idNo}{Enter}`)
  await user.click(await button('返回'))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await user.click(idNo)
  await user.paste(ANNA.idNo)
  answer()
  await network.answered()
  expect(idNo.value).toBe(ANNA.idNo)
})

describe('a pick-up', () => {
  async function buyElsewhere(): Promise<void> {
    const sale = { ticketTypeId: 3, qty: 3, certs: [], channel: 'self_kiosk' }
    for (let orders = 0; orders < 2; orders++) {
      const certs = [{ ...ANNA, name: '', certType: 'idcard' }]
      const { orderNo } = await orderApi.create({ ...sale, certs })
      await orderApi.pay({ orderNo, payMethod: 'wx' })
    }
  }

  async function collect({ user }: Client) {
    await buyElsewhere()
    await user.click(await button(/^取 票/))
    await user.click(await button('订票手机号'))
    await user.click(await screen.findByPlaceholderText('请输入订票手机号'))
    for (const digit of ANNA.phone.slice(0, -1)) await user.click(await button(digit))
    await user.click(await button('查询订单'))
    await screen.findByText('手机号码格式不正确')
    await user.click(await button(ANNA.phone.at(-1)!))
    await user.click(await button('查询订单'))
    await screen.findByText('共查到 2 笔可取票订单')
    await user.click(await button('下一步'))
    await user.click(await button('确认取票'))
  }

  it('prints what the phone number finds, and closes the paper window for the next visitor', async () => {
    const opened = paper()
    vi.spyOn(document, 'open').mockReturnValue(document as never)
    vi.spyOn(document, 'write').mockReturnValue()
    vi.mocked(window.open).mockReturnValue(opened as never)
    const client = await openKiosk()
    await collect(client)
    await screen.findByText('已打印 6 张门票，请取走您的门票')
    await waitFor(() => expect(client.network.calls).toContain('POST /api/v1/device/status/report'))
    expect(opened.close).not.toHaveBeenCalled()
    await finish(client)
    await waitFor(() => expect(opened.close).toHaveBeenCalled())
  })

  it('takes an ID number that ends in X from whoever tried the phone number first', async () => {
    const { user } = await openKiosk()
    await user.click(await button(/^取 票/))
    await user.click(await button('订票手机号'))
    await user.click(await button('输入证件号'))
    const field = await screen.findByPlaceholderText('请输入身份证号码')
    await user.click(await button('1'))
    await user.click(await button('X'))
    expect(field).toHaveProperty('value', '1X')
  })

  it('says so when nothing was printed', async () => {
    await collect(await openKiosk())
    await screen.findByText('门票没有打印')
    expect(screen.queryByText(/已打印/)).toBeNull()
    expect(screen.getAllByAltText('门票二维码')).toHaveLength(2)
  })
})

it('turns to the park’s new picture when the old one is gone', async () => {
  const picture = (url: string) => ({ surface: 'kiosk', url, enabled: true })
  let chosen = picture('/old.png')
  await openKiosk({
    prepare: ({ network }) =>
      void network.intercept('/api/v1/ui/bg/get', async () => Response.json({ code: 0, data: chosen })),
  })
  const shown = () => document.querySelector<HTMLImageElement>('.idle img')?.getAttribute('src')
  await waitFor(() => expect(shown()).toBe('/old.png'))
  chosen = picture('/new.png')
  fireEvent.error(document.querySelector('.idle img')!)
  await waitFor(() => expect(shown()).toBe('/new.png'))
  fireEvent.error(document.querySelector('.idle img')!)
  await waitFor(() => expect(shown()).toBeUndefined())
})

it('keeps no picture whose address leads nowhere', async () => {
  const { user } = await openKiosk()
  await user.click(await button('待机设置'))
  await user.type(await screen.findByLabelText('景区大图'), 'C:/park.jpg')
  await user.click(await button('保存'))
  await screen.findByText('请填写 http、https 地址或以 / 开头的站内路径')
  expect(localStorage.getItem('tp_kiosk_idle_img')).toBeNull()
})

describe("the machine's account", () => {
  it('leaves visitors in peace about versions as long as it is missing', async () => {
    onTestFinished(pretendShell())
    const { network } = await openKiosk({ as: undefined })
    await waitFor(() => expect(network.calls.some((call) => call.includes('/version/check'))).toBe(true))
    await new Promise((resolve) => setTimeout(resolve, 200))
    expect(screen.queryByText(/^版本检查失败/)).toBeNull()
  })

  it('is entered once, with the device that it is', async () => {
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

  it('signs in anew when its session has ended, in the middle of a sale and without a login page', async () => {
    knowsAccount()
    const client = await openKiosk()
    await choose(client, [SENIOR, BEN])
    const { platform } = client.service.world
    for (const { sessionId } of sessions(platform).all()) sessions(platform).remove(sessionId)
    await client.user.click(await button('确认支付 ¥60.00'))
    await screen.findByText('购票成功')
    expect(client.router.currentRoute.value.name).toBe('kiosk')
    expect(soldAtKiosk(client)).toHaveLength(1)
  })

  it('still sells what was picked when it could sign in only at the payment', async () => {
    knowsAccount()
    const client = await openKiosk({ as: undefined })
    const reconnect = client.network.disconnect('/api/v1/auth/login')
    await choose(client, [SENIOR, BEN])
    reconnect()
    await client.user.click(await button('确认支付 ¥60.00'))
    await screen.findByText('购票成功')
    expect(soldAtKiosk(client)).toHaveLength(1)
  })
})
