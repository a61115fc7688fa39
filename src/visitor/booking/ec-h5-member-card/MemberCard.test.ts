import { expect, it, onTestFinished, vi } from 'vitest'
import {
  fireEvent,
  hearLog,
  loseReply,
  loseTrack,
  openClient,
  screen,
  signedIn,
  waitFor,
  within,
} from '#testing'
import { paymentPage } from '#testing/paymentPage'
import { accountOf, memberLedger } from '#demo/memberAccounts/memberBook'
import { memberAccountApi } from '@/core/api/memberAccounts'
import { http } from '@/core/http'
import { storageKeys } from '@/core/lib/storage'
import { noteStarted, startedNumber } from '@/visitor/shared/payments/startedPayments'

const PATH = '/ec/h5/member-card'

async function openCard(as = 'tourist01') {
  const payThere = paymentPage()
  const client = await openClient(PATH, { as })
  await screen.findByText('一户三账')
  const press = async (name: string) => client.user.click(await screen.findByRole('button', { name }))
  return {
    ...client,
    press,
    sent: (path: string) => client.network.calls.filter((call) => call.includes(path)),
    payThere,
  }
}
const balance = () => screen.getByRole('region', { name: '会员卡' }).querySelector('strong')!.textContent

it('opens an account at the first visit, and asks nothing of a guest', async () => {
  const { network } = await openClient(PATH)
  await screen.findByText('登录后查看会员卡余额')
  expect(network.calls.filter((call) => call.includes('/member/'))).toEqual([])

  await openCard('merchant01')
  expect(balance()).toBe('0.00')
  screen.getByText('普通会员', { selector: 'b' })
})

it('tops up when the money is there, under one number however often it is sent', async () => {
  const { user, press, network, payThere, sent } = await openCard()
  await press('充值')
  const amount = screen.getByLabelText('充值金额（元）')
  await user.clear(amount)
  await press('确认充值')
  await screen.findByText('请填写充值金额')
  expect(sent('recharge')).toEqual([])

  await user.type(amount, '8.2')
  const restore = network.intercept('/api/v1/member/account/recharge', loseReply)
  await press('确认充值')
  await screen.findByText(/目前没有查到刚才的操作/)
  restore()
  await press('知道了')
  await press('确认充值')
  await payThere('paid')
  await screen.findByText('充值成功')
  await waitFor(() => expect(balance()).toBe('238.20'))
  await screen.findByText('+¥8.20')
})

it('never calls a top-up done, or keeps quiet, when the answer tells nothing', async () => {
  const { press, network } = await openCard()
  network.intercept('/api/v1/member/account/recharge', async () => Response.json({ code: 0, data: null }))
  await press('充值')
  await press('确认充值')
  await screen.findByText(/还没有收到付款/)
  expect(screen.queryByText('充值成功')).toBeNull()
})

it('goes on with a top-up that nobody has paid yet', async () => {
  const { press, payThere, service, network } = await openCard()
  await press('充值')
  await press('确认充值')
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  const walkAway = async () => {
    await payThere('left')
    await network.goOn(11)
    await screen.findByText(/还没有收到付款/)
    await press('知道了')
    await press('确认充值')
  }
  await walkAway()
  await walkAway()
  await payThere('paid')
  await screen.findByText('充值成功')
  expect(accountOf(service.world.tenant(1), 9)!.principalCent).toBe(30_000)
})

it('tells after the next sign-in what became of a top-up during which the session ended', async () => {
  const { press, payThere, network, router, auth, service } = await openCard()
  await press('充值')
  await press('确认充值')
  await waitFor(() => expect(location.assign).toHaveBeenCalled())
  localStorage.removeItem(storageKeys.refresh)
  const undo = network.intercept('/api/v1/member/account/recharge', async () =>
    Response.json({ code: 2000, msg: '登录已失效' }),
  )
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  await payThere('left')
  await network.goOn(11)
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  undo()
  auth.persist(await signedIn(service, 'tourist01'))
  await router.push(PATH)
  await screen.findByText(/还没有收到付款/)
  await press('知道了')
})

