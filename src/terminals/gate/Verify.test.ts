/*
 * Operates the gate page with imitated scans, typed numbers and member cards, and compares the
 * status panel, the counters and the stored records with what a visitor's entry should cause.
 * Tickets are sold through the API, while some tests reach into the demo service's data to pick a
 * suitable card or to restrict a ticket type. Replies can be held back or lost with `network`,
 * which shows how the page copes with responses that are late or missing. Since fast typing counts
 * as a scan, texts meant as manual input are pasted, and `waitAfterScan` separates a scan from
 * what follows.
 */
import { describe, expect, it, vi } from 'vitest'
import { fireEvent, waitAfterScan, loseReply, openClient, screen, waitFor, within } from '#testing'
import { cards, isRefundable, whyCardRefused } from '#demo/cards/cardBook'
import { ticketTypes } from '#demo/tickets/ticketTypes'
import { sellTickets } from '#testing/sales'
import { checkApi } from '@/core/api/checks'
import { cardApi } from '@/core/api/cards'
import { orderApi } from '@/core/api/orders'
import { shiftApi } from '@/core/api/shifts'

const NOW = '2027-03-09 10:00'

/** Sells an order for each quantity at a window, and returns the QR codes. */
async function sell(...quantities: number[]): Promise<string[]> {
  await shiftApi.open()
  const codes: string[] = []
  // Sells one order after the other, so the codes keep the order of the quantities: `sell(1, 2)`
  // returns the code for one person first, then the one for two.
  for (const qty of quantities) codes.push((await sellTickets(qty)).qrcode)
  return codes
}

const scanField = () => screen.findByLabelText<HTMLInputElement>('二维码')
const panel = () => within(screen.getByRole('status'))
const recent = () => screen.getAllByRole('listitem').map((line) => line.textContent)

