/*
 * Checks on the opened member card page that top-ups and combined payments take money once and
 * give back what stays unpaid. The tests act as the visitor in the dialogs, settle or leave the
 * payment page, and lose replies or move the clock in between. Then they compare the messages with
 * the displayed balance and the service's own account and ledger. Several tests leave the route
 * and return, because opening the page starts its check for an interrupted payment.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import {
  fireEvent,
  silenceLog,
  loseReply,
  loseReplyAndRecord,
  openClient,
  screen,
  signInTo,
  waitFor,
  within,
} from '#testing'
import { paymentPage } from '#testing/paymentPage'
import { accountOf, memberLedger } from '#demo/memberAccounts/memberBook'
import { memberAccountApi } from '@/core/api/memberAccounts'
import { http } from '@/core/http'
import { storageKeys } from '@/core/lib/storage'
import { startedPaymentNumberOf, storeStartedPayment } from '@/visitor/shared/payments/startedPayments'

const PATH = '/ec/h5/member-card'

/**
 * Waits for a text of the page before handing over the helpers. The default visitor is user 9 of
 * tenant 1, whose card holds 230.00 yuan, 200.00 of it principal, and 860 points worth 8.60.
 * `click` waits for its button, so it can directly follow a step that opens a dialog.
 */
async function openCard(as = 'tourist01') {
  const payThere = paymentPage()
  const client = await openClient(PATH, { as })
  await screen.findByText('一户三账')
  const click = async (name: string) => client.user.click(await screen.findByRole('button', { name }))
  return {
    ...client,
    click,
    sent: (path: string) => client.network.calls.filter((call) => call.includes(path)),
    payThere,
  }
}
/**
 * Gives the displayed text, such as "230.00". It throws while the card is missing, so a test that
 * expects a change wraps it in `waitFor`.
 */
const balance = () => screen.getByRole('region', { name: '会员卡' }).querySelector('strong')!.textContent

it('the member card page creates the account on the first visit, and loads nothing for a guest', async () => {
  const { network } = await openClient(PATH)
  await screen.findByText('登录后查看会员卡余额')
  // Only meaningful after the sign-in hint has appeared: before that, an empty list would prove
  // nothing.
  expect(network.calls.filter((call) => call.includes('/member/'))).toEqual([])

  await openCard('merchant01')
  expect(balance()).toBe('0.00')
  screen.getByText('普通会员', { selector: 'b' })
})

it('the member card page credits a top-up once it is paid, and only once after a lost reply', async () => {
  const { user, click, network, payThere, sent } = await openCard()
  await click('充值')
  const amount = screen.getByLabelText('充值金额（元）')
  await user.clear(amount)
  await click('确认充值')
  await screen.findByText('请填写充值金额')
  expect(sent('recharge')).toEqual([])

  await user.type(amount, '8.2')
  // An unpaid top-up has no ledger entry yet, so after the lost reply the page can only say that
  // it found nothing. Confirming again must still lead to one credit: 230.00 + 8.20 = 238.20,
  // where two would give 246.40.
  const restore = network.intercept('/api/v1/member/account/recharge', loseReply)
  await click('确认充值')
  await screen.findByText(/目前没有查到刚才的操作/)
  restore()
  await click('知道了')
  await click('确认充值')
  await payThere('paid')
  await screen.findByText('充值成功')
  await waitFor(() => expect(balance()).toBe('238.20'))
  await screen.findByText('+¥8.20')
})

it('the member card page shows a top-up as unpaid when the reply is empty', async () => {
  const { click, network } = await openCard()
  // An empty reply has no `payNo` either, but must not count as paid.
  network.intercept('/api/v1/member/account/recharge', async () => Response.json({ code: 0, data: null }))
  await click('充值')
  await click('确认充值')
  await screen.findByText(/还没有收到付款/)
  expect(screen.queryByText('充值成功')).toBeNull()
})

