import { expect, it, vi } from 'vitest'
import { addMember, annualPasses, familyOf, orderPass, passProducts } from '#demo/annualPasses/passBook'
import type { DemoService } from '#demo/index'
import { loseReply, loseTrack, openClient, screen, waitFor, within } from '#testing'
import { paymentPage } from '#testing/paymentPage'

const HOLDER = '330203199405120025'
const CHILD = '110105201901010040'
const VISITOR = 9

const open = (prepare?: (service: DemoService) => void) =>
  openClient('/ec/h5/annual-pass', {
    as: 'tourist01',
    now: '2027-03-10 15:00',
    prepare: ({ service }) => prepare?.(service),
  })

function order({ world }: DemoService, certNo: string) {
  const scope = world.tenant(1)
  const product = passProducts(scope).all().at(-1)!
  const holder = { name: '叶初晴', certNo }
  return orderPass(scope, { userId: VISITOR, orderNo: `APO${certNo}`, product, holder })
}

it('sells one pass although the answer is lost, and takes its family on it', async () => {
  const payThere = paymentPage()
  const { user, network, service } = await open()
  await user.click(await screen.findByText('立即购买年卡'))
  await user.click(await screen.findByText('支付 ¥298.00'))
  await screen.findByText('请填写姓名与身份证号')
  const undo = network.intercept('/api/v1/annual/pass/create', async (pass) => {
    undo()
    return loseReply(pass)
  })
  await user.type(screen.getByLabelText('身份证号'), HOLDER)
  await user.click(screen.getByText('支付 ¥298.00'))
  await payThere('paid')
  await screen.findByText('支付成功，正在出票')
  await screen.findByText('出票中', { selector: '.tag' })
  expect(annualPasses(service.world.tenant(1)).where(({ userId }) => userId === VISITOR)).toHaveLength(1)
  expect(screen.queryByText('立即购买年卡')).toBeNull()

  await user.click(await screen.findByText('添加成员'))
  const dialog = within(await screen.findByRole('dialog'))
  await user.type(dialog.getByLabelText('姓名'), '叶小满')
  await user.type(dialog.getByLabelText('身份证号'), CHILD)
  await user.click(dialog.getByText('确认添加'))
  await screen.findByText('家庭成员（2 人）')
  await user.click(await screen.findByText('移除'))
  await screen.findByText('家庭成员（1 人）')
  expect(screen.queryByText('移除')).toBeNull()
})

it('sells no second pass to who closes the dialog without an answer and names another holder', async () => {
  const { user, network, service } = await open()
  const order = async (idNo: string) => {
    await user.click(await screen.findByText('立即购买年卡'))
    await user.type(await screen.findByLabelText('身份证号'), idNo)
    await user.click(screen.getByText('支付 ¥298.00'))
  }
  const reconnect = loseTrack(network, '/api/v1/annual/pass/create', '/api/v1/annual/pass/my')
  await order(HOLDER)
  await user.click(await screen.findByText('知道了'))
  await user.click(screen.getByText('取消'))
  reconnect()
  await order(CHILD)
  await screen.findByText(/修改后的内容没有提交/)
  expect(annualPasses(service.world.tenant(1)).where(({ userId }) => userId === VISITOR)).toHaveLength(1)
})

it('lets an unpaid pass be paid from its card, or given up for a new one without a refund', async () => {
  const payThere = paymentPage()
  const { user, network } = await open((service) => order(service, HOLDER))
  const toFake = ['Date', 'performance', 'setTimeout', 'clearTimeout'] as const
  vi.useFakeTimers({ toFake: [...toFake], now: Date.now(), shouldAdvanceTime: true })
  await user.click(await screen.findByText('去支付'))
  await payThere('left')
  await network.goOn(11)
  await screen.findByText(/^还没有收到付款/)
  await user.click(screen.getByText('知道了'))

  await user.click(await screen.findByText('申请退款'))
  await screen.findByText('这张年卡已取消。如果已经付款，款项会原路退回。')
  await user.click(screen.getByText('知道了'))
  await screen.findByText('立即购买年卡')
  expect(screen.queryByText('去支付')).toBeNull()
})

it('does not call a paid pass unpaid when the answer to its refund was lost', async () => {
  const { user, network, service } = await open((started) => {
    order(started, HOLDER).status = 'ACTIVE'
  })
  const button = await screen.findByText('申请退款')
  const undo = network.intercept('/api/v1/annual/pass/refund', loseReply)
  const reconnect = network.disconnect('/api/v1/annual/pass/my')
  await user.click(button)
  await screen.findByText(/年卡会立即失效.*已入园 0 次/s)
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
  expect(screen.queryByText(/已取消/)).toBeNull()
})

it('shows who is on the pass when two are removed and the first answer comes last', async () => {
  const { user, network, service } = await open((started) => {
    const pass = order(started, HOLDER)
    const relative = { name: '叶小满', phone: '', relation: 'CHILD' } as const
    const scope = started.world.tenant(1)
    addMember(scope, pass, { ...relative, certNo: CHILD })
    addMember(scope, pass, { ...relative, certNo: '330203199308060016' })
  })
  const [pass] = annualPasses(service.world.tenant(1)).where(({ userId }) => userId === VISITOR)
  let answer = () => {}
  const undo = network.intercept('/api/v1/annual/pass/family/remove', async (send) => {
    undo()
    const reply = await send()
    await new Promise<void>((resolve) => (answer = resolve))
    return reply
  })
  const [first, second] = await screen.findAllByText('移除')
  await user.click(first!)
  await user.click(second!)
  await waitFor(() => expect(familyOf(pass!).length).toBeLessThan(3))
  const settled = () => new Promise((resolve) => setTimeout(resolve, 100))
  await settled()
  answer()
  await settled()
  screen.getByText(`家庭成员（${familyOf(pass!).length} 人）`)
})

it('shows the family of the chosen pass, although that of another one comes later', async () => {
  const { user, network, service } = await open((started) => {
    order(started, HOLDER)
    order(started, CHILD)
  })
  const [first] = annualPasses(service.world.tenant(1)).where(({ userId }) => userId === VISITOR)
  await screen.findByText('110105********0040')
  let answer = () => {}
  network.intercept('/api/v1/annual/pass/family', async (pass) => {
    await new Promise<void>((resolve) => (answer = resolve))
    return pass()
  })
  const [childPass, holderPass] = screen.getAllByText('入园码 / 详情')
  await user.click(childPass!)
  await user.click(await screen.findByText('关闭'))
  const late = answer
  network.intercept('/api/v1/annual/pass/family', (pass) => pass())
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await user.click(holderPass!)
  expect(await screen.findAllByText(first!.passNo)).toHaveLength(2)
  await screen.findByText('330203********0025')
  late()
  await new Promise((resolve) => setTimeout(resolve, 50))
  screen.getByText('330203********0025')
})
