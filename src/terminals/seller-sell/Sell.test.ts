import { describe, expect, it, vi } from 'vitest'
import { handRests, loseReply, openClient, screen, waitFor, within } from '#testing'
import { orderBook } from '#demo/orders/orderBook'
import { saleModes } from '#demo/saleModes/saleModeCalendar'
import { ticketTypes } from '#demo/tickets/ticketTypes'
import { shiftApi } from '@/core/api/shifts'
import { goLogin } from '@/core/session/goLogin'
import { useCartStore } from '../shared/cart'
import { useShiftStore } from '../shared/shift'

const PATH = '/seller/sell'
const ID = '110105199003070025'
const OTHER_ID = '110105198504120014'

type Client = Awaited<ReturnType<typeof openClient>>

const ticket = (name: string) => screen.findByRole('button', { name: new RegExp(`^${name}`) })
const orders = () => shiftApi.current()

async function openDesk() {
  const client = await openClient(PATH, { as: 'seller01' })
  await client.user.click(await screen.findByRole('button', { name: '立即开班' }))
  await screen.findByText('开班成功，可以售票了')
  return client
}

async function checkOut({ user }: Client, ...names: string[]) {
  for (const name of names) await user.click(await ticket(name))
  await user.keyboard('{F9}')
  await screen.findByRole('dialog', { name: '结算出票' })
}

/** Longer than a scanner rests in the middle of a code. */
const pause = () => new Promise((resolve) => setTimeout(resolve, 600))

/** No card is looked up before what this gives is called. */
function holdCards(network: Client['network']): () => void {
  let answer = () => {}
  const late = new Promise<void>((resolve) => (answer = resolve))
  network.intercept('/api/v1/device/', (pass) => late.then(pass))
  return answer
}

const focused = () => document.activeElement as HTMLInputElement

/** One ticket at the checkout, whose visitor's card was read and waits for `answer`. */
async function readSlowCard() {
  const client = await openDesk()
  const { network, user } = client
  await checkOut(client, '成人票')
  const answer = holdCards(network)
  await waitFor(() => expect(focused().placeholder).toBe('姓名'))
  await user.keyboard(`${ID}{Enter}`)
  await pause()
  return { network, user, answer }
}

