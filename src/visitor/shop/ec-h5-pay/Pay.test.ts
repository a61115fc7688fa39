/*
 * Takes the cashier through payments by member account, by payment page and by both combined,
 * including those that are interrupted. A combined payment deducts from the member account first
 * and sends the visitor to the payment page for the rest. If the rest is not paid, the deduction
 * has to be returned, even when the visitor has left the page or the session has ended. The tests
 * therefore watch the notices, the requests and the current page together. Those that wait for an
 * unfinished payment replace the timers, but only after the cashier is open.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { openClient, screen, signInTo, waitFor } from '#testing'
import { paymentPage } from '#testing/paymentPage'
import { ecOrderApi } from '@/core/api/ec/orders'
import { storageKeys } from '@/core/lib/storage'
import { storeStartedPayment } from '@/visitor/shared/payments/startedPayments'

const DRIED_FISH = 1

/**
 * With one piece the tests can pay from the member account alone, while three pieces exceed it and
 * lead to a combined payment.
 */
async function openCashier(quantity: number) {
  const payThere = paymentPage()
  const client = await openClient('/ec/h5/orders', { as: 'tourist01' })
  const cartItems = [{ productId: DRIED_FISH, quantity }]
  const { orderNo } = await ecOrderApi.create({ cartItems, productType: 'PHYSICAL' })
  await client.router.push(`/ec/h5/pay/${orderNo}`)
  await screen.findByText('选择支付方式')
  const { path } = client.router.currentRoute.value
  return {
    ...client,
    payThere,
    confirm: () => client.user.click(screen.getByText('确认支付')),
    // Only the first match is replaced, so /ec/h5/pay/ becomes /ec/h5/order/ and the order number
    // stays as it is.
    orderPageOpens: () =>
      waitFor(() => expect(client.router.currentRoute.value.path).toBe(path.replace('pay', 'order'))),
  }
}

