/*
 * Drives the cashier's payment functions against a demo service on a connected test network, with
 * a fake clock, and checks the text, the next screen and the money left in the member account.
 * Before each test a visitor signs in and creates an order that costs more than the account holds,
 * so a member payment needs a third party for the rest. `pay` plays the trip to the payment page
 * and back, while `endOf` moves the clock until the payment is no longer under way. Tests of a
 * closed client load the module again and go on from the stored entry.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { connect, silenceLog, passwordOf, screen, signInTo, waitFor } from '#testing'
import { createDemoService } from '#demo/index'
import { ecOrderApi } from '@/core/api/ec/orders'
import { http } from '@/core/http'
import { storageKeys } from '@/core/lib/storage'
import type { EcPayMethod } from '@/core/records/ec/orders'
import {
  findLastStartedPayment,
  isOnPaymentPage,
  isUnderWay,
} from '@/visitor/shared/payments/startedPayments'
import { finishInterruptedPayment, payOrder } from './payment'

const VISITOR = 9
/**
 * The balance before any payment, in cents. The order costs 26,400, so a member payment deducts
 * all 23,000 and leaves 3,400 to the third party. The same sum is the "¥230.00" in the expected
 * texts, and it must be back in full after a rollback.
 */
const MEMBER_CENTS = 23_000
const DRIED_FISH = 1

let service: ReturnType<typeof createDemoService>
let network: ReturnType<typeof connect>
let orderNo: string

beforeEach(async () => {
  // `setImmediate` is not in this list and stays real, because `endOf` needs it to let pending
  // work go on between two steps of the fake clock.
  vi.useFakeTimers({
    toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout'],
    now: new Date('2027-03-09T09:00:00'),
  })
  service = createDemoService({ password: passwordOf })
  network = connect(service)
  localStorage.setItem(storageKeys.access, (await signInTo(service, 'tourist01')).token)
  // 264 yuan: more than the member account holds.
  const cartItems = [{ productId: DRIED_FISH, quantity: 3 }]
  orderNo = (await ecOrderApi.create({ cartItems, productType: 'PHYSICAL' })).orderNo
  // Vitest runs a function that `beforeEach` returns after the test, so the real clock comes back
  // even when a test fails.
  return () => void vi.useRealTimers()
})

const isPageOpen = () => true

/** Advances the fake clock until the payment has ended. */
async function endOf<End>(payment: Promise<End>): Promise<End> {
  // The loop reads the shared `orderNo` in each round, so a test that pays another order must
  // assign it before it calls `pay`. A wait of ten seconds takes about 200 rounds of 50 ms.
  while (isUnderWay(orderNo)) {
    // Gives replies a real turn of the event loop first. Otherwise the fake clock could run ahead
    // of them and end a wait too early.
    await new Promise(setImmediate)
    await vi.advanceTimersByTimeAsync(50)
  }
  return payment
}

/** Pays the order, and waits for the result. */
async function pay(method: EcPayMethod, onPage: (page: string) => unknown = () => {}) {
  // The test's own step is awaited before the return to the client is announced, so whatever it
  // awaits on the page has happened by the time the client looks for the result.
  const opened = vi.spyOn(location, 'assign').mockImplementation(async (page) => {
    await onPage(String(page))
    // A browser sends `pageshow` with `persisted` set when it brings a page back from its
    // back/forward cache. A plain `Event` lacks that property, so it is added by hand.
    window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }))
  })
  onTestFinished(() => opened.mockRestore())
  return endOf(payOrder(orderNo, { userId: VISITOR, method, usePoint: false, isPageOpen }))
}
const visitorChooses = (result: string) => (page: string) => http.post(`${page}?result=${result}`)
/** Loads the module again, as a restart of the client does. */
function restartClient() {
  // Fresh modules lose what was held in memory, while `localStorage` keeps its entries. The
  // `isUnderWay` imported above still belongs to the old modules, so `endOf` can't follow a
  // payment of the new ones, and those tests advance the network's clock instead.
  vi.resetModules()
  return import('./payment')
}
/** The member account's balance, which the service shows for any unpaid order. */
async function memberCents() {
  // The tested order may be paid or cancelled by now, so the preview gets a new order. That one is
  // never paid and takes nothing from the balance.
  const cartItems = [{ productId: DRIED_FISH, quantity: 1 }]
  const other = await ecOrderApi.create({ cartItems, productType: 'PHYSICAL' })
  return (await ecOrderApi.memberPayPreview(other.orderNo, false)).availableCent
}