it('takes no money again for a top-up that was confirmed after its dialog was closed', async () => {
  const { press, payThere, service, network } = await openCard()
  const account = accountOf(service.world.tenant(1), 9)!
  await press('充值')
  await press('确认充值')
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  const payUrl = await payThere('left')
  await network.goOn(11)
  await screen.findByText(/还没有收到付款/)
  await press('知道了')
  await press('取消')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await http.post(`${payUrl}?result=paid`)

  await press('充值')
  await waitFor(() => expect(balance()).toBe('330.00'))
  await press('确认充值')
  await screen.findByText(/上次的 ¥100.00 充值已到账，这次没有再扣款/)
  await press('知道了')
  expect(account.principalCent).toBe(30_000)

  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await press('充值')
  await press('确认充值')
  await payThere('paid')
  await screen.findByText('充值成功')
  expect(account.principalCent).toBe(40_000)
})

it('begins a new top-up when the time to pay the last one is up', async () => {
  const { press, payThere, network } = await openCard()
  await press('充值')
  await press('确认充值')
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  await payThere('left')
  await network.goOn(11)
  await screen.findByText(/还没有收到付款/)
  await press('知道了')
  vi.setSystemTime(Date.now() + 16 * 60_000)
  await press('确认充值')
  await screen.findByText('充值超时未支付，请重新充值')
  await press('确认充值')
  await payThere('paid')
  await screen.findByText('充值成功')
})

it('pays with card and payment side together, and gets the card money back when the rest is not paid', async () => {
  const { user, press, payThere, network } = await openCard()
  await press('组合支付')
  const amount = screen.getByLabelText('应付金额（元）')
  await user.clear(amount)
  await press('确认支付')
  await screen.findByText('请填写支付金额')
  await user.type(amount, '250')
  await press('确认支付')
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  await payThere('left')
  await network.goOn(11)
  await screen.findByText('组合支付未完成，会员扣款已退回')
  await press('知道了')
  await waitFor(() => expect(balance()).toBe('230.00'))

  await press('确认支付')
  await payThere('paid')
  await screen.findByText('组合支付成功（会员抵扣 ¥238.60）')
  await waitFor(() => expect(balance()).toBe('0.00'))
  await screen.findAllByText('-860分')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await press('组合支付')
  within(screen.getByRole('dialog')).getByText('860 分 / ¥8.60')
})

/** Begins to pay 900 yuan with the 238.60 of the card. Nobody answers any more, and the visitor comes back later. */
async function leavePaymentOpen(meanwhile: (page: string) => unknown = () => {}) {
  const card = await openCard()
  const { user, press, network, payThere, router } = card
  await press('组合支付')
  const amount = screen.getByLabelText('应付金额（元）')
  await user.clear(amount)
  await user.type(amount, '900')
  await press('确认支付')
  await waitFor(() => expect(location.assign).toHaveBeenCalled())
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  const connect = network.disconnect('/api/v1/member/')
  const page = await payThere()
  await network.goOn(11)
  await screen.findByText(/支付结果暂未确认/)
  await press('知道了')
  connect()
  await meanwhile(page)
  await router.push('/ec/h5/mine')
  await router.push(PATH)
  return card
}

it('gives back what the card still holds for a payment that was left', async () => {
  const { press, network } = await leavePaymentOpen()
  await network.goOn(11)
  await screen.findByText('组合支付未完成，会员扣款已退回')
  await press('知道了')
  await waitFor(() => expect(balance()).toBe('230.00'))
})

it('finds a payment that was made meanwhile, and takes nothing twice', async () => {
  const { service } = await leavePaymentOpen((page) => http.post(`${page}?result=paid`))
  await screen.findByText('组合支付成功（会员抵扣 ¥238.60）')
  const entries = memberLedger(service.world.tenant(1)).where(({ bizNo }) => /^AP\d{13}$/.test(bizNo))
  expect(entries.map(({ bizType }) => bizType)).toEqual(['CONSUME', 'POINTS_USE'])
})

/** As a reload leaves it: the service knows the payment, and the client has nothing but its note. */
async function payUnnoticed(as: string) {
  const card = await openCard(as)
  const wish = { userId: card.auth.userId!, amountCent: 8800, usePoint: true }
  const payment = { wish, bizNo: 'AP1790000000000' }
  const { payUrl } = await memberAccountApi.pay({ ...wish, bizNo: payment.bizNo })
  noteStarted(payment)
  return { ...card, payment, payUrl }
}

