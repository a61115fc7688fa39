/*
 * Drives the shift page through opening, selling and handing over, and checks the figures it shows
 * and speaks. Sales are made through the order API, so the page learns of them only when it asks
 * the service again. Several tests lose responses or change the shift behind the page's back,
 * because the cash figures must stay right then too. The last table checks the percentages of the
 * payment methods without a page.
 */
import { expect, it, vi } from 'vitest'
import { loseReply, loseReplyAndRecord, openClient, screen, waitFor, within } from '#testing'
import { orderApi } from '@/core/api/orders'
import { shiftApi } from '@/core/api/shifts'
import { useCartStore } from '../shared/cart'
import { paymentShares } from './paymentShares'

const PATH = '/seller/shift'
/** In the evening, the reminder to hand over would be spoken as well. */
const MORNING = { as: 'seller01', now: '2027-03-09 10:00' }
/**
 * A ticket of this type costs 60.00 yuan, on which all sums below are based.
 */
const SENIOR = 3

/**
 * Sells without the sales page, so nothing on the shift page is refreshed by it.
 */
async function sell(qty: number, payMethod: string): Promise<void> {
  const { orderNo } = await orderApi.create({ ticketTypeId: SENIOR, qty, certs: [], channel: 'window' })
  // The 1000 yuan received cover each sale here. The cash due at the handover counts the price of
  // the tickets, not this sum.
  await orderApi.pay({ orderNo, payMethod, receivedCent: 100_000 })
}

/** Returns the texts that the page speaks from now on. */
function recordSpeech(): string[] {
  const spoken: string[] = []
  // Keeps just the text, the one property that the replaced `speak` reads.
  class Utterance {
    constructor(readonly text: string) {}
  }
  vi.stubGlobal('SpeechSynthesisUtterance', Utterance)
  vi.stubGlobal('speechSynthesis', {
    cancel: () => {},
    getVoices: () => [],
    speak: ({ text }: Utterance) => {
      spoken.push(text)
    },
  })
  return spoken
}

it('the shift page opens a shift, shows its sales, and hands over the counted cash', async () => {
  const { user } = await openClient(PATH, MORNING)
  const spoken = recordSpeech()
  await user.click(await screen.findByText('立即开班'))
  await user.click(await screen.findByText('交班扎账'))
  await screen.findByText('系统应收现金 ¥0.00，请录入实际清点金额')
  await user.click(screen.getByText('取消'))
  // The dialog has to be gone before the same button is used again. `queryByText` returns null for
  // a missing element, where `getByText` would throw.
  await waitFor(() => expect(screen.queryByText('确认交班')).toBeNull())

  await sell(2, 'cash')
  await sell(1, 'wx')
  await user.click(screen.getByText('刷新'))
  const payments = await screen.findByText('微信')
  // The amount is looked up inside the list item of this payment method, so that an equal sum
  // elsewhere can't satisfy the check.
  within(payments.closest('li')!).getByText('¥60.00')
  await screen.findByText('当班中 · 售票 3 张 / ¥180.00')

  await user.click(screen.getByText('交班扎账'))
  await screen.findByText('账实相符')
  const counted = screen.getByLabelText('点钞金额（元）')
  await user.clear(counted)
  // Two cash sales make 120.00 yuan due, so 119.99 is one cent short. Tab leaves the field, as a
  // seller would before confirming.
  await user.type(counted, '119.99{Tab}')
  await screen.findByText('短款 ¥0.01')
  await user.click(screen.getByText('确认交班'))

  const row = within((await screen.findByText('-0.01')).closest('tr')!)
  row.getByText('¥180.00')
  row.getByText('已交班')
  await screen.findByText('立即开班')
  // The table shows the shortage with its sign, as -0.01, but the spoken text gives the bare
  // amount.
  expect(spoken).toEqual([
    '开班成功，周小满祝您工作顺利',
    '交班完成，本班销售额 180.00 元，差额 0.01 元，请核对现金后离岗',
  ])
})

it('the handover includes sales that were made after the cash was counted', async () => {
  const { user } = await openClient(PATH, MORNING)
  await user.click(await screen.findByText('立即开班'))
  const handOver = await screen.findByText('交班扎账')
  await sell(1, 'cash')
  await user.click(handOver)
  await screen.findByText('系统应收现金 ¥60.00，请录入实际清点金额')

  // This sale raises the cash due from 60.00 to 120.00 while the dialog is open. Confirming the
  // old count must not close the shift.
  await sell(1, 'cash')
  await user.click(screen.getByText('确认交班'))
  await screen.findByText('应收现金已由 ¥60.00 变为 ¥120.00，请重新清点后再交班。')
  await user.click(screen.getByText('知道了'))
  await screen.findByText('短款 ¥60.00')
  // Asks the service itself, since the page alone could not prove that the shift is still open.
  expect(await shiftApi.current()).toMatchObject({ onDuty: true })

  const counted = screen.getByLabelText('点钞金额（元）')
  await user.clear(counted)
  await user.type(counted, '120{Tab}')
  await user.click(screen.getByText('确认交班'))
  await screen.findByText('交班完成，账实相符')
})