describe('the cashier', () => {
  it('pays from the member account once when its button is clicked twice', async () => {
    const { network, orderPageOpens } = await openCashier(1)
    const button = screen.getByText('确认支付')
    // Two direct clicks in a row leave the page no time to draw the button as disabled. Awaited
    // clicks would, and would not test the protection against a second payment.
    button.click()
    button.click()
    await screen.findByText('会员余额支付成功')
    await orderPageOpens()
    await screen.findByText('会员余额（一户三账）')
    expect(network.calls.filter((call) => call === 'POST /api/v1/ec/pay/member')).toHaveLength(1)
  })

  it('is disabled while the order page loads, and enabled again if that fails', async () => {
    const { router, confirm, orderPageOpens } = await openCashier(1)
    let cancelNavigation = () => {}
    // Lets other pages through and keeps the way to the order page pending. Resolving with false
    // makes the router cancel the navigation.
    const undo = router.beforeEach(
      ({ name }) =>
        name !== 'ec-h5-order-detail' ||
        new Promise<false>((resolve) => (cancelNavigation = () => resolve(false))),
    )
    await confirm()
    await screen.findByText('会员余额支付成功')
    expect(screen.getByText<HTMLButtonElement>('支付中…').disabled).toBe(true)

    // The guard goes first, so that only the pending navigation fails and the next one succeeds.
    undo()
    cancelNavigation()
    await screen.findByText('确认支付')
    // The order is already paid at this point, so the second click only has to lead to the order
    // page.
    await confirm()
    await orderPageOpens()
  })

  it('deducts points, and opens the payment page for the rest', async () => {
    const { user, confirm, payThere, orderPageOpens } = await openCashier(3)
    await screen.findByText('¥34.00', { selector: 'b' })
    await user.click(screen.getByRole('switch'))
    // The points lower the rest by 8.60, from 34.00 to 25.40. Together with the 238.60 from the
    // member account that makes 264.00.
    await screen.findByText('¥25.40', { selector: 'b' })
    screen.getByText('¥238.60')

    await confirm()
    expect(screen.getByText<HTMLButtonElement>('支付中…').disabled).toBe(true)
    await payThere('paid')
    await screen.findByText('组合支付成功（会员抵扣 ¥238.60）')
    await orderPageOpens()
  })

  it('counts null amounts of the deduction as 0', async () => {
    const { user, network, router } = await openCashier(1)
    const orderNo = router.currentRoute.value.params.orderNo
    // Only the principal has a value. The page has to show 6800 cents as ¥68.00 although the gift
    // amount is null.
    const plan = {
      memberOpened: true,
      amountCent: 6800,
      principalCent: 6800,
      giftCent: null,
      thirdPartyCent: null,
    }
    network.intercept(`/api/v1/ec/order/${orderNo}/member-pay-preview`, async () =>
      Response.json({ code: 0, data: plan }),
    )
    await user.click(await screen.findByRole('switch'))
    await network.answered()
    expect(screen.getByText('会员实际抵扣').nextElementSibling!.textContent).toBe('¥68.00')
  })

  it('shows that the deduction was returned, with the hotline, until the visitor confirms it', async () => {
    const { user, confirm, payThere, orderPageOpens, network } = await openCashier(3)
    await confirm()
    // Replaces the clock only now, after the cashier has loaded. The replaced timers still move
    // along with real time, because the searches for texts wait with timers too.
    vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
    onTestFinished(() => void vi.useRealTimers())
    await payThere('left')
    // Moves the time on until the unfinished payment is given up, which starts the return of the
    // deduction.
    await network.advance(11)

    await screen.findByText('组合支付未完成，会员扣款已退回')
    // A notice that closes by itself would be gone after this minute. This one has to wait for its
    // button, since it concerns the visitor's money.
    await vi.advanceTimersByTimeAsync(60_000)
    expect(screen.getByRole('link', { name: /^客服电话/ }).getAttribute('href')).toMatch(/^tel:\d/)
    await user.click(screen.getByRole('button', { name: '知道了' }))
    await orderPageOpens()
  })

  it('returns the deduction after the next sign-in if the session has ended, and shows notices only to the payer', async () => {
    const { user, confirm, payThere, router, auth, service, network } = await openCashier(3)
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    onTestFinished(() => log.mockRestore())
    const { path } = router.currentRoute.value
    await confirm()
    // Without the refresh token the session can't be renewed, so the refusal of the rollback leads
    // to the login page.
    localStorage.removeItem(storageKeys.refresh)
    const undo = network.intercept('/api/v1/ec/pay/member/rollback', async () =>
      Response.json({ code: 2000, message: '登录已失效' }),
    )
    vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
    onTestFinished(() => void vi.useRealTimers())
    await payThere('left')
    await network.advance(11)
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
    await screen.findByLabelText('手机号') // A login page that opens only now would lead to the home page.
    await vi.advanceTimersByTimeAsync(1000) // The notice has to skip this page before the next one opens.
    // Lets the rollback through again before anyone signs in.
    undo()

    // Another visitor signs in on the same device. The unfinished payment is still stored, but its
    // notice must not appear on the pages visited here.
    auth.persist(await signInTo(service, 'leader01'))
    for (const page of ['/ec/h5/more-modules', '/ec/h5/orders']) {
      await router.push(page)
      await network.answered()
      await vi.advanceTimersByTimeAsync(1000)
      expect(screen.queryByRole('dialog')).toBeNull()
    }

    auth.persist(await signInTo(service, 'tourist01'))
    await router.push('/ec/h5/mine')
    // The payer first learns only that the result is open. The deduction is settled after the
    // return to the cashier below.
    await screen.findByText(/^支付结果暂未确认/)
    await user.click(screen.getByRole('button', { name: '知道了' }))
    await router.push(path)
    await network.advance(11)
    await screen.findByText('组合支付未完成，会员扣款已退回')
    await user.click(screen.getByRole('button', { name: '知道了' }))
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  })

  it('does not replace another page with the payment page, and returns the deduction', async () => {
    const { network, router, confirm } = await openCashier(3)
    // The payment page opens through location.assign, so a call would mean that the current page
    // was replaced.
    const assign = vi.mocked(location.assign)
    let reply = () => {}
    const stopDelaying = network.intercept('/api/v1/ec/pay/member', async (forward) => {
      // The service has made the deduction before the reply is held back. When the visitor leaves,
      // there is already something to return.
      const response = await forward()
      await new Promise<void>((resolve) => (reply = resolve))
      return response
    })
    await confirm()
    await network.answered()
    await router.push('/ec/h5/transit')
    // The path of the rollback begins with the intercepted one, so the delay has to end before the
    // reply triggers that request.
    stopDelaying()
    reply()
    await screen.findByText('组合支付未完成，会员扣款已退回')
    expect(assign).not.toHaveBeenCalled()
    expect(router.currentRoute.value.path).toBe('/ec/h5/transit')
  })

  it('keeps the chosen method after a refusal', async () => {
    const { user, network, confirm } = await openCashier(1)
    const undo = network.intercept('/api/v1/ec/pay/create', async () =>
      Response.json({ code: 1001, message: '支付通道繁忙' }),
    )
    await user.click(screen.getByText('微信支付'))
    await confirm()
    await screen.findByText('支付通道繁忙')
    undo()
    // Waits until the page is at rest, so that a choice reset by late loading would be noticed.
    await waitFor(() => expect(document.querySelector('[aria-busy="true"]')).toBeNull())
    expect(screen.getByRole<HTMLInputElement>('radio', { name: /微信支付/ }).checked).toBe(true)
  })

  it('keeps the method of an interrupted payment instead of choosing the member account', async () => {
    const { router, user, network } = await openCashier(1)
    const { path, params } = router.currentRoute.value
    // Leaves the cashier before the payment is stored, so that it finds the payment when it opens
    // again.
    await router.push('/ec/h5/orders')
    const wish = { userId: 9, method: 'ALIPAY' }
    // Stores a payment as if the visitor had started it and never come back. The user id belongs
    // to the signed-in visitor, since a payment counts only for its payer.
    storeStartedPayment({ wish, bizNo: String(params.orderNo) })
    vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
    onTestFinished(() => void vi.useRealTimers())
    await router.push(path)
    await screen.findByText('会员账户')
    await network.advance(11)
    await screen.findByText('支付未完成，请重试')
    await user.click(screen.getByRole('button', { name: '知道了' }))
    // The earlier method wins over the member account, which a newly opened cashier selects.
    expect(screen.getByRole<HTMLInputElement>('radio', { name: /支付宝/ }).checked).toBe(true)
  })

  it('keeps the member account selected when its figures fail to load', async () => {
    const { user, network, router } = await openCashier(1)
    const { orderNo } = router.currentRoute.value.params
    // Cut after the first load, so that only the new figures requested by the switch are missing.
    network.disconnect(`/api/v1/ec/order/${String(orderNo)}/member-pay-preview`)
    await user.click(screen.getByRole('switch'))
    await screen.findByText(/^尚未开通会员储值账户/)
    expect(screen.getByRole<HTMLInputElement>('radio', { name: /会员余额/ }).checked).toBe(true)
  })

  it('shows the result on another page that the visitor has opened meanwhile, and does not leave that page', async () => {
    const { router, user, confirm, payThere, network } = await openCashier(1)
    await user.click(screen.getByText('微信支付'))
    await confirm()
    await payThere('late')
    // Leaves before the result is known. It has to appear here as a message, without a jump to the
    // order page.
    await router.push('/ec/h5/orders')
    await screen.findByText('支付成功')
    await network.answered()
    expect(router.currentRoute.value.path).toBe('/ec/h5/orders')
  })

  it('opens the order page when the order is already paid', async () => {
    const { network, router, orderPageOpens } = await openCashier(1)
    const { path } = router.currentRoute.value
    await router.push('/ec/h5/orders')
    // Pays through the API while the cashier is closed.
    await ecOrderApi.payByMember({ orderNo: path.split('/').pop()! })
    await router.push(path)
    await orderPageOpens()
    // The one call is the payment made by the test itself. The cashier must not add another for an
    // order that is already paid.
    expect(network.calls.filter((call) => call.includes('/pay/'))).toHaveLength(1)
  })

  it('opens the order page when the service refuses because the order was paid meanwhile', async () => {
    const { router, confirm, orderPageOpens } = await openCashier(1)
    // The open page still takes the order for unpaid, so only the refusal of the next attempt can
    // tell it otherwise.
    await ecOrderApi.payByMember({ orderNo: String(router.currentRoute.value.params.orderNo) })
    await confirm()
    await orderPageOpens()
  })

  it('stays open when the service refuses the payment', async () => {
    const { network, confirm, router } = await openCashier(1)
    network.intercept('/api/v1/ec/pay/member', async () =>
      Response.json({ code: 1001, message: '会员账户已挂失' }),
    )
    // Here the order remains unpaid after the refusal, so the visitor must be able to try again or
    // choose another method.
    await confirm()
    await screen.findByText('会员账户已挂失')
    expect(router.currentRoute.value.name).toBe('ec-h5-pay')
    screen.getByText('确认支付')
  })

  it('asks a guest to sign in instead of showing the order as missing', async () => {
    // The order number doesn't exist either, but a guest must not be told so before signing in.
    await openClient('/ec/h5/pay/EC404')
    await screen.findByRole('button', { name: '去登录' })
    expect(screen.queryByText('订单不存在')).toBeNull()
  })

  it('distinguishes a missing order from a lost connection', async () => {
    const { network, router, user } = await openClient('/ec/h5/pay/EC404', { as: 'tourist01' })
    // The selector picks the text in the page itself and not a passing message with the same
    // words.
    await screen.findByText('订单不存在', { selector: '.empty p' })
    expect(screen.queryByText('确认支付')).toBeNull()

    const reconnect = network.disconnect('/api/v1/ec/order')
    // Another order number makes the cashier load again. With the connection cut, it can't know
    // whether the order exists, so it offers a retry.
    await router.push('/ec/h5/pay/EC405')
    const retry = await screen.findByText('重新加载')
    expect(screen.queryByText('订单不存在', { selector: '.empty p' })).toBeNull()
    reconnect()
    await user.click(retry)
    await screen.findByText('订单不存在', { selector: '.empty p' })
  })
})