describe('the gate', () => {
  it('accepts a paid ticket only once', async () => {
    const { user } = await openClient('/gate', { as: 'manager', now: NOW })
    const [code] = await sell(2)
    await waitFor(async () => expect(document.activeElement).toBe(await scanField()))
    await user.keyboard(`${code}{Enter}`)
    await waitFor(() => panel().getByText('核验通过'))
    expect(panel().getByText('人数').nextSibling?.textContent).toBe('2')

    vi.setSystemTime(new Date('2027-03-09T10:01'))
    await user.keyboard(`${code}{Enter}`)
    await waitFor(() => panel().getByText('重复核验'))
    // A repeat counts as a check but not as a refusal, so the total is more than the other two
    // figures together.
    screen.getByText('今日核验 2')
    screen.getByText('通过 1')
    screen.getByText('拒绝 0')
  })

  it('counts a late response, but keeps showing the newer visitor’s result', async () => {
    const { user, network } = await openClient('/gate', { as: 'manager', now: NOW })
    const [one, two] = await sell(1, 2)
    // Functions that let the held requests continue, in the order in which the requests were sent.
    const replies: Array<() => void> = []
    network.intercept('/api/v1/check/verify', async (pass) => {
      await new Promise<void>((release) => replies.push(release))
      return pass()
    })
    const field = await scanField()
    await user.type(field, `${one}{Enter}${two}{Enter}`)
    // Begins a third code, which the responses to the first two must not erase.
    await user.type(field, 'TP1.half')
    // Both requests have to be held before one is released, or `replies[1]` would not exist yet.
    await waitFor(() => expect(replies).toHaveLength(2))

    // The newer check is answered first. Its ticket for 2 people tells it apart from the older one
    // for 1.
    replies[1]!()
    await waitFor(() => expect(panel().getByText('人数').nextSibling?.textContent).toBe('2'))
    replies[0]!()
    await screen.findByText('今日核验 2')
    expect(recent()).toHaveLength(2)
    // Leaves real time in which the older result could still replace the newer one after a delay.
    await new Promise((shownLongEnough) => setTimeout(shownLongEnough, 1100))
    expect(panel().getByText('人数').nextSibling?.textContent).toBe('2')
    expect(field.value).toBe('TP1.half')
  })

  it('accepts scans also in the number field and in an open select, but not behind a dialog', async () => {
    const { user } = await openClient('/gate', { as: 'manager', now: NOW })
    const [one, two, three] = await sell(1, 1, 1)
    const number = await screen.findByLabelText<HTMLInputElement>('号码')
    await user.click(number)
    // Pasted, because digits typed this fast would count as a scan.
    await user.paste('138')
    await user.keyboard(`${one}{Enter}`)
    await screen.findByText('通过 1')
    // The scanned characters went to the check and left the text of this field unchanged.
    expect(number.value).toBe('138')
    expect(document.activeElement).toBe(number)

    await user.click(screen.getByRole('combobox', { name: '号码种类' }))
    await user.keyboard(`${two}{Enter}`)
    await screen.findByText('通过 2')

    await user.click(screen.getByRole('button', { name: /沈知远/ }))
    await user.click(screen.getByRole('menuitem', { name: '退出登录' }))
    const question = await screen.findByText('确定要退出登录吗？')
    // Enter could also press a button of the dialog. The question must stay open, and the total
    // must stay at 2.
    await user.keyboard(`${three}{Enter}`)
    expect(question.isConnected).toBe(true)
    screen.getByText('今日核验 2')
  })

  it('checks an ID card that is read into the number field', async () => {
    const { user } = await openClient('/gate', { as: 'manager', now: NOW })
    const verify = vi.spyOn(checkApi, 'verify')
    await user.click(await screen.findByLabelText('号码'))
    // The number typed at once counts as a card being read, so it is sent as an ID number although
    // the test selects no kind.
    await user.keyboard('11010519491231002X{Enter}')
    await waitFor(() => expect(verify).toHaveBeenCalled())
    expect(verify.mock.lastCall![0]).toMatchObject({ method: 'idcard', idNo: '11010519491231002X' })
  })

  // The first row has a lowercase x where the holder's number has a capital one. The second finds
  // the holder by phone number, under the kind for ID numbers. The third takes its number from the
  // sale.
  it.each([
    ['证件号', '110105 19491231 002x'],
    ['证件号', '138 0000 0001'],
    ['票号', ''],
  ])('finds a visitor by a %s that is typed with spaces: %s', async (kind, number) => {
    const { user } = await openClient('/gate', { as: 'manager', now: NOW })
    await shiftApi.open()
    const holder = { name: '李安', idNo: '11010519491231002X', phone: '13800000001', certType: 'idcard' }
    const sale = { ticketTypeId: 1, qty: 1, certs: [holder], channel: 'window' }
    const { orderNo } = await orderApi.create(sale)
    // The tickets and their numbers come with the reply to the payment.
    const { items } = await orderApi.pay({ orderNo, payMethod: 'wx' })
    await user.click(await screen.findByRole('combobox', { name: '号码种类' }))
    await user.click(await screen.findByRole('option', { name: kind }))
    await user.click(screen.getByLabelText('号码'))
    // Puts a space after each group of four digits, so that 12345678 would become '1234 5678 '.
    await user.paste(number || items![0]!.ticketNo.replace(/\d{4}/g, '$& '))
    await user.keyboard('{Enter}')
    await waitFor(() => panel().getByText('核验通过'))
  })

  it('shows no warning after a scan that ends with two Enters', async () => {
    const { user } = await openClient('/gate', { as: 'manager', now: NOW })
    // The second Enter follows the scan at once and must not be taken for an attempt to submit an
    // empty field.
    await user.type(await scanField(), 'TP1.some-ticket{Enter}{Enter}')
    await screen.findByText('今日核验 1')
    expect(document.querySelector('.el-message')).toBeNull()
  })

  it('shows a single warning while Enter is held down in an empty field', async () => {
    await openClient('/gate', { as: 'manager', now: NOW })
    for (const field of [await scanField(), screen.getByLabelText('号码')]) {
      // One press of the key, followed by two automatic repeats.
      for (const repeat of [false, true, true]) fireEvent.keyDown(field, { key: 'Enter', repeat })
    }
    await screen.findByText('请输入证件号 / 卡号 / 票号')
    // One message for each of the two fields, out of six key events.
    expect(document.querySelectorAll('.el-message')).toHaveLength(2)
  })

  it('stores the selected gate, and refuses tickets that are valid only at another one', async () => {
    const { router, user, service } = await openClient('/gate', { as: 'manager', now: NOW })
    const device = () => screen.findByRole('combobox', { name: '核验设备' })
    await user.click(await device())
    await user.click(await screen.findByRole('option', { name: /^SC-001/ }))
    // The selection has to outlast leaving the page and coming back.
    await router.replace('/login/gate')
    await router.replace('/gate')
    await device()
    await screen.findByText(/^SC-001/, { selector: '.el-select__placeholder *' })

    // Restricts the ticket type to gate 2 before the scan. The list is stored as JSON text, not as
    // an array.
    ticketTypes(service.world.tenant(1)).get(3).gateIds = '[2]'
    const [code] = await sell(1)
    await user.type(await scanField(), `${code}{Enter}`)
    await waitFor(() => panel().getByText(/^该票不能从此处入园/, { selector: '.detail' }))
  })

  it('shows a lost connection, and keeps the scanned text until the next scan', async () => {
    const { user, network } = await openClient('/gate', { as: 'manager', now: NOW })
    const [code] = await sell(1)
    const reconnect = network.disconnect('/api/v1/check/verify')
    const field = await scanField()
    await user.type(field, 'TP1.unread-ticket{Enter}')
    await waitFor(() => panel().getByText('核验异常'))
    screen.getByText('离线模式')
    screen.getByText('拒绝 1')
    expect(field.value).toBe('TP1.unread-ticket')

    reconnect()
    await user.click(field)
    // Typed while the old text is still in the field: the check can pass only if the new scan
    // replaces that text instead of being appended to it.
    await user.keyboard(`${code}{Enter}`)
    await waitFor(() => panel().getByText('核验通过'))
    screen.getByText('在线')
    expect(field.value).toBe('')
  })

  it('shows a hint for a used ticket if the response to its first check was lost', async () => {
    const { user, network } = await openClient('/gate', { as: 'manager', now: NOW })
    const [code] = await sell(1)
    // The check itself takes effect and uses up the ticket; only its reply is lost.
    const reconnect = network.intercept('/api/v1/check/verify', loseReply)
    await user.type(await scanField(), `${code}{Enter}`)
    await waitFor(() => panel().getByText('核验异常'))

    reconnect()
    vi.setSystemTime(new Date('2027-03-09T10:01'))
    // An Enter right after the scan could be ignored as the scan's second one. After the wait, it
    // submits the text that was kept in the field.
    await waitAfterScan()
    await user.keyboard('{Enter}')
    // `\1` demands the same time twice, such as 10:00:05 for both the entry and the unanswered
    // check. This ties the entry to the check made on this device.
    await waitFor(() => panel().getByText(/^该票已于 (10:00:\d\d) 入园；本机 \1 的核验没有收到答复/))
    expect(panel().queryByText(/请勿重复入园/)).toBeNull()
  })

  it('refuses a member card until it is activated', async () => {
    const { user } = await openClient('/gate', { as: 'manager', now: NOW })
    const { rows } = await cardApi.page({ pageNo: 1, pageSize: 40, activateStatus: 0, status: 1 })
    const { cardNo } = rows[0]!
    await user.click(await screen.findByText('会员卡核销'))
    await user.type(await screen.findByLabelText('会员卡号'), `${cardNo}{Enter}`)
    await waitFor(() => panel().getByText('会员卡未激活，请先到售票窗口或闸机激活', { selector: '.detail' }))

    await user.click(screen.getByText('会员卡激活'))
    await user.type(await screen.findByLabelText('待激活的卡号'), `${cardNo}{Enter}`)
    await waitFor(() => panel().getByText('激活成功'))
    // The record must name the gate as the place of activation, not merely be active.
    expect(await cardApi.detail(cardNo)).toMatchObject({ activateMode: 'GATE', activateGateId: 1 })

    await user.click(screen.getByText('会员卡核销'))
    await user.type(await screen.findByLabelText('会员卡号'), `${cardNo}{Enter}`)
    await waitFor(() => panel().getByText('核验通过'))
  })

  it('counts the entry for the family member whose ID card is read with the family card', async () => {
    const { user, service } = await openClient('/gate', { as: 'manager', now: NOW })
    const park = service.world.tenant(1)
    // Needs a second member, and a card that would not be refused for some other reason.
    const { cardNo, members } = cards(park).where(
      (card) => card.members.length > 1 && !whyCardRefused(park, card),
    )[0]!
    // Reads the counts anew at each call, from the same member objects that the service updates.
    const entries = () => members.map(({ usedTimes }) => usedTimes)
    const [first, second, ...others] = entries()
    await user.click(await screen.findByText('会员卡核销'))
    await user.keyboard(`${members[1]!.certNo}{Enter}`)
    // Keeps the ID card and the family card apart as two scans.
    await waitAfterScan()
    await user.keyboard(`${cardNo}{Enter}`)
    await waitFor(() => panel().getByText('核验通过'))
    // Only the second member's count grows, for example from [3, 0, 1] to [3, 1, 1].
    expect(entries()).toEqual([first, second! + 1, ...others])
  })

  // Neither case gets a reply. With `loseReply` the card is activated all the same, while the
  // rejection stops the request before it arrives, so the card's record differs when
  // `activateCard` looks it up.
  it.each([
    ['successful', loseReply, '激活成功'],
    ['failed', () => Promise.reject(new TypeError('no connection')), '激活失败'],
  ])(
    'shows an activation without a response as %s if the card’s record says so',
    async (_name, reply, sentence) => {
      const { user, network, service } = await openClient('/gate', { as: 'gate01', now: NOW })
      // The failed case relies on a card that is not active yet, since an active record would be
      // reported as a success.
      const { cardNo } = cards(service.world.tenant(1)).where(isRefundable)[0]!
      network.intercept('/api/v1/card/activate', reply)
      await user.click(await screen.findByText('会员卡激活'))
      await user.type(await screen.findByLabelText('待激活的卡号'), `${cardNo}{Enter}`)
      await waitFor(() => panel().getByText(sentence))
    },
  )
})