describe('a sale', () => {
  it('goes from the shift to the result without the mouse', async () => {
    const client = await openDesk()
    const { user } = client
    await waitFor(() => expect(focused().textContent).toMatch(/^成人票/))
    await user.keyboard('{Enter}{ArrowRight}{ArrowRight}{Enter}')
    await user.keyboard('{F9}')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    await user.keyboard('李安{Enter}')
    expect(focused().placeholder).toBe('身份证号')
    await user.paste(ID)
    await user.keyboard('{Enter}')
    expect(focused().textContent).toContain('确认收款并出票')

    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    await user.keyboard('200')
    // Somebody's card lies on the reader: the cash stays what it was.
    await pause()
    await user.keyboard(`${ID}{Enter}`)
    await screen.findByText(/^没有待填写的游客/)
    expect(focused().value).toBe('200')
    await handRests()
    await user.keyboard('{Enter}')
    await screen.findByText('收款成功，共出票 2 张')
    screen.getByText('实收 ¥180.00 · 找零 ¥20.00')
    expect(await orders()).toMatchObject({ saleQty: 2, saleAmountYuan: '180.00', cashCent: 18_000 })
    await screen.findByText('点击左侧票型加入清单')

    await user.click(screen.getByRole('button', { name: '继续售票' }))
    await waitFor(() => expect(focused().textContent).toMatch(/^老人/))
  })

  it('fills the next holder from the card reader, whatever has the focus', async () => {
    const client = await openDesk()
    const { user } = client
    await checkOut(client, '成人票', '成人票')
    const names = () => screen.getAllByPlaceholderText<HTMLInputElement>('姓名').map(({ value }) => value)
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    await user.keyboard(`${ID}{Enter}`)
    await screen.findByText(/^已读取 .+（女·\d+岁），本证还可购 3 张$/)
    expect(names()[0]).toMatch(/^[^\d]{2,4}$/)

    await user.click(screen.getAllByRole('button', { name: '刷身份证' })[1]!)
    await screen.findByText('请将身份证放置于读卡区')
    await waitFor(() => expect(focused().getAttribute('aria-label')).toBe('身份证读卡器的输入'))
    await user.keyboard('123{Enter}')
    await screen.findByText('未识别到有效的身份证，请重新放置')
    await user.keyboard(`${OTHER_ID}{Enter}`)
    await screen.findByText(/^已读取 .+（男·\d+岁），本证还可购 3 张$/)
    expect(names()[1]).toMatch(/^[^\d]{2,4}$/)
    await waitFor(() => expect(focused().textContent).toContain('确认收款并出票'))
  })

  it('gives each of two cards its holder, however late the first is looked up', async () => {
    const client = await openDesk()
    const { network, user } = client
    await checkOut(client, '成人票', '成人票')
    const answer = holdCards(network)
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    const valuesOf = (field: string) =>
      screen.getAllByPlaceholderText<HTMLInputElement>(field).map(({ value }) => value)
    // The reply comes in the middle of the second card.
    let keys = 0
    document.addEventListener('keydown', () => void (++keys === ID.length + 9 && answer()))
    await user.keyboard(`${ID}{Enter}${OTHER_ID}{Enter}`)
    await waitFor(() => expect(focused().textContent).toContain('确认收款并出票'))
    expect(valuesOf('身份证号')).toEqual([ID, OTHER_ID])
    expect(valuesOf('姓名').join()).toMatch(/^[^\d,]{2,4},[^\d,]{2,4}$/)
  })

  it('takes the next card for the next visitor, also while the phone number of the one before is typed', async () => {
    const client = await openDesk()
    const { user } = client
    await checkOut(client, '成人票', '成人票')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    await user.keyboard(`${ID}{Enter}`)
    await screen.findByDisplayValue(ID)
    await user.type(screen.getAllByPlaceholderText('手机号')[0]!, '13800138000')
    await pause()
    await user.keyboard(`${OTHER_ID}{Enter}`)
    await screen.findByDisplayValue(OTHER_ID)
    screen.getByDisplayValue(ID)
  })

  it.each([['手机号'], ['姓名']])(
    'leaves the focus to who types a phone number while cards are looked up, begun at the field %s',
    async (field) => {
      const client = await openDesk()
      const { network, user } = client
      await checkOut(client, '成人票', '成人票')
      const answer = holdCards(network)
      await waitFor(() => expect(focused().placeholder).toBe('姓名'))
      await user.click(screen.getAllByPlaceholderText(field)[0]!)
      await user.keyboard(`${ID}{Enter}`)
      const [phone] = screen.getAllByPlaceholderText<HTMLInputElement>('手机号')
      await user.click(phone!)
      await user.keyboard('13800')
      await pause()
      await user.keyboard(`${OTHER_ID}{Enter}13`)
      answer()
      await screen.findByDisplayValue(OTHER_ID)
      await user.keyboard('8000')
      expect(phone!.value).toBe('13800138000')
    },
  )

  it('leaves focus and name to who types the name while its card is looked up', async () => {
    const { user, answer } = await readSlowCard()
    await user.keyboard('李')
    answer()
    await screen.findByDisplayValue(ID)
    await user.keyboard('安')
    expect(focused()).toMatchObject({ placeholder: '姓名', value: '李安' })
  })

  it('gives the next card to the next visitor after one who was typed by hand, and once however often it is read', async () => {
    const client = await openDesk()
    const { network, user } = client
    await checkOut(client, '成人票', '成人票', '成人票')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    await user.keyboard('李安{Enter}')
    await user.paste(ID)
    const answer = holdCards(network)
    await pause()
    await user.keyboard(`${OTHER_ID}{Enter}`)
    await pause()
    await user.keyboard(`${OTHER_ID}{Enter}`)
    answer()
    await screen.findByDisplayValue(OTHER_ID)
    await network.answered()
    const numbers = screen.getAllByPlaceholderText<HTMLInputElement>('身份证号').map(({ value }) => value)
    expect(numbers).toEqual([ID, OTHER_ID, ''])
  })

  it('leads nobody on to the payment who presses Enter on and on until their card is looked up', async () => {
    const { network, user, answer } = await readSlowCard()
    await user.keyboard('{Enter}{Enter}')
    answer()
    await screen.findByDisplayValue(ID)
    await network.answered()
    await user.keyboard('{Enter}')
    expect(focused().placeholder).toBe('姓名')
    await user.keyboard('{Enter}')
    expect(focused().textContent).toContain('确认收款并出票')
  })

  it('waits for the card that is still looked up, and sells to whom it names', async () => {
    const client = await openDesk()
    const { network, service, user } = client
    await checkOut(client, '成人票')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    await user.keyboard(`${ID}{Enter}`)
    await screen.findByText(/^已读取 /)
    const answer = holdCards(network)
    await user.click(screen.getByPlaceholderText('姓名'))
    await pause()
    await user.keyboard(`${OTHER_ID}{Enter}`)
    const { orders } = orderBook(service.world.tenant(1))
    const before = orders.length
    await user.click(screen.getByRole('button', { name: '确认收款并出票' }))
    answer()
    await waitFor(() =>
      expect(screen.getByPlaceholderText<HTMLInputElement>('身份证号').value).toBe(OTHER_ID),
    )
    await user.click(screen.getByRole('button', { name: '确认收款并出票' }))
    await screen.findByText('收款成功，共出票 1 张')
    expect(orders.slice(before).map(({ buyerIdNo }) => buyerIdNo)).toEqual([OTHER_ID])
  })

  it('waits for no card whose visitor was typed by hand meanwhile', async () => {
    const client = await openDesk()
    const { network, user } = client
    await checkOut(client, '成人票')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    network.intercept('/api/v1/device/', () => new Promise(() => {}))
    await user.keyboard(`${ID}{Enter}`)
    await pause()
    await user.keyboard('李安{Enter}')
    await user.paste(ID)
    await user.keyboard('{Enter}')
    await handRests()
    await user.keyboard('{Enter}')
    await screen.findByText('收款成功，共出票 1 张')
  })

  it('can be put off and taken up again at once', async () => {
    const client = await openDesk()
    await checkOut(client, '老人')
    await waitFor(() => expect(focused().textContent).toContain('确认收款并出票'))
    await client.user.keyboard('{Escape}')
    await waitFor(() => expect(focused().textContent).toMatch(/^老人/))
    await client.user.click(screen.getByRole('link', { name: '我的班次' }))
    await screen.findByRole('button', { name: '交班扎账' })
    await client.user.click(screen.getByRole('link', { name: '售票开单' }))
    await waitFor(() => expect(focused().textContent).toMatch(/^成人票/))
    await client.user.keyboard('{ArrowRight}{ArrowRight}{Enter}{F9}')
    await screen.findByText(/^2 张票 · 将生成 1 笔订单/)
  })

  it('is refused without a shift', async () => {
    const client = await openClient(PATH, { as: 'seller01' })
    await checkOut(client, '老人')
    await client.user.click(screen.getByText('确认收款并出票'))
    await screen.findByText('当前未开班，请先开班再售票')
    expect(client.network.calls.filter((call) => call.includes('/order/'))).toEqual([])
  })
})