it('the member card page continues an unpaid top-up under its old number', async () => {
  const { click, payThere, service, network } = await openCard()
  await click('充值')
  await click('确认充值')
  // `Date` stays real, so moving the timers doesn't use up the time to pay. `shouldAdvanceTime`
  // keeps the faked timers running by themselves, which the waiting queries need.
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  const leaveUnpaid = async () => {
    await payThere('left')
    // Moves past the period in which the client resends the request, so that it gives up and
    // reports the top-up as unpaid.
    await network.advance(11)
    await screen.findByText(/还没有收到付款/)
    await click('知道了')
    await click('确认充值')
  }
  await leaveUnpaid()
  await leaveUnpaid()
  await payThere('paid')
  await screen.findByText('充值成功')
  expect(accountOf(service.world.tenant(1), 9)!.principalCent).toBe(30_000)
})

it('the member card page shows the result of a top-up after the next sign-in when the session had ended', async () => {
  const { click, payThere, network, router, auth, service } = await openCard()
  await click('充值')
  await click('确认充值')
  await waitFor(() => expect(location.assign).toHaveBeenCalled())
  // Without the refresh token, the client can't renew the session and has to show the sign-in
  // page. The interception below starts only once the visitor is sent to the payment page, so it
  // meets the repeated request, not the first one.
  localStorage.removeItem(storageKeys.refresh)
  const undo = network.intercept('/api/v1/member/account/recharge', async () =>
    Response.json({ code: 2000, msg: '登录已失效' }),
  )
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  await payThere('left')
  await network.advance(11)
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  undo()
  auth.persist(await signInTo(service, 'tourist01'))
  await router.push(PATH)
  await screen.findByText(/还没有收到付款/)
  await click('知道了')
})

it('the member card page takes no second payment for a top-up that was paid after its dialog was closed', async () => {
  const { click, payThere, service, network } = await openCard()
  const account = accountOf(service.world.tenant(1), 9)!
  await click('充值')
  await click('确认充值')
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  const payUrl = await payThere('left')
  await network.advance(11)
  await screen.findByText(/还没有收到付款/)
  await click('知道了')
  await click('取消')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // Pays on the old payment page while the client has no dialog open and no longer waits for the
  // result.
  await http.post(`${payUrl}?result=paid`)

  await click('充值')
  await waitFor(() => expect(balance()).toBe('330.00'))
  await click('确认充值')
  await screen.findByText(/上次的 ¥100.00 充值已到账，这次没有再扣款/)
  await click('知道了')
  // The confirmation only reported the earlier top-up: 20_000 + 10_000 = 30_000 cents. The next
  // one is a payment of its own and makes it 40_000.
  expect(account.principalCent).toBe(30_000)

  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await click('充值')
  await click('确认充值')
  await payThere('paid')
  await screen.findByText('充值成功')
  expect(account.principalCent).toBe(40_000)
})

it('the member card page starts a new top-up when the time to pay the last one is over', async () => {
  const { click, payThere, network } = await openCard()
  await click('充值')
  await click('确认充值')
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  await payThere('left')
  await network.advance(11)
  await screen.findByText(/还没有收到付款/)
  await click('知道了')
  // The limit goes by the date, which is why `Date` is faked here too. The next confirmation still
  // uses the old number and is refused; the one after that starts anew.
  vi.setSystemTime(Date.now() + 16 * 60_000)
  await click('确认充值')
  await screen.findByText('充值超时未支付，请重新充值')
  await click('确认充值')
  await payThere('paid')
  await screen.findByText('充值成功')
})

