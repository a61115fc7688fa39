import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { connect, hearLog, passwordOf, screen, signedIn, waitFor } from '#testing'
import { createDemoService } from '#demo/index'
import { ecOrderApi } from '@/core/api/ec/orders'
import { http } from '@/core/http'
import { storageKeys } from '@/core/lib/storage'
import type { EcPayMethod } from '@/core/records/ec/orders'
import { isUnderWay } from '@/visitor/shared/payments/startedPayments'
import { endLeft, payOrder } from './payment'

const VISITOR = 9
const MEMBER_CENTS = 23_000
const DRIED_FISH = 1

let service: ReturnType<typeof createDemoService>
let network: ReturnType<typeof connect>
let orderNo: string

beforeEach(async () => {
  vi.useFakeTimers({
    toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout'],
    now: new Date('2027-03-09T09:00:00'),
  })
  service = createDemoService({ password: passwordOf })
  network = connect(service)
  localStorage.setItem(storageKeys.access, (await signedIn(service, 'tourist01')).token)
  // 264 yuan: more than the member account holds.
  const cartItems = [{ productId: DRIED_FISH, quantity: 3 }]
  orderNo = (await ecOrderApi.create({ cartItems, productType: 'PHYSICAL' })).orderNo
  return () => void vi.useRealTimers()
})

/** The payment to its end, however long it waits. */
async function pay(method: EcPayMethod, onPage: (page: string) => unknown = () => {}) {
  const opened = vi.spyOn(location, 'assign').mockImplementation(async (page) => {
    await onPage(String(page))
    window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }))
  })
  onTestFinished(() => opened.mockRestore())
  const payment = payOrder(orderNo, { userId: VISITOR, method, usePoint: false })
  while (isUnderWay(orderNo)) {
    await new Promise(setImmediate)
    await vi.advanceTimersByTimeAsync(50)
  }
  return payment
}
const visitorChooses = (result: string) => (page: string) => http.post(`${page}?result=${result}`)
/** The client after it was closed. */
function openedAnew() {
  vi.resetModules()
  return import('./payment')
}
/** What the account has left for another order. */
async function memberCents() {
  const cartItems = [{ productId: DRIED_FISH, quantity: 1 }]
  const other = await ecOrderApi.create({ cartItems, productType: 'PHYSICAL' })
  return (await ecOrderApi.memberPayPreview(other.orderNo, false)).availableCent
}