describe('when something goes wrong', () => {
  it('keeps the next Enter away from the tickets while a sale is under way', async () => {
    const client = await openDesk()
    await checkOut(client, '老人')
    const focus = vi.spyOn(await ticket('老人'), 'focus')
    // None of the sleeping controls can hold it in a browser.
    const nothing = vi.spyOn(document, 'activeElement', 'get').mockReturnValue(document.body)
    const mend = client.network.intercept('/api/v1/shift/current', loseReply)
    await useShiftStore().refresh()
    await screen.findByText('班次没有查到，暂时不能售票')
    mend()
    await useShiftStore().refresh()
    await waitFor(() => expect(screen.queryByText('班次没有查到，暂时不能售票')).toBeNull())
    nothing.mockRestore()
    expect(focus).not.toHaveBeenCalled()
  })

  it('leads to the field that keeps the sale from going on', async () => {
    const client = await openDesk()
    await checkOut(client, '成人票')
    await client.user.click(screen.getByText('确认收款并出票'))
    await screen.findByText('「成人票」第 1 位游客的姓名与证件号未填完整')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
  })

  it('takes another card where the first one was refused', async () => {
    const client = await openDesk()
    const { user } = client
    await checkOut(client, ...Array<string>(4).fill('成人票'))
    for (const _ of '1234') {
      await waitFor(() => expect(focused().placeholder).toBe('姓名'))
      expect(focused().value).toBe('')
      await user.keyboard(`${ID}{Enter}`)
      await waitFor(() => expect(focused().value).toBe(''))
    }
    await waitFor(() => expect(focused().textContent).toContain('确认收款并出票'))
    await handRests()
    await user.keyboard('{Enter}')
    await screen.findByText(/^成人票 — .*最多可购 3 张/)
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    await user.keyboard(`${OTHER_ID}{Enter}`)
    await waitFor(() => expect(focused().textContent).toContain('重试失败项'))
    await handRests()
    await user.keyboard('{Enter}')
    await screen.findByText('收款成功，共出票 4 张')
  })

  it('holds the change for tickets without an answer, and confirms them when the service is back', async () => {
    const client = await openDesk()
    const { network, user } = client
    await checkOut(client, '老人', '夜游潮音')
    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    await user.keyboard('200')
    let payments = 0
    const mend = network.intercept('/api/v1/order/pay', (pass) => (payments++ ? loseReply(pass) : pass()))
    await user.click(screen.getByText('确认收款并出票'))
    const result = within(await screen.findByRole('dialog', { name: '部分票型结果未知' }))
    result.getByText('夜游潮音 — 结果未知，请重试确认')
    result.getByText('实收 ¥60.00 · 找零 ¥95.00 · 暂留 ¥45.00，结果确认后结清')

    await user.click(result.getByRole('button', { name: '继续售票' }))
    await screen.findByText(/^「夜游潮音」结果未知，可能已经收款出票.*仍要接待下一位游客吗？$/)
    await user.click(screen.getByRole('button', { name: '返回' }))

    mend()
    await user.click(result.getByRole('button', { name: '重试确认' }))
    await screen.findByText('1 张票 · 将生成 1 笔订单（每票型一笔）')
    const payment = within(screen.getByRole('region', { name: '收款' }))
    payment.getByText('¥0.00')
    payment.getByText(/现金 ¥45.00，结果确认前请勿重复收取/)
    expect(payment.queryByLabelText('实收现金（元）')).toBeNull()
    await user.click(screen.getByText('重试确认', { selector: '#checkout-submit *' }))
    await screen.findByText('出票完成')
    expect(await orders()).toMatchObject({ saleQty: 2, cashCent: 10_500, payBreakdown: [{ count: 2 }] })
  })

  it('tells the change once, however often the answer is lost', async () => {
    const client = await openDesk()
    const { network, user } = client
    await checkOut(client, '夜游潮音')
    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    await user.keyboard('100')
    const mend = network.intercept('/api/v1/order/pay', loseReply)
    for (const times of [1, 2, 3]) {
      await user.keyboard('{Enter}')
      await waitFor(() => expect(screen.getAllByText('结果未知，请重试确认')).toHaveLength(times))
      await waitFor(() => expect(focused().textContent).toContain('重试确认'))
      expect(screen.queryByText(/¥55.00/)).toBeNull()
    }
    // The customer may go before anybody knows.
    await user.keyboard('{Escape}')
    await user.click(await screen.findByRole('button', { name: '接待下一位游客' }))
    await screen.findByText(/^请退还 ¥55.00/)
    await user.click(screen.getByRole('button', { name: '知道了' }))

    mend()
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
    await user.keyboard('{F9}')
    await waitFor(() => expect(focused().textContent).toContain('重试确认'))
    await user.keyboard('{Enter}')
    await screen.findByText('实收 ¥45.00')
  })

  it('asks for the rest alone, and leaves a phone payment without an answer one', async () => {
    const client = await openDesk()
    const { network, user } = client
    await checkOut(client, '夜游潮音', '老人')
    let payments = 0
    const mend = network.intercept('/api/v1/order/create', async (pass) =>
      payments++ ? Response.json({ code: 3302, msg: '余票不足' }) : loseReply(pass),
    )
    await user.click(screen.getByText('确认收款并出票'))
    await screen.findByText(/ — 余票不足$/)
    mend()
    const payment = within(screen.getByRole('region', { name: '收款' }))
    payment.getByText('¥60.00')
    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    await user.keyboard('100{Enter}')
    await screen.findByText('实收 ¥105.00 · 找零 ¥40.00')
    expect(await orders()).toMatchObject({
      cashCent: 6000,
      payBreakdown: [
        { payMethod: 'wx', amountCent: 4500 },
        { payMethod: 'cash', amountCent: 6000 },
      ],
    })
  })

  it('says how much held cash goes back when the service refuses after all', async () => {
    const client = await openDesk()
    const { network, user } = client
    await checkOut(client, '老人', '夜游潮音')
    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    await user.keyboard('500')
    let payments = 0
    network.intercept('/api/v1/order/pay', async (pass) => {
      payments += 1
      if (payments === 1) return pass()
      if (payments === 2) throw new TypeError('lost on the way')
      return Response.json({ code: 3302, msg: '订单不能支付' })
    })
    await user.click(screen.getByText('确认收款并出票'))
    await screen.findByText(/暂留 ¥45.00，结果确认后结清/)
    await user.click(screen.getByText('重试确认', { selector: '#sale-retry *' }))
    await screen.findByText('1 张票 · 将生成 1 笔订单（每票型一笔）')
    await user.click(screen.getByText('重试确认', { selector: '#checkout-submit *' }))
    await screen.findByText(/^请退还 ¥45.00/)
    expect(screen.getByRole<HTMLInputElement>('radio', { name: '微信' }).disabled).toBe(true)
    await user.click(screen.getByRole('button', { name: '知道了' }))
    await screen.findByText('夜游潮音 — 订单不能支付')
    await waitFor(() =>
      expect(screen.getByRole<HTMLInputElement>('radio', { name: '微信' }).disabled).toBe(false),
    )
  })

  it('hands back the cash of both tries when the service refuses all that is left', async () => {
    const client = await openDesk()
    const { network, user } = client
    await checkOut(client, '夜游潮音', '老人', '景区 . 栈道')
    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    const refuse = async () => Response.json({ code: 3302, msg: '余票不足' })
    const lose = () => Promise.reject(new TypeError('lost on the way'))
    const creations = [undefined, refuse, undefined, refuse]
    const payments = [lose, undefined, refuse]
    network.intercept('/api/v1/order/create', (pass) => (creations.shift() ?? pass)())
    network.intercept('/api/v1/order/pay', (pass) => (payments.shift() ?? pass)())
    await user.keyboard('300{Enter}')
    await screen.findByText(/暂留 ¥45.00，结果确认后结清/)
    await user.click(screen.getByText('重试确认', { selector: '#sale-retry *' }))
    await waitFor(() => expect(focused().type).toBe('number'))
    await user.keyboard('100{Enter}')
    await screen.findByText(/^请退还 ¥145.00/)
    // Who presses Enter on and on has not read it.
    await pause()
    expect(focused().matches('button')).toBe(false)
    await user.keyboard('{Escape}')
    await waitFor(() => expect(screen.queryByText(/^请退还 ¥/)).toBeNull())
  })

  it.each([
    ['the order', '/api/v1/order/create'],
    ['the payment', '/api/v1/order/pay'],
  ])('makes one paid order when the answer to %s was lost', async (_step, path) => {
    const client = await openDesk()
    const { network, user, service } = client
    const before = orderBook(service.world.tenant(1)).orders.length
    await checkOut(client, '老人')
    const mend = network.intercept(path, loseReply)
    await user.click(screen.getByText('确认收款并出票'))
    await screen.findByText('老人 / 学生优待票 — 结果未知，请重试确认')

    mend()
    await waitFor(() => expect(focused().textContent).toContain('重试确认'))
    await user.keyboard('{Enter}')
    await screen.findByText('收款成功，共出票 1 张')
    expect(await orders()).toMatchObject({ saleQty: 1, payBreakdown: [{ count: 1 }] })
    expect(orderBook(service.world.tenant(1)).orders).toHaveLength(before + 1)
  })

  it('pays the order that stands when the first payment was declined', async () => {
    const client = await openDesk()
    const { network, user } = client
    await checkOut(client, ...Array<string>(3).fill('成人票'))
    for (const _ of '123') {
      await waitFor(() => expect(focused().placeholder).toBe('姓名'))
      await user.keyboard(`${ID}{Enter}`)
      await waitFor(() => expect(focused().value).not.toBe(ID))
    }
    await waitFor(() => expect(focused().textContent).toContain('确认收款并出票'))
    const mend = network.intercept('/api/v1/order/pay', async () =>
      Response.json({ code: 3302, msg: '余额不足' }),
    )
    await handRests()
    await user.keyboard('{Enter}')
    await screen.findByText('成人票 — 余额不足')

    mend()
    // All the ID card's tickets are in the order that waits: a second one would be refused.
    await user.click(screen.getByText('支付宝'))
    await user.click(screen.getByText('重试失败项'))
    await screen.findByText('收款成功，共出票 3 张')
    expect(await orders()).toMatchObject({ saleQty: 3, payBreakdown: [{ payMethod: 'alipay', count: 1 }] })
  })

  it('lets the seller stop when a service hangs, and pays for nothing behind the back', async () => {
    const client = await openDesk()
    const { network, user } = client
    await checkOut(client, '老人', '夜游潮音', '景区 . 栈道')
    let creations = 0
    let answerLate = () => {}
    const mend = network.intercept('/api/v1/order/create', (pass) =>
      creations++ ? new Promise((resolve) => (answerLate = () => resolve(pass()))) : loseReply(pass),
    )
    await user.click(screen.getByText('确认收款并出票'))
    await screen.findByText('正在出票 2 / 3：夜游潮音')
    await user.click(screen.getByRole('button', { name: '停止' }))
    await screen.findByText('夜游潮音 — 结果未知，请重试确认')
    screen.getByText(/^景区.* — 尚未提交$/)
    answerLate()
    await pause()
    expect(await orders()).toMatchObject({ saleQty: 0 })

    mend()
    await user.click(screen.getByText('重试确认', { selector: '#checkout-submit *' }))
    await screen.findByText('收款成功，共出票 3 张')
    expect(await orders()).toMatchObject({ saleQty: 3 })
  })

  it('takes no other sum than the one on the screen when the office changes a price', async () => {
    const client = await openDesk()
    const { user, service } = client
    await checkOut(client, '老人')
    ticketTypes(service.world.tenant(1)).change(3, { priceCent: 9000 })
    await user.click(screen.getByText('确认收款并出票'))
    await screen.findByText(/^「老人.*应收已由 ¥60\.00 调整为 ¥90\.00，请核对后再收款$/)
    // Who presses on has not read it.
    await pause()
    await user.keyboard('{Enter}')
    expect(await orders()).toMatchObject({ saleQty: 0 })

    await user.click(screen.getByText('知道了'))
    await waitFor(() => expect(focused().textContent).toContain('重试失败项'))
    within(screen.getByRole('region', { name: '收款' })).getByText('¥90.00')
    await user.keyboard('{Enter}')
    await screen.findByText('实收 ¥90.00')
    expect(await orders()).toMatchObject({ saleQty: 1, saleAmountYuan: '90.00' })
  })

  it('tells a new price before it offers to sell what is left at it', async () => {
    const client = await openDesk()
    const { user, service } = client
    await checkOut(client, '成人票', '老人')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    await user.keyboard(`${ID}{Enter}`)
    await waitFor(() => expect(focused().textContent).toContain('确认收款并出票'))
    ticketTypes(service.world.tenant(1)).change(3, { priceCent: 9000 })
    await handRests()
    await user.keyboard('{Enter}')
    await screen.findByText(/^「老人.*应收已由 ¥60\.00 调整为 ¥90\.00/)
    expect(screen.queryByText('部分票型未出票')).toBeNull()
    await user.click(screen.getByText('知道了'))
    await screen.findByText('部分票型未出票')
  })

  it('asks for names when the office makes the day a real-name day', async () => {
    const client = await openDesk()
    const { user, service } = client
    const park = service.world.tenant(1)
    await checkOut(client, '老人')
    saleModes(park).add({ key: `1 ${park.day()}`, scenicId: 1, date: park.day(), mode: 'REALNAME' })
    await user.click(screen.getByText('确认收款并出票'))
    await screen.findByText(/ — 现在需要实名，请填写游客信息$/)
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    await user.keyboard(`${ID}{Enter}`)
    await waitFor(() => expect(focused().textContent).toContain('重试失败项'))
    await handRests()
    await user.keyboard('{Enter}')
    await screen.findByText('收款成功，共出票 1 张')
  })

  it('shows what is left after a refusal', async () => {
    const client = await openDesk()
    await checkOut(client, '老人')
    ticketTypes(client.service.world.tenant(1)).change(3, { status: 0 })
    await client.user.click(screen.getByText('确认收款并出票'))
    await screen.findByText(/当前不在该渠道销售/)
    await client.user.click(screen.getByRole('button', { name: '取消' }))
    await waitFor(() => expect(screen.queryByRole('button', { name: /^老人/ })).toBeNull())
  })

  it('leads to the login page when the session ends in the middle', async () => {
    const client = await openDesk()
    await checkOut(client, '老人')
    localStorage.clear()
    await client.user.click(screen.getByText('确认收款并出票'))
    await waitFor(() => expect(client.router.currentRoute.value.name).toBe('login'))
    expect(client.router.currentRoute.value.query.redirect).toBe(PATH)
  })

  it('tells the change before a session that ended leads to the login page', async () => {
    const client = await openDesk()
    const { network, router, user } = client
    await checkOut(client, '夜游潮音')
    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    network.intercept('/api/v1/order/pay', loseReply)
    await user.keyboard('200{Enter}')
    await screen.findByText('结果未知，请重试确认')
    await waitFor(() => expect(focused().textContent).toContain('重试确认'))

    // In another tab.
    localStorage.clear()
    window.dispatchEvent(new StorageEvent('storage', { key: null }))
    await screen.findByText(/^请退还 ¥155.00/)
    // The frame goes on asking for the shift, and is sent to the login page each time.
    void goLogin()
    await pause()
    expect(router.currentRoute.value.path).toBe(PATH)
    await user.click(screen.getByRole('button', { name: '知道了' }))
    await waitFor(() => expect(router.currentRoute.value.name).toBe('login'))
    await waitFor(() => expect(screen.queryByText(/^请退还 ¥/)).toBeNull())
  })

  it('keeps paid tickets in sight and printable when the session ends between two lines', async () => {
    const client = await openDesk()
    const { network, router, user } = client
    await checkOut(client, '老人', '夜游潮音')
    network.intercept('/api/v1/order/pay', async (pass) => {
      const reply = await pass()
      localStorage.clear()
      return reply
    })
    await user.click(screen.getByText('确认收款并出票'))
    const result = within(await screen.findByRole('dialog', { name: '部分票型未出票' }))
    await result.findByText('登录已失效，请先打印票面，再重新登录')
    result.getByText('收款成功，共出票 1 张')
    await pause()
    expect(router.currentRoute.value.path).toBe(PATH)

    await user.click(result.getByRole('button', { name: '重新登录' }))
    await waitFor(() => expect(router.currentRoute.value.name).toBe('login'))
    expect(useCartStore().lines.map(({ name }) => name)).toEqual(['夜游潮音'])
  })

  it('does not take a shift that cannot be read for a missing one', async () => {
    let reconnect = () => {}
    const { user } = await openClient(PATH, {
      as: 'seller01',
      prepare: ({ network }) => void (reconnect = network.disconnect('/api/v1/shift')),
    })
    const retry = await screen.findByRole('button', { name: '重新查询' })
    expect(screen.queryByText(/当前未开班/)).toBeNull()
    reconnect()
    await user.click(retry)
    await screen.findByRole('button', { name: '立即开班' })
  })

  it('sells nothing at the price of another day when the chosen one cannot be loaded', async () => {
    const { user, network } = await openClient(PATH, { as: 'seller01', now: '2027-04-30 09:00' })
    await ticket('成人票')
    const reconnect = network.disconnect('/api/v1/ticket-type/list')
    const date = screen.getByRole('combobox', { name: '游玩日期' })
    await user.clear(date)
    await user.paste('2027-05-01')
    await user.keyboard('{Enter}')
    const retry = await screen.findByRole('button', { name: '重新加载' })
    expect(screen.queryByRole('button', { name: /^成人票/ })).toBeNull()
    expect(screen.queryByText(/^更新于/)).toBeNull()
    reconnect()
    await user.click(retry)
    await ticket('成人票')
  })

  it('shows a failed load as a failure, never as nothing on sale', async () => {
    let reconnect = () => {}
    const { user } = await openClient(PATH, {
      as: 'seller01',
      prepare: ({ network }) => void (reconnect = network.disconnect('/api/v1/ticket-type/list')),
    })
    const retry = await screen.findByRole('button', { name: '重新加载' })
    expect(screen.queryByText('当前条件下没有可售票型')).toBeNull()
    reconnect()
    await user.click(retry)
    await ticket('成人票')
  })
})