it('takes a sum once when its answer was lost, and the page opened anew before anybody heard of it', async () => {
  const { press, service } = await payUnnoticed('tourist01')
  await press('组合支付')
  await press('确认支付')
  await screen.findByText(/^¥88.00 已支付。上次没有答复的是同一笔，没有重复扣款/)
  await press('知道了')
  expect(accountOf(service.world.tenant(1), 9)!.principalCent).toBe(14_200)
})

it('tells of a payment to which an empty card gave nothing: its ledger is silent', async () => {
  const { payment, payUrl, router } = await payUnnoticed('merchant01')
  noteStarted({ ...payment, screen: PATH })
  noteStarted(payment) // Whoever asks for its result notes it again.
  await http.post(`${payUrl}?result=paid`)
  await router.push('/ec/h5/mine')
  await router.push(PATH)
  await screen.findByText('组合支付成功（会员抵扣 ¥0.00）')
})

it.each([
  ['says that a payment was made, however long ago', 'paid', '组合支付成功（会员抵扣 ¥0.00）'],
  ['says nothing of one that was given up long ago', 'left', undefined],
])('%s', async (_what, result, text) => {
  hearLog('error') // The service may refuse an old number.
  const { payment, payUrl, router, network } = await payUnnoticed('merchant01')
  noteStarted({ ...payment, screen: PATH })
  await http.post(`${payUrl}?result=${result}`)
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 16 * 60_000 })
  onTestFinished(() => void vi.useRealTimers())
  await router.push('/ec/h5/mine')
  await router.push(PATH)
  if (text) await screen.findByText(text)
  await waitFor(() => expect(startedNumber(payment.wish)).toBeUndefined())
  await network.answered()
  if (!text) expect(document.querySelector('.toast')).toBeNull()
})

it('leaves a payment alone that its visitor takes up again while its end is still asked for', async () => {
  const { payment, router, press, payThere, sent, network } = await payUnnoticed('merchant01')
  noteStarted({ ...payment, screen: PATH })
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  await router.push('/ec/h5/mine')
  await router.push(PATH)
  await screen.findByText('正在确认支付结果，请稍候')
  await press('组合支付')
  await press('确认支付')
  await waitFor(() => expect(location.assign).toHaveBeenCalled())
  await network.goOn(11)
  expect(sent('rollback')).toEqual([])
  await payThere('paid')
  await screen.findByText('组合支付成功（会员抵扣 ¥0.00）')
})

it('says that the money is back when only the answers to its return were lost', async () => {
  const { press, network, payThere } = await openCard()
  await press('组合支付')
  const amount = screen.getByLabelText<HTMLInputElement>('应付金额（元）')
  fireEvent.input(amount, { target: { value: '900' } })
  await press('确认支付')
  await waitFor(() => expect(location.assign).toHaveBeenCalled())
  network.intercept('/api/v1/member/account/pay/rollback', loseReply)
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  await payThere('left')
  await network.goOn(11)
  await screen.findByText('组合支付未完成，会员扣款已退回')
})

it.each([
  ['there', [], '查询结果'],
  ['in a dialog opened anew', ['取消', '组合支付'], '确认支付'],
])(
  'takes no other sum after a lost answer, %s, and gives the card money back',
  async (_where, way, again) => {
    const { press, network } = await openCard()
    const ask = (sum: string) =>
      fireEvent.input(screen.getByLabelText('应付金额（元）'), { target: { value: sum } })
    await press('组合支付')
    ask('300')
    const reconnect = loseTrack(network, '/api/v1/member/account/pay', '/api/v1/member/account/ledger')
    await press('确认支付')
    await press('知道了')
    reconnect()
    for (const name of way) await press(name)
    ask('61.4') // As much as was to be paid beside the card.
    await press(again)
    await screen.findByText(/修改后的内容没有提交/)
    await press('知道了')
    await screen.findByText('组合支付未完成，会员扣款已退回')
    expect(location.assign).not.toHaveBeenCalled()
    await waitFor(() => expect(balance()).toBe('230.00'))
  },
)

it('freezes the balance of a lost card after a question, and frees it again', async () => {
  const { press } = await openCard()
  await press('挂失')
  await screen.findByText('挂失后账户余额将被冻结，确定继续吗？')
  await press('确定')
  await screen.findByText('已挂失，余额已冻结')
  expect(balance()).toBe('0.00')
  await press('解除挂失')
  await press('确定')
  await screen.findByText('已解除挂失')
  expect(balance()).toBe('230.00')
})