it('the member card page pays with card and third party together, and returns the deduction when the rest is not paid', async () => {
  const { user, click, payThere, network } = await openCard()
  await click('组合支付')
  const amount = screen.getByLabelText('应付金额（元）')
  await user.clear(amount)
  await click('确认支付')
  await screen.findByText('请填写支付金额')
  await user.type(amount, '250')
  await click('确认支付')
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  // The card gives 230.00 and the points 8.60, so 11.40 of the 250 is left for the third party.
  // The 238.60 is deducted at once and must come back if the rest stays unpaid.
  await payThere('left')
  await network.advance(11)
  await screen.findByText('组合支付未完成，会员扣款已退回')
  await click('知道了')
  await waitFor(() => expect(balance()).toBe('230.00'))

  await click('确认支付')
  await payThere('paid')
  await screen.findByText('组合支付成功（会员抵扣 ¥238.60）')
  await waitFor(() => expect(balance()).toBe('0.00'))
  await screen.findAllByText('-860分')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await click('组合支付')
  within(screen.getByRole('dialog')).getByText('860 分 / ¥8.60')
})

/** Pays 900 yuan with the 238.60 of the card. The service stops answering, and the visitor returns later. */
async function leavePaymentOpen(meanwhile: (page: string) => unknown = () => {}) {
  const card = await openCard()
  const { user, click, network, payThere, router } = card
  await click('组合支付')
  const amount = screen.getByLabelText('应付金额（元）')
  await user.clear(amount)
  await user.type(amount, '900')
  await click('确认支付')
  await waitFor(() => expect(location.assign).toHaveBeenCalled())
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  // Cut off before the visitor returns, so the repeated requests get no answer. With an unclear
  // result, the client neither rolls back nor removes its stored entry, which leaves the payment
  // to the next visit.
  const connect = network.disconnect('/api/v1/member/')
  const page = await payThere()
  await network.advance(11)
  await screen.findByText(/支付结果暂未确认/)
  await click('知道了')
  connect()
  // Has to finish before the page is opened again, because the check that starts there should find
  // the changed state.
  await meanwhile(page)
  await router.push('/ec/h5/mine')
  await router.push(PATH)
  return card
}

it('the member card page returns the deduction of an interrupted payment', async () => {
  const { click, network } = await leavePaymentOpen()
  // The ledger shows a deduction without a refund, so the check sends the payment again and waits.
  // When that time is over, the remaining 661.40 is still missing and the deduction is returned.
  await network.advance(11)
  await screen.findByText('组合支付未完成，会员扣款已退回')
  await click('知道了')
  await waitFor(() => expect(balance()).toBe('230.00'))
})

it('the member card page does not send an interrupted payment again once its deduction was returned', async () => {
  const { sent } = await leavePaymentOpen(async () => {
    const [payment] = JSON.parse(localStorage.getItem('ec_member_payments')!)
    await memberAccountApi.rollback({ userId: 9, bizNo: payment.bizNo })
  })
  await waitFor(() => expect(localStorage.getItem('ec_member_payments')).toBe('[]'))
  // The refund in the ledger ends the check. The rollback must stay the last request, since no
  // payment may follow it.
  expect(sent('/member/account/pay').at(-1)).toContain('rollback')
})

it('the member card page finds an interrupted payment that was paid meanwhile, and deducts nothing twice', async () => {
  const { service } = await leavePaymentOpen((page) => http.post(`${page}?result=paid`))
  await screen.findByText('组合支付成功（会员抵扣 ¥238.60）')
  // Selects this payment by its number, "AP" and the 13 digits of `Date.now()`. Resending must add
  // no second deduction, and a paid sum no refund.
  const entries = memberLedger(service.world.tenant(1)).where(({ bizNo }) => /^AP\d{13}$/.test(bizNo))
  expect(entries.map(({ bizType }) => bizType)).toEqual(['CONSUME', 'POINTS_USE'])
})

