/*
 * Plays a visitor on the annual pass page against the demo service, with replies that get lost,
 * come late or arrive in the wrong order. Passes that must exist beforehand are written through
 * `open` and `order`; everything else happens by clicking. The tests then compare the screen with
 * the records in the service's world, because the two can differ after a network failure. An
 * interceptor has to be in place before the click that sends its request.
 */
import { expect, it, vi } from 'vitest'
import { addMember, annualPasses, familyOf, orderPass, passProducts } from '#demo/annualPasses/passBook'
import type { DemoService } from '#demo/index'
import { loseReply, loseReplyAndRecord, openClient, screen, waitFor, within } from '#testing'
import { paymentPage } from '#testing/paymentPage'
import { storeStartedPayment } from '@/visitor/shared/payments/startedPayments'

const HOLDER = '330203199405120025'
const CHILD = '110105201901010040'
const VISITOR = 9

const open = (prepare?: (service: DemoService) => void) =>
  openClient('/ec/h5/annual-pass', {
    as: 'tourist01',
    now: '2027-03-10 15:00',
    prepare: ({ service }) => prepare?.(service),
  })

/**
 * Writes a pass into the demo service without using the page. The pass starts unpaid, and tests
 * that need a paid one change its status. The order number contains `certNo`, so two passes in one
 * test need different ID numbers.
 */
function order({ world }: DemoService, certNo: string) {
  const scope = world.tenant(1)
  const product = passProducts(scope).all().at(-1)!
  const holder = { name: '叶初晴', certNo }
  return orderPass(scope, { userId: VISITOR, orderNo: `APO${certNo}`, product, holder })
}

it('the annual pass page sells one pass when the reply is lost, and adds a family member to it', async () => {
  const payThere = paymentPage()
  const { user, network, service } = await open()
  await user.click(await screen.findByText('立即购买年卡'))
  await user.click(await screen.findByText('支付 ¥298.00'))
  await screen.findByText('请填写姓名与身份证号')
  // The interceptor removes itself before it loses the reply, so just the first request is
  // affected and a repeated one gets through.
  const undo = network.intercept('/api/v1/annual/pass/create', async (pass) => {
    undo()
    return loseReply(pass)
  })
  await user.type(screen.getByLabelText('身份证号'), HOLDER)
  await user.click(screen.getByText('支付 ¥298.00'))
  await payThere('paid')
  await screen.findByText('支付成功，正在出票')
  await screen.findByText('出票中', { selector: '.tag' })
  // One record shows that dealing with the lost reply did not create a second order.
  expect(annualPasses(service.world.tenant(1)).where(({ userId }) => userId === VISITOR)).toHaveLength(1)
  expect(screen.queryByText('立即购买年卡')).toBeNull()

  await user.click(await screen.findByText('添加成员'))
  const dialog = within(await screen.findByRole('dialog'))
  await user.type(dialog.getByLabelText('姓名'), '叶小满')
  await user.type(dialog.getByLabelText('身份证号'), CHILD)
  await user.click(dialog.getByText('确认添加'))
  await screen.findByText('家庭成员（2 人）')
  // `findByText` fails on several matches, so this also shows that only one of the two members can
  // be removed: the holder has no such button.
  await user.click(await screen.findByText('移除'))
  await screen.findByText('家庭成员（1 人）')
  expect(screen.queryByText('移除')).toBeNull()
})

it('the annual pass page sells no second pass for another holder after a lost reply and a closed dialog', async () => {
  const { user, network, service } = await open()
  // Orders through the dialog on the page. Within this test it hides the outer `order`, which
  // writes to the service directly.
  const order = async (idNo: string) => {
    await user.click(await screen.findByText('立即购买年卡'))
    await user.type(await screen.findByLabelText('身份证号'), idNo)
    await user.click(screen.getByText('支付 ¥298.00'))
  }
  // The list of passes fails too, so until `reconnect()` the page can't find out whether the order
  // was made.
  const reconnect = loseReplyAndRecord(network, '/api/v1/annual/pass/create', '/api/v1/annual/pass/my')
  await order(HOLDER)
  await user.click(await screen.findByText('知道了'))
  await user.click(screen.getByText('取消'))
  reconnect()
  await order(CHILD)
  // The page comes back to the first order and says that the changed holder was not submitted.
  await screen.findByText(/修改后的内容没有提交/)
  expect(annualPasses(service.world.tenant(1)).where(({ userId }) => userId === VISITOR)).toHaveLength(1)
})

it('the annual pass page lets the visitor pay an unpaid pass later, or cancel it without a refund', async () => {
  const payThere = paymentPage()
  const { user, network } = await open((service) => order(service, HOLDER))
  const toFake = ['Date', 'performance', 'setTimeout', 'clearTimeout'] as const
  // With `shouldAdvanceTime` the fake clock also moves along with real time, so waits such as
  // `findByText` still end.
  vi.useFakeTimers({ toFake: [...toFake], now: Date.now(), shouldAdvanceTime: true })
  await user.click(await screen.findByText('去支付'))
  await payThere('left')
  // While the page is still waiting for the result of the payment, the pass can't be cancelled.
  expect(screen.getByText('申请退款').closest('button')).toHaveProperty('disabled', true)
  await network.advance(11)
  await screen.findByText(/^还没有收到付款/)
  await user.click(screen.getByText('知道了'))

  await user.click(await screen.findByText('申请退款'))
  await screen.findByText('这张年卡已取消。如果已经付款，款项会原路退回。')
  await user.click(screen.getByText('知道了'))
  await screen.findByText('立即购买年卡')
  expect(screen.queryByText('去支付')).toBeNull()
})