it('asks for names on a reservation day, and keeps lines of different days apart', async () => {
  const { user } = await openClient(PATH, { as: 'seller01', now: '2027-04-30 09:00' })
  await user.click(await ticket('老人.*免实名'))
  const date = screen.getByRole('combobox', { name: '游玩日期' })
  await user.clear(date)
  await user.paste('2027-05-01')
  await user.keyboard('{Enter}')
  await screen.findByText('一证 1 张')
  await user.click(await ticket('老人.* 实名'))
  await user.click(await ticket('老人'))

  const cart = within(screen.getByRole('region', { name: '销售清单' }))
  cart.getByText('2027-04-30')
  cart.getByText('2027-05-01')
  await user.click(cart.getByRole('button', { name: '结算出票' }))
  const holders = within(await screen.findByRole('region', { name: '游客实名信息' }))
  expect(holders.getAllByPlaceholderText('姓名')).toHaveLength(2)
})

it('closes its dialogs with "back" as with their own buttons', async () => {
  const client = await openDesk()
  const { network, router, user } = client
  await checkOut(client, '老人')
  const mend = network.intercept('/api/v1/order/pay', loseReply)
  await user.click(screen.getByText('确认收款并出票'))
  await screen.findByText(/ — 结果未知，请重试确认$/)
  router.back()
  await user.click(await screen.findByRole('button', { name: '接待下一位游客' }))
  await screen.findByText(/^\d\d:\d\d:\d\d 的游客$/, { selector: '.cart *' })

  mend()
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await checkOut(client, '夜游潮音')
  await user.click(screen.getByText('确认收款并出票'))
  await screen.findByRole('dialog', { name: '出票完成' })
  await pause() // The browser's history follows what is open.
  router.back()
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(router.currentRoute.value.path).toBe(PATH)
})