it('the handover warns about cash for sales with an unknown result', async () => {
  const { user } = await openClient(PATH, MORNING)
  await user.click(await screen.findByText('立即开班'))
  const ticket = { ticketTypeId: SENIOR, name: '老人票', priceCent: 6000, qty: 1 }
  const line = useCartStore().add({ ...ticket, needRealname: false, bookDate: '', slot: '' })
  // Puts the line into the state that a cash checkout without a response leaves behind. `add`
  // returns the reactive line of the store, so the page sees the change.
  Object.assign(line, { unknown: true, paidBy: 'cash' })
  // With such a line in the cart, a question comes first, and the dialog for counting opens only
  // after it is confirmed.
  await user.click(await screen.findByText('交班扎账'))
  await screen.findByText(/^「老人票」结果未知.*暂留的现金 ¥60.00 也还没有结清。仍要交班吗？$/)
  await user.click(screen.getByRole('button', { name: '交班' }))
  await screen.findByText('确认交班')
})

it('the shift page shows a shift that was opened in the page frame', async () => {
  const { user } = await openClient(PATH, MORNING)
  await screen.findByText('立即开班')
  // A plain string must match the whole text, so this finds the button in the frame and not 「立即开班」
  // on the page.
  await user.click(screen.getByText('开班'))
  await screen.findByText('交班扎账')
})

it.each(['开班', '立即开班'])(
  'the shift page shows the new shift even if the response to 「%s」 was lost',
  async (button) => {
    const { user, network } = await openClient(PATH, MORNING)
    await screen.findByText('立即开班')
    // The service opens the shift, but the page gets no response and has to find out the state by
    // another request.
    network.intercept('/api/v1/shift/open', loseReply)
    await user.click(screen.getByText(button))
    await screen.findByText('交班扎账')
    await screen.findByText('当班中 · 售票 0 张 / ¥0.00')
  },
)

it('the handover reports no difference when the cash is correct', async () => {
  const { user } = await openClient(PATH, MORNING)
  const spoken = recordSpeech()
  // The shift starts with 80.10 yuan in the till. This is part of the cash due but not of the
  // sales, which are announced as 0.00.
  await shiftApi.open({ cashCent: 8010 })
  await user.click(await screen.findByText('立即开班'))
  await screen.findByText('当前已有进行中的班次')

  await user.click(await screen.findByText('交班扎账'))
  await user.click(await screen.findByText('确认交班'))
  await screen.findByText('交班完成，账实相符')
  expect(spoken).toEqual(['交班完成，本班销售额 0.00 元，账实相符，请核对现金后离岗'])
})

it('the handover announces sales and difference even if the response and the history are lost', async () => {
  const { user, network } = await openClient(PATH, MORNING)
  await user.click(await screen.findByText('立即开班'))
  await sell(1, 'cash')
  await user.click(await screen.findByText('交班扎账'))
  const counted = await screen.findByLabelText('点钞金额（元）')
  await user.clear(counted)
  await user.type(counted, '50{Tab}')
  loseReplyAndRecord(network, '/api/v1/shift/close', '/api/v1/shift/history')
  // Recording starts only here, so the sentence for the opened shift is not in the list. With
  // 60.00 due and 50 counted, the difference is 10.00.
  const spoken = recordSpeech()
  await user.click(screen.getByText('确认交班'))
  await waitFor(() =>
    expect(spoken).toEqual(['交班完成，本班销售额 60.00 元，差额 10.00 元，请核对现金后离岗']),
  )
})

// Each share is rounded by itself, so three equal payments add up to 99 percent. A total of zero
// gives 0 instead of a division by zero, and a missing amount counts as zero.
it.each([
  [
    [1, 1, 1],
    [33, 33, 33],
  ],
  [
    [0, 0],
    [0, 0],
  ],
  [
    [9900, undefined, 100],
    [99, 0, 1],
  ],
])('paymentShares turns the payments %j into %j percent', (amounts, percents) => {
  const payments = amounts.map((amountCent) => ({ payMethod: 'wx', amountCent }))
  expect(paymentShares(payments).map(({ percent }) => percent)).toEqual(percents)
})