describe('a payment', () => {
  it.each<[EcPayMethod, string, string, boolean]>([
    ['WECHAT', 'paid', '支付成功', true],
    ['WECHAT', 'late', '支付成功', true],
    ['ALIPAY', 'left', '支付未完成，请重试', false],
    ['MEMBER_BALANCE', 'paid', '组合支付成功（会员抵扣 ¥230.00）', true],
    ['MEMBER_BALANCE', 'late', '组合支付成功（会员抵扣 ¥230.00）', true],
    ['MEMBER_BALANCE', 'left', '组合支付未完成，会员扣款已退回', true],
  ])('by %s that is %s ends with "%s"', async (method, result, text, toOrder) => {
    expect(await pay(method, visitorChooses(result))).toMatchObject({ text, toOrder })
    expect((await ecOrderApi.detail(orderNo)).payStatus).toBe(result === 'left' ? 0 : 1)
    if (result === 'left') expect(await memberCents()).toBe(MEMBER_CENTS)
  })

  it.each<EcPayMethod>(['WECHAT', 'MEMBER_BALANCE'])(
    'by %s that came too late for its order goes back, and nobody is asked to pay again',
    async (method) => {
      const end = await pay(method, async (page) => {
        await ecOrderApi.cancel(orderNo)
        await visitorChooses('paid')(page)
      })
      expect(end).toEqual({ text: '订单已取消。如果已经付款，款项会原路退回。', toOrder: true })
      expect(await memberCents()).toBe(MEMBER_CENTS)
    },
  )

  it('says so when the member money could not be returned', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    network.intercept('/api/v1/ec/pay/member/rollback', async () =>
      Response.json({ code: 1001, message: '账户繁忙' }),
    )
    const { text } = await pay('MEMBER_BALANCE', visitorChooses('left'))
    expect(text).toBe('组合支付未完成，会员扣款 ¥230.00 未能退回，请联系客服处理')
    expect(log).toHaveBeenCalledWith('会员扣款回退失败', expect.anything())
    log.mockRestore()
  })

  it('never says that member money was kept when only the answers were lost', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    network.intercept('/api/v1/ec/pay/member/rollback', async (pass) => {
      await pass()
      throw new TypeError('the reply got lost')
    })
    expect((await pay('MEMBER_BALANCE', visitorChooses('left'))).text).toContain('暂未确认')
    expect(await memberCents()).toBe(MEMBER_CENTS)
    log.mockRestore()
  })

  it('returns the member money although the first word of it was lost', async () => {
    let tries = 0
    network.intercept('/api/v1/ec/pay/member/rollback', async (pass) => {
      const reply = await pass()
      if (!tries++) throw new TypeError('the reply got lost')
      return reply
    })
    const { text } = await pay('MEMBER_BALANCE', visitorChooses('left'))
    expect(text).toBe('组合支付未完成，会员扣款已退回')
    expect(await memberCents()).toBe(MEMBER_CENTS)
  })

  it('is given up as unclear after ten seconds, however long a hanging service keeps quiet', async () => {
    let left = 0
    const { text } = await pay('WECHAT', () => {
      left = Date.now()
      network.intercept('/api/v1/ec/order/', () => new Promise(() => {}))
    })
    expect(text).toContain('先不要重复支付')
    expect(Date.now() - left).toBeLessThan(11_000)
  })

  it('is not over while another app still takes it', async () => {
    const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
    onTestFinished(() => hidden.mockRestore())
    const { text } = await pay('MEMBER_BALANCE', (page) => {
      setTimeout(() => void visitorChooses('paid')(page), 30_000)
    })
    expect(text).toBe('组合支付成功（会员抵扣 ¥230.00）')
  })

  it('by member money waits for a slow service', async () => {
    network.intercept('/api/v1/ec/pay/member', async (pass) => {
      await new Promise((resolve) => setTimeout(resolve, 20_000))
      return pass()
    })
    await ecOrderApi.cancel(orderNo)
    const cartItems = [{ productId: DRIED_FISH, quantity: 1 }]
    orderNo = (await ecOrderApi.create({ cartItems, productType: 'PHYSICAL' })).orderNo
    expect((await pay('MEMBER_BALANCE')).text).toBe('会员余额支付成功')
  })

  it('by member money comes to an end when the service keeps quiet about it', async () => {
    const log = hearLog('error')
    network.intercept('/api/v1/ec/pay/member', () => new Promise(() => {}))
    expect((await pay('MEMBER_BALANCE')).text).toContain('先不要重复支付')
    expect(log).toHaveBeenCalledWith('会员扣款回退失败', expect.anything())
  })

  it('counts as paid when the word of it comes just before the return', async () => {
    network.intercept('/api/v1/ec/pay/member/rollback', async (pass) => {
      await visitorChooses('paid')(page)
      return pass()
    })
    let page = ''
    const { text } = await pay('MEMBER_BALANCE', (shown) => (page = shown))
    expect(text).toBe('组合支付成功（会员抵扣 ¥230.00）')
  })

  it.each<EcPayMethod>(['WECHAT', 'MEMBER_BALANCE'])(
    'by %s leads to the order, and returns nothing, while its result is unclear, and is looked up the next time',
    async (method) => {
      let reconnect = () => {}
      const end = await pay(method, async (page) => {
        await visitorChooses('paid')(page)
        reconnect = network.disconnect()
      })
      expect(end).toMatchObject({ text: expect.stringContaining('先不要重复支付'), toOrder: true })
      expect(network.calls.join()).not.toContain('rollback')
      reconnect()
      expect(await endLeft(orderNo, VISITOR)).toMatchObject({ paid: true })
    },
  )

  it('finds out what a deduction did whose reply was lost', async () => {
    network.intercept('/api/v1/ec/pay/member', async (pass) => {
      await pass()
      throw new TypeError('connection lost')
    })
    network.intercept('/api/v1/ec/pay/member/rollback', (pass) => pass())
    expect(await pay('MEMBER_BALANCE')).toMatchObject({
      text: '支付未完成，会员账户没有扣款，请重试',
      toOrder: false,
    })
    expect(await memberCents()).toBe(MEMBER_CENTS)
  })

  it('opens no page but a web page', async () => {
    network.intercept('/api/v1/ec/pay/create', async () =>
      Response.json({ code: 0, data: { payNo: '1', payUrl: 'javascript:alert(1)' } }),
    )
    const opened = vi.fn()
    expect((await pay('WECHAT', opened)).toOrder).toBe(false)
    expect(opened).not.toHaveBeenCalled()
  })

  it.each<[EcPayMethod, string, string]>([
    ['WECHAT', 'paid', '支付成功'],
    ['ALIPAY', 'left', '支付未完成，请重试'],
    ['MEMBER_BALANCE', 'paid', '组合支付成功（会员抵扣 ¥230.00）'],
    ['MEMBER_BALANCE', 'left', '组合支付未完成，会员扣款已退回'],
  ])(
    'by %s that is %s ends in a client that was closed meanwhile with "%s"',
    async (method, result, text) => {
      const opened = vi.spyOn(location, 'assign').mockReturnValue()
      onTestFinished(() => opened.mockRestore())
      void payOrder(orderNo, { userId: VISITOR, method, usePoint: false })
      await waitFor(() => expect(opened).toHaveBeenCalled())
      await visitorChooses(result)(String(opened.mock.lastCall![0]))

      const { endLeft: endAnew } = await openedAnew()
      expect(endAnew(orderNo, VISITOR + 1)).toBeUndefined()
      const end = endAnew(orderNo, VISITOR)
      expect(end).toBeDefined()
      await network.goOn(11)
      expect((await end)!.text).toBe(text)
      expect(endAnew(orderNo, VISITOR)).toBeUndefined()
      if (result === 'left') expect(await memberCents()).toBe(MEMBER_CENTS)
    },
  )

  it('returns the member money of a client that was closed before it heard of it', async () => {
    network.intercept('/api/v1/ec/pay/member', async (pass) => {
      await pass()
      return new Promise(() => {})
    })
    void payOrder(orderNo, { userId: VISITOR, method: 'MEMBER_BALANCE', usePoint: false })
    await waitFor(async () => expect(await memberCents()).toBe(0))
    network.intercept('/api/v1/ec/pay/member', (pass) => pass())
    const end = (await openedAnew()).endLeft(orderNo, VISITOR)
    await network.goOn(11)
    expect((await end)!.toOrder).toBe(false)
    expect(await memberCents()).toBe(MEMBER_CENTS)
  })

  describe('at a service that names no page', () => {
    beforeEach(() => {
      network.intercept('/api/v1/ec/pay/', async (pass) => {
        const reply = await (await pass()).json()
        return Response.json({ ...reply, data: { ...reply.data, payNo: 'P 1', payUrl: null } })
      })
    })

    it("opens that of the deployment's setting", async () => {
      Object.assign(service.settings, { paymentPage: 'https://pay.example/{payNo}?by={method}' })
      const opened = vi.spyOn(location, 'assign').mockReturnValue()
      onTestFinished(() => opened.mockRestore())
      const { payOrder: payAnew } = await openedAnew()
      void payAnew(orderNo, { userId: VISITOR, method: 'ALIPAY', usePoint: false })
      await waitFor(() => expect(opened).toHaveBeenCalledWith('https://pay.example/P%201?by=ALIPAY'))
    })

    it.each<[EcPayMethod, string | undefined]>([
      ['WECHAT', undefined],
      ['MEMBER_BALANCE', '组合支付未完成，会员扣款已退回'],
    ])('says by %s that none is set, and keeps no money', async (method, text) => {
      expect((await pay(method)).text).toBe(text)
      await screen.findByText('景区尚未开通在线支付')
      expect(await memberCents()).toBe(MEMBER_CENTS)
    })
  })
})