it('the annual pass page shows the result of a payment during which the client was closed', async () => {
  await open((demoService) => {
    // `Object.assign` changes and returns the stored record itself, so the pass is already paid
    // when the page loads.
    const { passNo } = Object.assign(order(demoService, HOLDER), { status: 'ACTIVE' })
    // Stands for a payment begun before the client was closed. `usePassPayment` looks for such an
    // entry by user and screen, and then shows its result.
    storeStartedPayment({ wish: { userId: VISITOR }, bizNo: passNo, screen: '/ec/h5/annual-pass' })
  })
  await screen.findByText('支付成功，正在出票')
})

it('the annual pass page shows a paid pass as refunded, not as cancelled, when the reply to its refund was lost', async () => {
  const { user, network, service } = await open((demoService) => {
    order(demoService, HOLDER).status = 'ACTIVE'
  })
  const button = await screen.findByText('申请退款')
  const undo = network.intercept('/api/v1/annual/pass/refund', loseReply)
  // Without the list, the page can't see that the refund has begun.
  const reconnect = network.disconnect('/api/v1/annual/pass/my')
  await user.click(button)
  await screen.findByText(/年卡会立即失效.*已入园 0 次/s)
  // The first click only opens the confirmation; the request may go out only after "确定退款".
  expect(network.calls).not.toContain('POST /api/v1/annual/pass/refund')
  await user.click(screen.getByText('确定退款'))
  await waitFor(() =>
    expect(annualPasses(service.world.tenant(1)).where(({ userId }) => userId === VISITOR)).toMatchObject([
      { status: 'REFUNDING' },
    ]),
  )
  await screen.findByText('重新加载')
  undo()
  reconnect()
  vi.setSystemTime(Date.now() + 61_000)
  await new Promise((resolve) => setTimeout(resolve, 800))
  await user.click(screen.getByText('申请退款'))
  await user.click(await screen.findByText('确定退款'))
  await screen.findByText('年卡已退款')
  // The text for a cancelled pass contains "已取消", so this fails if the page takes the paid pass
  // for an unpaid one.
  expect(screen.queryByText(/已取消/)).toBeNull()
})

it('the annual pass page shows the current family when two members are removed and the first reply arrives last', async () => {
  const { user, network, service } = await open((demoService) => {
    const pass = order(demoService, HOLDER)
    const relative = { name: '叶小满', phone: '', relation: 'CHILD' } as const
    const scope = demoService.world.tenant(1)
    addMember(scope, pass, { ...relative, certNo: CHILD })
    addMember(scope, pass, { ...relative, certNo: '330203199308060016' })
  })
  const [pass] = annualPasses(service.world.tenant(1)).where(({ userId }) => userId === VISITOR)
  let sendReply = () => {}
  // The service carries out the first removal at once, but its reply is held until `sendReply()`.
  // The second removal is answered normally, because the interceptor has removed itself.
  const undo = network.intercept('/api/v1/annual/pass/family/remove', async (send) => {
    undo()
    const reply = await send()
    await new Promise<void>((resolve) => (sendReply = resolve))
    return reply
  })
  const [first, second] = await screen.findAllByText('移除')
  await user.click(first!)
  await user.click(second!)
  // The family starts with three people: the holder and the two added members.
  await waitFor(() => expect(familyOf(pass!).length).toBeLessThan(3))
  const settled = () => new Promise((resolve) => setTimeout(resolve, 100))
  await settled()
  sendReply()
  await settled()
  // The expected number comes from the service, so the late first reply must not bring back an
  // outdated family.
  screen.getByText(`家庭成员（${familyOf(pass!).length} 人）`)
})

it('the annual pass page shows the family of the chosen pass when that of another pass arrives later', async () => {
  const { user, network, service } = await open((demoService) => {
    order(demoService, HOLDER)
    order(demoService, CHILD)
  })
  const [first] = annualPasses(service.world.tenant(1)).where(({ userId }) => userId === VISITOR)
  await screen.findByText('110105********0040')
  let sendReply = () => {}
  network.intercept('/api/v1/annual/pass/family', async (pass) => {
    await new Promise<void>((resolve) => (sendReply = resolve))
    return pass()
  })
  // The list shows the pass that was ordered last at the top.
  const [childPass, holderPass] = screen.getAllByText('入园码 / 详情')
  await user.click(childPass!)
  await user.click(await screen.findByText('关闭'))
  // Keeps the function that releases the reply for the first dialog, as `sendReply` would be
  // overwritten by another held request.
  const sendLateReply = sendReply
  network.intercept('/api/v1/annual/pass/family', (pass) => pass())
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await user.click(holderPass!)
  // The number is found twice once the details are open, next to its entry in the list.
  expect(await screen.findAllByText(first!.passNo)).toHaveLength(2)
  await screen.findByText('330203********0025')
  sendLateReply()
  // Gives the late reply time to do harm before the check that the holder's family is still shown.
  await new Promise((resolve) => setTimeout(resolve, 50))
  screen.getByText('330203********0025')
})