describe('a payment', () => {
  // The last column differs between the two unpaid cases. Without a deduction the cashier stays
  // for another try, but after a returned deduction the order's page opens.
  it.each<[EcPayMethod, string, string, boolean]>([
    ['WECHAT', 'paid', '支付成功', true],
    ['WECHAT', 'late', '支付成功', true],
    ['ALIPAY', 'left', '支付未完成，请重试', false],
    ['MEMBER_BALANCE', 'paid', '组合支付成功（会员抵扣 ¥230.00）', true],
    ['MEMBER_BALANCE', 'late', '组合支付成功（会员抵扣 ¥230.00）', true],
    ['MEMBER_BALANCE', 'left', '组合支付未完成，会员扣款已退回', true],
  ])('by %s with the result "%s" ends with "%s"', async (method, result, text, opensOrder) => {
    expect(await pay(method, visitorChooses(result))).toMatchObject({ text, opensOrder })
    expect((await ecOrderApi.detail(orderNo)).payStatus).toBe(result === 'left' ? 0 : 1)
    if (result === 'left') expect(await memberCents()).toBe(MEMBER_CENTS)
  })

  // Both methods reach the same text by different ways. "WECHAT" has no deduction, so
  // `finishPayment` reports the cancelled order itself, while "MEMBER_BALANCE" first goes through
  // `returnDeduction` and reports it only once the rollback has succeeded.
  it.each<EcPayMethod>(['WECHAT', 'MEMBER_BALANCE'])(
    'by %s for an order that was cancelled meanwhile is refunded, and the visitor is not asked to pay again',
    async (method) => {
      const end = await pay(method, async (page) => {
        await ecOrderApi.cancel(orderNo)
        await visitorChooses('paid')(page)
      })
      expect(end).toEqual({ text: '订单已取消。如果已经付款，款项会原路退回。', opensOrder: true })
      expect(await memberCents()).toBe(MEMBER_CENTS)
    },
  )

  it('tells the visitor when the service refuses to return the deduction', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    // A refusal is a definite answer, and the deducted sum is known from the earlier reply, so the
    // text can name the ¥230.00 that are still missing.
    network.intercept('/api/v1/ec/pay/member/rollback', async () =>
      Response.json({ code: 1001, message: '账户繁忙' }),
    )
    const { text } = await pay('MEMBER_BALANCE', visitorChooses('left'))
    expect(text).toBe('组合支付未完成，会员扣款 ¥230.00 未能退回，请联系客服处理')
    expect(log).toHaveBeenCalledWith('会员扣款回退失败', expect.anything())
    log.mockRestore()
  })

  it('is unclear, not failed, when the replies to the rollback are lost', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    // Each rollback reaches the service and only its reply fails. The money is therefore back, as
    // the balance shows, but the client can't know it and must not claim a failure.
    network.intercept('/api/v1/ec/pay/member/rollback', async (pass) => {
      await pass()
      throw new TypeError('the reply got lost')
    })
    expect((await pay('MEMBER_BALANCE', visitorChooses('left'))).text).toContain('暂未确认')
    expect(await memberCents()).toBe(MEMBER_CENTS)
    log.mockRestore()
  })

  it('returns the deduction the next time when the session had ended', async () => {
    const log = silenceLog('error')
    // Unlike the refusal with code 1001, an ended session says nothing about the deduction. The
    // result is unclear, so `runToEnd` keeps the stored entry, which the second attempt below
    // needs.
    const reconnect = network.intercept('/api/v1/ec/pay/member/rollback', async () =>
      Response.json({ code: 2001, msg: '登录已失效' }),
    )
    expect((await pay('MEMBER_BALANCE', visitorChooses('left'))).text).toContain('暂未确认')
    expect(log).toHaveBeenCalledWith('会员扣款回退失败', expect.anything())
    reconnect()
    // The rollback can succeed only with a new token, so the sign-in has to come before the
    // payment is finished.
    localStorage.setItem(storageKeys.access, (await signInTo(service, 'tourist01')).token)
    const { text } = await endOf(finishInterruptedPayment(orderNo, VISITOR)!)
    expect(text).toBe('组合支付未完成，会员扣款已退回')
    expect(await memberCents()).toBe(MEMBER_CENTS)
  })

  it('sends the rollback again when its first reply is lost', async () => {
    let tries = 0
    network.intercept('/api/v1/ec/pay/member/rollback', async (pass) => {
      const reply = await pass()
      // `tries` is 0 at the first reply, which is dropped, and 1 at the second, which arrives. The
      // service has then handled two rollbacks, and the balance check proves that the sum was
      // returned only once.
      if (!tries++) throw new TypeError('the reply got lost')
      return reply
    })
    const { text } = await pay('MEMBER_BALANCE', visitorChooses('left'))
    expect(text).toBe('组合支付未完成，会员扣款已退回')
    expect(await memberCents()).toBe(MEMBER_CENTS)
  })

  it('is unclear after ten seconds when the service does not answer', async () => {
    let leftAt = 0
    const { text } = await pay('WECHAT', () => {
      leftAt = Date.now()
      // The promise never settles, so only the client's own time limit can end the wait. The limit
      // is measured from here, with one second of tolerance for the steps of the clock.
      network.intercept('/api/v1/ec/order/', () => new Promise(() => {}))
    })
    expect(text).toContain('先不要重复支付')
    expect(Date.now() - leftAt).toBeLessThan(11_000)
  })

  it('waits while a payment app covers the client', async () => {
    const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
    onTestFinished(() => hidden.mockRestore())
    const { text } = await pay('MEMBER_BALANCE', (page) => {
      // The callback returns at once and the money arrives 30 seconds later, well past the ten
      // seconds after which a visible client gives up. The test passes only if that limit doesn't
      // run out while the document is hidden.
      setTimeout(() => void visitorChooses('paid')(page), 30_000)
    })
    expect(text).toBe('组合支付成功（会员抵扣 ¥230.00）')
  })

  it('from the member account waits for a slow service', async () => {
    network.intercept('/api/v1/ec/pay/member', async (pass) => {
      // Twenty seconds are longer than the wait for a result, which shows that sending the member
      // payment isn't bound by that limit.
      await new Promise((resolve) => setTimeout(resolve, 20_000))
      return pass()
    })
    await ecOrderApi.cancel(orderNo)
    const cartItems = [{ productId: DRIED_FISH, quantity: 1 }]
    // One piece costs 8,800 cents, which the account covers alone, so no payment page opens. The
    // shared variable is replaced because `pay` and `endOf` both read it.
    orderNo = (await ecOrderApi.create({ cartItems, productType: 'PHYSICAL' })).orderNo
    expect((await pay('MEMBER_BALANCE')).text).toBe('会员余额支付成功')
  })

  it('from the member account is unclear when the service never answers', async () => {
    const log = silenceLog('error')
    // The path also covers the rollback below it, so neither the deduction nor its return is ever
    // confirmed. With an unknown sum and no answer, the outcome has to be unclear.
    network.intercept('/api/v1/ec/pay/member', () => new Promise(() => {}))
    expect((await pay('MEMBER_BALANCE')).text).toContain('先不要重复支付')
    expect(log).toHaveBeenCalledWith('会员扣款回退失败', expect.anything())
  })

  it('is paid when the money arrives just before the rollback', async () => {
    // The visitor comes back without a choice, the wait ends unpaid, and the money arrives while
    // the rollback is on its way. `returnDeduction` then has to find the order paid instead of
    // reporting a returned deduction.
    network.intercept('/api/v1/ec/pay/member/rollback', async (pass) => {
      await visitorChooses('paid')(page)
      return pass()
    })
    let page = ''
    const { text } = await pay('MEMBER_BALANCE', (shown) => (page = shown))
    expect(text).toBe('组合支付成功（会员抵扣 ¥230.00）')
  })

  it.each<EcPayMethod>(['WECHAT', 'MEMBER_BALANCE'])(
    'by %s with an unclear result opens the order, returns no money, and is checked again the next time',
    async (method) => {
      let reconnect = () => {}
      const end = await pay(method, async (page) => {
        await visitorChooses('paid')(page)
        // The connection breaks after the payment but before the client can read the order's
        // status. Nothing shows then that the order is unpaid, so no rollback may be sent.
        reconnect = network.disconnect()
      })
      expect(end).toMatchObject({ text: expect.stringContaining('先不要重复支付'), opensOrder: true })
      expect(network.calls.join()).not.toContain('rollback')
      reconnect()
      expect(await finishInterruptedPayment(orderNo, VISITOR)).toMatchObject({ paid: true })
    },
  )

  it('returns a deduction whose reply was lost', async () => {
    network.intercept('/api/v1/ec/pay/member', async (pass) => {
      await pass()
      throw new TypeError('connection lost')
    })
    // The handler above would also catch the rollback, whose path begins the same way, so the
    // rollback gets its own that lets the reply through. As the sum never arrived, the expected
    // text names none.
    network.intercept('/api/v1/ec/pay/member/rollback', (pass) => pass())
    expect(await pay('MEMBER_BALANCE')).toMatchObject({
      text: '支付未完成，会员账户如有扣款，已经退回，请重试',
      opensOrder: false,
    })
    expect(await memberCents()).toBe(MEMBER_CENTS)
  })

  it('is finished only once when the cashier is opened again meanwhile', async () => {
    const second = vi.fn()
    await pay('MEMBER_BALANCE', () => second(finishInterruptedPayment(orderNo, VISITOR)))
    // One call with `undefined` proves that the page was opened once and that the second cashier
    // started nothing, because `finishInterruptedPayment` steps back while the order is under way.
    expect(second.mock.calls).toEqual([[undefined]])
  })

  it('opens no payment page whose address is a script', async () => {
    network.intercept('/api/v1/ec/pay/create', async () =>
      Response.json({ code: 0, data: { payNo: '1', payUrl: 'javascript:alert(1)' } }),
    )
    const opened = vi.fn()
    expect((await pay('WECHAT', opened)).opensOrder).toBe(false)
    expect(opened).not.toHaveBeenCalled()
  })

  it.each<[EcPayMethod, string, string]>([
    ['WECHAT', 'paid', '支付成功'],
    ['ALIPAY', 'left', '支付未完成，请重试'],
    ['MEMBER_BALANCE', 'paid', '组合支付成功（会员抵扣 ¥230.00）'],
    ['MEMBER_BALANCE', 'left', '组合支付未完成，会员扣款已退回'],
  ])(
    'by %s with the result "%s" ends with "%s" when the client was closed and opened again',
    async (method, result, text) => {
      const opened = vi.spyOn(location, 'assign').mockReturnValue()
      onTestFinished(() => opened.mockRestore())
      // Not awaited, because `assign` does nothing here and no `pageshow` follows. The payment
      // stays at the payment page, as it does when the client is closed there.
      void payOrder(orderNo, { userId: VISITOR, method, usePoint: false, isPageOpen })
      await waitFor(() => expect(opened).toHaveBeenCalled())
      await visitorChooses(result)(String(opened.mock.lastCall![0]))

      const { finishInterruptedPayment: endAfterRestart } = await restartClient()
      // Stored payments belong to a user, so another one who signs in on the same device finds
      // none.
      expect(endAfterRestart(orderNo, VISITOR + 1)).toBeUndefined()
      // The promise is kept without awaiting it, so that the stored entry can be checked while the
      // result is still open.
      const end = endAfterRestart(orderNo, VISITOR)
      expect(end).toBeDefined()
      // The next start doesn't open the cashier again, even if this result stays unclear.
      expect(findLastStartedPayment(VISITOR, isOnPaymentPage)).toBeUndefined()
      await network.advance(11)
      expect((await end)!.text).toBe(text)
      expect(endAfterRestart(orderNo, VISITOR)).toBeUndefined()
      if (result === 'left') expect(await memberCents()).toBe(MEMBER_CENTS)
    },
  )

  it('returns the deduction when the client was closed before the reply arrived', async () => {
    network.intercept('/api/v1/ec/pay/member', async (pass) => {
      await pass()
      return new Promise(() => {})
    })
    void payOrder(orderNo, { userId: VISITOR, method: 'MEMBER_BALANCE', usePoint: false, isPageOpen })
    // A balance of 0 proves that the service has deducted all 23,000 cents, although the client
    // never gets the reply. Restarting earlier could miss the deduction.
    await waitFor(async () => expect(await memberCents()).toBe(0))
    network.intercept('/api/v1/ec/pay/member', (pass) => pass())
    const end = (await restartClient()).finishInterruptedPayment(orderNo, VISITOR)
    await network.advance(11)
    expect((await end)!.opensOrder).toBe(false)
    expect(await memberCents()).toBe(MEMBER_CENTS)
  })

  describe('for which the service names no payment page', () => {
    beforeEach(() => {
      // Covers the creation of a payment, the member payment and the rollback alike. The space in
      // the number shows whether it is encoded when it is put into an address.
      network.intercept('/api/v1/ec/pay/', async (pass) => {
        const reply = await (await pass()).json()
        return Response.json({ ...reply, data: { ...reply.data, payNo: 'P 1', payUrl: null } })
      })
    })

    it('opens the payment page from the settings', async () => {
      Object.assign(service.settings, { paymentPage: 'https://pay.example/{payNo}?by={method}' })
      const opened = vi.spyOn(location, 'assign').mockReturnValue()
      onTestFinished(() => opened.mockRestore())
      // The client restarts after the settings have changed, so that it can't work with settings
      // it read before.
      const { payOrder: payAfterRestart } = await restartClient()
      void payAfterRestart(orderNo, { userId: VISITOR, method: 'ALIPAY', usePoint: false, isPageOpen })
      await waitFor(() => expect(opened).toHaveBeenCalledWith('https://pay.example/P%201?by=ALIPAY'))
    })

    // No page is visited in either case. `payByThirdParty` then returns no text, and the message
    // appears on its own, while `payByMember` has a deduction to return and reports that.
    it.each<[EcPayMethod, string | undefined]>([
      ['WECHAT', undefined],
      ['MEMBER_BALANCE', '组合支付未完成，会员扣款已退回'],
    ])(
      'by %s tells the visitor that the settings have none either, and returns a deduction',
      async (method, text) => {
        expect((await pay(method)).text).toBe(text)
        await screen.findByText('景区尚未开通在线支付')
        expect(await memberCents()).toBe(MEMBER_CENTS)
      },
    )
  })
})
