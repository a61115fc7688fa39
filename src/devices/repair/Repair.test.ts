/*
 * Plays the work of a repairer on the phone page, from accepting an order to the customer's
 * evaluation. Most tests click through the card of one demo order and then read the same order
 * from the service's repair book. The harder cases lose a response or cut the connection, then
 * change the order directly, to check that a step is neither sent twice nor wrongly taken as
 * saved. Cards are looked up again after each step, because the list is reloaded.
 */
import { describe, expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { repairOrders } from '#demo/repairs/repairBook'
import { finishRepair, reviewOrder, startRepair, addStep } from '#demo/repairs/repairSteps'

const as = 'repair01'
/** Devices of three demo orders: not accepted, accepted, and finished. */
const [WAITING, TAKEN, DONE] = ['ZZ-M01', 'SC-002', 'DK-E01']

/**
 * Finds the device in the place line of a card and limits queries to that card, since several
 * cards can offer the same buttons.
 */
const cardOf = async (device: string) =>
  within((await screen.findByText(new RegExp(device), { selector: '.place' })).closest('article')!)
/**
 * The number stands in the element just before its label, so the label leads to it.
 */
const figure = (label: string) =>
  screen.getByText(label, { selector: 'dt' }).previousElementSibling?.textContent

it('takes an order from acceptance to completion, and counts accepted orders as in repair', async () => {
  const { user, service } = await openClient('/repair', { as })
  await user.click((await cardOf(WAITING)).getByText('确认收到'))
  await user.type(await screen.findByLabelText('确认说明'), '收到，10 分钟后到场')
  await user.click(screen.getByText('提交'))
  await waitFor(async () => (await cardOf(WAITING)).getByText('我的回复：收到，10 分钟后到场'))
  // Order 1 has just been accepted and order 2 already was, so 检修中 shows 1 + 1 = 2 although nobody
  // has started work.
  expect([figure('待接单'), figure('检修中')]).toEqual(['0', '2'])

  await user.click((await cardOf(WAITING)).getByText('我已到场，开始检修'))
  await waitFor(async () => (await cardOf(WAITING)).getByText('完工提交复核'))
  await user.click((await cardOf(WAITING)).getByText('完工提交复核'))
  await user.click(await screen.findByText('已换配件'))
  await user.click(screen.getByText('提交'))
  await waitFor(async () => (await cardOf(WAITING)).getByText('待景区复核'))
  expect(repairOrders(service.world.tenant(1)).get(1)).toMatchObject({ status: 3, repairResult: 'REPLACED' })
})

it('finds a step after a lost response, whatever text the service adds to the log, and sends it only once', async () => {
  const { user, network, service } = await openClient('/repair', { as })
  // Lets the request through but changes the answer: each status description becomes 师傅反馈： and
  // each log text gets it as a prefix. The page must therefore find 正在换切刀 inside a longer text and
  // can't rely on the description.
  network.intercept('/api/v1/device/repair/mine', async (pass) => {
    const text = await (await pass()).text()
    return new Response(text.replace(/("toStatusDesc":")[^"]*|("content":")/g, '$1$2师傅反馈：'))
  })
  const order = repairOrders(service.world.tenant(1)).get(2)
  // The count is taken now because `order` is the service's live record and its log grows during
  // the test.
  const steps = order.logs.length
  network.intercept('/api/v1/device/repair/2/report', loseReply)
  await user.click((await cardOf(TAKEN)).getByText('我已到场，开始检修'))
  await waitFor(async () => (await cardOf(TAKEN)).getByText('汇报进度'))
  await user.click((await cardOf(TAKEN)).getByText('汇报进度'))
  await user.type(await screen.findByLabelText('进度说明'), '正在换切刀')
  await user.click(screen.getByText('提交'))
  await waitFor(() => expect(screen.queryByText('提交')).toBeNull())
  // Starting the repair and reporting progress add one entry each. A step sent again after its
  // lost response would make it three.
  expect(order.logs).toHaveLength(steps + 2)
})

describe('a report without a response', () => {
  const REPAIRER = { name: '石敢当', role: 'MAINTAINER' } as const
  const OFFICE = { name: '沈知远', role: 'OFFICE' } as const
  const TIME = '2027-03-09 10:00:00'

  // Brings order 2 into repair, cuts off its report address and submits one step, so the service
  // has not received it when this returns. The caller can then change the order and call
  // `reconnect` before the next click. `text` is only for the progress form.
  async function reportWithoutResponse(action: string, text = '') {
    const opened = await openClient('/repair', {
      as,
      prepare: ({ service }) => startRepair(repairOrders(service.world.tenant(1)).get(2), TIME, REPAIRER),
    })
    const order = repairOrders(opened.service.world.tenant(1)).get(2)
    const reconnect = opened.network.disconnect('/api/v1/device/repair/2/report')
    await opened.user.click((await cardOf(TAKEN)).getByText(action))
    if (text) await opened.user.type(await screen.findByLabelText('进度说明'), text)
    await opened.user.click(await screen.findByText('提交'))
    return { ...opened, order, reconnect }
  }

  // The repairer can submit again in the open form, or close it and start over from the card. Both
  // ways must lead to a new request.
  it.each(['提交', '关闭'])(
    'is sent again after the work was rejected, also after a click on 「%s」',
    async (next) => {
      const { user, order, reconnect } = await reportWithoutResponse('完工提交复核')
      await user.click(await screen.findByText('知道了'))
      // The buttons may still be disabled just after the notice is closed, and a click would then
      // have no effect.
      await waitFor(() => expect(screen.getByText(next).closest('button')!.disabled).toBe(false))
      // The report arrives late, and the administrator rejects the work.
      finishRepair(order, TIME, REPAIRER, 'FIXED')
      // The rejection puts the order back in repair, the status it had at the first click. Status
      // alone therefore can't tell a rejected report from one that never arrived.
      reviewOrder(order, TIME, OFFICE, { pass: false })
      reconnect()
      await user.click(screen.getByText(next))
      if (next === '关闭') {
        await waitFor(() => expect(screen.queryByText('提交')).toBeNull())
        await user.click((await cardOf(TAKEN)).getByText('完工提交复核'))
        await user.click(await screen.findByText('提交'))
      }
      await waitFor(async () => (await cardOf(TAKEN)).getByText('待景区复核'))
      // One entry comes from `finishRepair` above and one from the repeated report. A single entry
      // would mean that the page took the old report for the new one.
      expect(order.logs.filter(({ toStatusDesc }) => toStatusDesc === '待复核')).toHaveLength(2)
    },
  )

  it('is not confused with a report from another phone', async () => {
    const { order, user, reconnect } = await reportWithoutResponse('汇报进度', '切刀已拆下')
    // The same repairer adds an entry with other words. The log is longer, but the number of
    // entries containing 切刀已拆下 is still 0, so the typed report must count as not saved.
    addStep(order, TIME, REPAIRER, '正在等配件')
    await user.click(await screen.findByText('知道了'))
    reconnect()
    await waitFor(() => expect(screen.getByText('提交').closest('button')!.disabled).toBe(false))
    await user.click(screen.getByText('提交'))
    await waitFor(() => expect(order.logs.at(-1)!.content).toBe('切刀已拆下'))
  })
})

it('shows that the order was cancelled meanwhile, and keeps the typed text', async () => {
  const { user, service } = await openClient('/repair', { as })
  await user.click((await cardOf(WAITING)).getByText('确认收到'))
  await user.type(await screen.findByLabelText('确认说明'), '马上到')
  // Cancels the order while the form is open. Cancelled is 5 and accepted is 1, so a check for "at
  // least accepted" would wrongly take the confirmation as saved.
  repairOrders(service.world.tenant(1)).get(1).status = 5
  await user.click(screen.getByText('提交'))
  await screen.findByText(/^工单已由/)
  await waitFor(async () => (await cardOf(WAITING)).getByText('已取消'))
  expect(screen.getByLabelText<HTMLTextAreaElement>('确认说明').value).toBe('马上到')
})

it("saves the customer's evaluation once a name is entered", async () => {
  const { user, network, service } = await openClient('/repair', { as })
  await user.click((await cardOf(DONE)).getByText('客户评价'))
  await user.click(await screen.findByText('提交'))
  await screen.findByText('请填写评价人姓名')
  // The missing name must be caught on the page, before any evaluation is sent.
  expect(network.calls.filter((call) => /^POST .*evaluate/.test(call))).toEqual([])
  await user.click(screen.getByText('知道了'))
  await user.type(screen.getByLabelText('评价人姓名（必填）'), '韩主任')
  await user.click(within(screen.getByLabelText('服务态度')).getByText('2 分'))
  await user.click(screen.getByText('提交'))
  await screen.findByText('评价已提交，感谢反馈')
  // Only the service score is clicked, so the 5 for quality is the value the form starts with.
  const scores = { qualityScore: 5, serviceScore: 2 }
  expect(repairOrders(service.world.tenant(1)).get(3).evaluation).toMatchObject(scores)
  await (await cardOf(DONE)).findByText('查看评价')
})

it('offers no new evaluation if the old one could not be loaded', async () => {
  const { user, network } = await openClient('/repair', { as })
  const card = await cardOf(DONE)
  // Cut off after the card has appeared, so that the list is there and just the later request for
  // the order fails.
  network.disconnect('/api/v1/repair/order')
  await user.click(card.getByText(/^JX/))
  await screen.findByText(/^客户评价：/)
  expect(screen.queryByText('写评价')).toBeNull()
})

it('does not show "no orders" when loading failed', async () => {
  await openClient('/repair', {
    as,
    prepare: ({ network }) => {
      network.disconnect('/api/v1/device/repair')
    },
  })
  // Waiting for this button first matters: while loading is still going on, the text checked below
  // would be absent anyway.
  await screen.findByText('重新加载')
  expect(screen.queryByText('当前没有派给您的检修工单')).toBeNull()
})