it('never charges a customer for what the one before left behind', async () => {
  const client = await openDesk()
  const { network, user } = client
  await checkOut(client, '老人')
  const mend = network.intercept('/api/v1/order/pay', loseReply)
  await user.click(screen.getByText('确认收款并出票'))
  await screen.findByText(/ — 结果未知，请重试确认$/)
  await user.click(screen.getByRole('button', { name: '取消' }))
  await user.click(await screen.findByRole('button', { name: '接待下一位游客' }))
  mend()

  const cart = within(await screen.findByRole('region', { name: '销售清单' }))
  await cart.findByText(/^\d\d:\d\d:\d\d 的游客$/)
  await user.click(await ticket('老人'))
  cart.getByText('不含其他游客的 1 张')
  cart.getByText('¥60.00', { selector: 'footer *' })

  await user.click(cart.getAllByRole('button', { name: /^删除老人/ })[0]!)
  await user.click(await screen.findByRole('button', { name: '返回' }))
  expect(cart.getAllByRole('listitem')).toHaveLength(2)
  await user.keyboard('{F9}')
  await screen.findByText('1 张票 · 将生成 1 笔订单（每票型一笔）')
  await user.keyboard('{Escape}')

  await user.click(cart.getByRole('button', { name: '清空' }))
  expect(cart.getAllByRole('listitem')).toHaveLength(1)
  cart.getByText(/^结果未知/)
  expect(cart.queryByRole('button', { name: '清空' })).toBeNull()
})