/** The state after a reload: the service has the payment, and the client only its stored entry. */
async function payBeforeReload(as: string) {
  // Pays through the API, so the page itself knows nothing of it. The wish must equal what the
  // untouched dialog asks for, 88.00 with points, or the stored number would not be found.
  const card = await openCard(as)
  const wish = { userId: card.auth.userId!, amountCent: 8800, usePoint: true }
  const payment = { wish, bizNo: 'AP1790000000000' }
  const { payUrl } = await memberAccountApi.pay({ ...wish, bizNo: payment.bizNo })
  storeStartedPayment(payment)
  return { ...card, payment, payUrl }
}

it('the member card page takes a sum once when the page was reloaded before the reply arrived', async () => {
  const { click, service } = await payBeforeReload('tourist01')
  await click('组合支付')
  await click('确认支付')
  await screen.findByText(/^¥88.00 已支付。上次没有答复的是同一笔，没有重复扣款/)
  await click('知道了')
  // The principal pays 58.00 of the 88.00: 20_000 - 5_800 = 14_200 cents. A second deduction would
  // lower it further.
  expect(accountOf(service.world.tenant(1), 9)!.principalCent).toBe(14_200)
})

it('the member card page counts null amounts of a payment as 0', async () => {
  const { click, network, payment, router } = await payBeforeReload('tourist01')
  // The service handles the request as usual, and only the amounts in its reply are blanked. A
  // null rest counts as 0, so the deduction is 88.00 - 0.
  network.intercept('/api/v1/member/account/pay', async (pass) => {
    const { data } = await (await pass()).json()
    const noRest = { giftCent: null, pointUsed: null, pointDeductCent: null, thirdPartyCent: null }
    return Response.json({ code: 0, data: { ...data, ...noRest } })
  })
  storeStartedPayment({ ...payment, screen: PATH })
  await router.push('/ec/h5/mine')
  await router.push(PATH)
  await screen.findByText('组合支付成功（会员抵扣 ¥88.00）')

  await click('组合支付')
  await click('确认支付')
  await screen.findByText('支付成功，第三方需付 ¥0.00')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await click('组合支付')
  within(screen.getByRole('dialog')).getByText('0 分 / ¥0.00')
})

it('the member card page takes a sum once when the service books it only after the reload', async () => {
  const { auth, router, click, network, service } = await openCard('tourist01')
  const payment = {
    wish: { userId: auth.userId!, amountCent: 8800, usePoint: true },
    bizNo: 'AP1790000000000',
  }
  storeStartedPayment(payment)
  await router.push('/ec/h5/mine')
  await router.push(PATH)
  // The check must end before the booking. It finds no ledger entry and keeps the number, which
  // the confirmation then reuses.
  await network.answered()
  await memberAccountApi.pay({ ...payment.wish, bizNo: payment.bizNo })
  await click('组合支付')
  await click('确认支付')
  await screen.findByText(/没有重复扣款/)
  await click('知道了')
  expect(accountOf(service.world.tenant(1), 9)!.principalCent).toBe(14_200)
})

it('the member card page shows the result of a payment with an empty card, which has no entry in the ledger', async () => {
  const { payment, payUrl, router } = await payBeforeReload('merchant01')
  // With no ledger entry, only the stored sign that the visitor had left for the payment page
  // makes the check ask for the result. Storing the payment again must not erase it.
  storeStartedPayment({ ...payment, screen: PATH })
  storeStartedPayment(payment) // Asking for the result stores it again, without the screen.
  await http.post(`${payUrl}?result=paid`)
  await router.push('/ec/h5/mine')
  await router.push(PATH)
  await screen.findByText('组合支付成功（会员抵扣 ¥0.00）')
})

it.each([
  ['shows that an old payment was paid', 'paid', '组合支付成功（会员抵扣 ¥0.00）'],
  ['shows nothing about an old payment that was not paid', 'left', undefined],
])('the member card page %s', async (_what, result, text) => {
  silenceLog('error') // The service may refuse an old number.
  const { payment, payUrl, router, network } = await payBeforeReload('merchant01')
  storeStartedPayment({ ...payment, screen: PATH })
  await http.post(`${payUrl}?result=${result}`)
  // Past the limit, the check asks just once and doesn't wait, so the timers can stay real.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 16 * 60_000 })
  onTestFinished(() => void vi.useRealTimers())
  await router.push('/ec/h5/mine')
  await router.push(PATH)
  if (text) await screen.findByText(text)
  await waitFor(() => expect(startedPaymentNumberOf(payment.wish)).toBeUndefined())
  // A missing toast proves something only after the replies have arrived.
  await network.answered()
  if (!text) expect(document.querySelector('.toast')).toBeNull()
})

it('the member card page does not roll back a payment that the visitor continues during the check', async () => {
  const { payment, router, click, payThere, sent, network } = await payBeforeReload('merchant01')
  storeStartedPayment({ ...payment, screen: PATH })
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  await router.push('/ec/h5/mine')
  await router.push(PATH)
  await screen.findByText('正在确认支付结果，请稍候')
  await click('组合支付')
  await click('确认支付')
  await waitFor(() => expect(location.assign).toHaveBeenCalled())
  // Lets the check run out of time while the visitor is on the payment page. It must drop its
  // unpaid result, because the same number is under way again.
  await network.advance(11)
  expect(sent('rollback')).toEqual([])
  await payThere('paid')
  await screen.findByText('组合支付成功（会员抵扣 ¥0.00）')
})

it('the member card page shows that the deduction was returned when only the replies to the rollback were lost', async () => {
  const { click, network, payThere } = await openCard()
  await click('组合支付')
  const amount = screen.getByLabelText<HTMLInputElement>('应付金额（元）')
  fireEvent.input(amount, { target: { value: '900' } })
  await click('确认支付')
  await waitFor(() => expect(location.assign).toHaveBeenCalled())
  // The deduction is returned, but the client doesn't hear of it and has to find the refund in the
  // ledger.
  network.intercept('/api/v1/member/account/pay/rollback', loseReply)
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  await payThere('left')
  await network.advance(11)
  await screen.findByText('组合支付未完成，会员扣款已退回')
})

it.each([
  ['in the same dialog', [], '查询结果'],
  ['in a new dialog', ['取消', '组合支付'], '确认支付'],
])('the member card page pays no other sum after a lost reply, %s', async (_where, clicks, submitText) => {
  const { click, network } = await openCard()
  const enterAmount = (sum: string) =>
    fireEvent.input(screen.getByLabelText('应付金额（元）'), { target: { value: sum } })
  await click('组合支付')
  enterAmount('300')
  // The ledger is cut off too, so the client can't tell whether the 300 was booked.
  const reconnect = loseReplyAndRecord(network, '/api/v1/member/account/pay', '/api/v1/member/account/ledger')
  await click('确认支付')
  await click('知道了')
  reconnect()
  for (const name of clicks) await click(name)
  enterAmount('61.4') // The rest of the first sum: 300 less the 238.60 of the card.
  // The 61.40 is not sent. The client finds the first payment instead, and returns its 238.60
  // rather than opening a payment page for a sum that the visitor has changed.
  await click(submitText)
  await screen.findByText(/修改后的内容没有提交/)
  await click('知道了')
  await screen.findByText('组合支付未完成，会员扣款已退回')
  expect(location.assign).not.toHaveBeenCalled()
  await waitFor(() => expect(balance()).toBe('230.00'))
})

it('the member card page freezes the balance of a lost card after a confirmation, and unfreezes it again', async () => {
  const { click } = await openCard()
  await click('挂失')
  await screen.findByText('挂失后账户余额将被冻结，确定继续吗？')
  await click('确定')
  await screen.findByText('已挂失，余额已冻结')
  // A frozen card shows 0.00 but keeps its money, as the 230.00 after unfreezing proves.
  expect(balance()).toBe('0.00')
  await click('解除挂失')
  await click('确定')
  await screen.findByText('已解除挂失')
  expect(balance()).toBe('230.00')
})
