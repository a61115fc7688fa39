/*
 * Drives the sale page by keyboard, mouse and simulated card scans, against a demo service whose
 * orders, prices and sale modes the tests can read and change. A test usually opens a shift, puts
 * tickets in the cart, opens the checkout with F9, and then checks the focus, the messages and the
 * totals that the service booked. Network intercepts refuse, delay or lose single replies until
 * the function they return is called. A card scan is just fast typing that ends with Enter, so the
 * tests have to keep scans and other keys apart in time.
 */
import { describe, expect, it, vi } from 'vitest'
import { fireEvent, waitAfterScan, loseReply, openClient, screen, waitFor, within } from '#testing'
import { orderBook } from '#demo/orders/orderBook'
import { saleModes } from '#demo/saleModes/saleModeCalendar'
import { ticketTypes } from '#demo/tickets/ticketTypes'
import { shiftApi } from '@/core/api/shifts'
import { goLogin } from '@/core/session/goLogin'
import { useCartStore } from '../shared/cart'
import { useShiftStore } from '../shared/shift'

const PATH = '/seller/sell'
/**
 * The second last digit of an ID number tells the sex, even for female and odd for male. It is 2
 * here and 1 in OTHER_ID, which is why the reader messages below expect 女 for the one and 男 for
 * the other.
 */
const ID = '110105199003070025'
const OTHER_ID = '110105198504120014'
const CHILD_ID = '110105201208201033'

type Client = Awaited<ReturnType<typeof openClient>>

/**
 * The name becomes part of a regular expression without escaping, so a caller can pass a pattern
 * such as 老人.*免实名, and the dot in 景区 . 栈道 matches any character. The pattern must fit exactly one
 * button, because findByRole rejects when several match.
 */
const ticket = (name: string) => screen.findByRole('button', { name: new RegExp(`^${name}`) })
/**
 * Asks the service instead of reading the page, so the totals show what was really booked.
 */
const currentShift = () => shiftApi.current()

/** Opens the page and a shift. */
async function openSalePage() {
  const client = await openClient(PATH, { as: 'seller01' })
  await client.user.click(await screen.findByRole('button', { name: '立即开班' }))
  await screen.findByText('开班成功，可以售票了')
  return client
}

/** Adds a ticket of each type to the cart, and opens the checkout. */
async function openCheckout({ user }: Client, ...names: string[]) {
  // The clicks run one after the other, and a name that is given twice adds two tickets. The order
  // of the names matters to tests that make the first or second request fail, because the checkout
  // works through the lines in this order.
  for (const name of names) await user.click(await ticket(name))
  await user.keyboard('{F9}')
  await screen.findByRole('dialog', { name: '结算出票' })
}

/** Waits longer than a scanner pauses within a code, so that the next keys count as a new scan. */
const pause = () => new Promise((resolve) => setTimeout(resolve, 600))

/** Holds back the responses of the card reader until the returned function is called. */
function holdCardResponses(network: Client['network']): () => void {
  let release = () => {}
  // The executor runs at once, so release already resolves the promise when it is returned below.
  // All held requests wait for this one promise; after the release, later requests pass without
  // delay.
  const released = new Promise<void>((resolve) => (release = resolve))
  network.intercept('/api/v1/device/', (pass) => released.then(pass))
  return release
}

/**
 * The cast is only for the compiler, as the focus can also be on a button. Then placeholder is
 * undefined, and the button has to be recognised by its textContent, which is empty for an input.
 */
const focused = () => document.activeElement as HTMLInputElement

/** Reads an ID card without the reader dialog, and returns the ID numbers of all holders. */
async function readCard({ network, user }: Client, idNo: string): Promise<string[]> {
  // Keeps the scan apart from the keys before it, so callers can read several cards in a row
  // without a pause of their own.
  await waitAfterScan()
  await user.keyboard(`${idNo}{Enter}`)
  // The page shows the scanned number before the service has replied. Without this wait, the
  // returned numbers could be those of a card that is still being loaded.
  await network.answered()
  // The array has one entry per holder in page order, with an empty string for a holder without a
  // number. Comparing the whole array therefore also shows when a card landed at the wrong holder.
  return screen.getAllByPlaceholderText<HTMLInputElement>('身份证号').map(({ value }) => value)
}

describe('the sale page', () => {
  it('can be used without a mouse, from opening the shift to the result', async () => {
    const client = await openSalePage()
    const { user } = client
    await waitFor(() => expect(focused().textContent).toMatch(/^成人票/))
    // Enter adds the focused 成人票, two steps to the right lead to 老人, and the second Enter adds
    // that. Only the first of the two needs a name, so the form has a single holder.
    await user.keyboard('{Enter}{ArrowRight}{ArrowRight}{Enter}')
    await user.keyboard('{F9}')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    await user.keyboard('李安{Enter}')
    expect(focused().placeholder).toBe('身份证号')
    // Pasted and not typed, because these digits typed quickly and followed by Enter would count
    // as a card scan.
    await user.paste(ID)
    await user.keyboard('{Enter}')
    expect(focused().textContent).toContain('确认收款并出票')

    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    await user.keyboard('200')
    // An ID card that is read now must not change the cash.
    await pause()
    await user.keyboard(`${ID}{Enter}`)
    await screen.findByText(/^没有待填写的游客/)
    expect(focused().value).toBe('200')
    await waitAfterScan()
    await user.keyboard('{Enter}')
    await screen.findByText('收款成功，共出票 2 张')
    // The tickets cost 120 + 60 = 180, so 20 of the 200 go back. The shift below counts the 18000
    // cents that stay in the till, and not the 20000 handed over.
    screen.getByText('实收 ¥180.00 · 找零 ¥20.00')
    expect(await currentShift()).toMatchObject({ saleQty: 2, saleAmountYuan: '180.00', cashCent: 18_000 })
    await screen.findByText('点击左侧票型加入清单')

    await user.click(screen.getByRole('button', { name: '继续售票' }))
    // The focus returns to the ticket type that was added last, and not to the first one, so the
    // seller can go on from there.
    await waitFor(() => expect(focused().textContent).toMatch(/^老人/))
  })

  it('fills in the next holder from the card reader, with and without the reader dialog', async () => {
    const client = await openSalePage()
    const { user } = client
    await openCheckout(client, '成人票', '成人票')
    const names = () => screen.getAllByPlaceholderText<HTMLInputElement>('姓名').map(({ value }) => value)
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    // Without the dialog, the scan goes to the page itself, although a name field has the focus.
    // The digits must not end up in that field, which the check of the first name confirms.
    await user.keyboard(`${ID}{Enter}`)
    await screen.findByText(/^已读取 .+（女·\d+岁），本证还可购 3 张$/)
    expect(names()[0]).toMatch(/^[^\d]{2,4}$/)

    await user.click(screen.getAllByRole('button', { name: '刷身份证' })[1]!)
    await screen.findByText('请将身份证放置于读卡区')
    await waitFor(() => expect(focused().getAttribute('aria-label')).toBe('身份证读卡器的输入'))
    // An invalid input must leave the dialog open and ready, since the next scan follows without
    // another click.
    await user.keyboard('123{Enter}')
    await screen.findByText('未识别到有效的身份证，请重新放置')
    await user.keyboard(`${OTHER_ID}{Enter}`)
    await screen.findByText(/^已读取 .+（男·\d+岁），本证还可购 3 张$/)
    expect(names()[1]).toMatch(/^[^\d]{2,4}$/)
    // With the last holder complete, nothing is left to fill in, so the focus moves on to the
    // submit button.
    await waitFor(() => expect(focused().textContent).toContain('确认收款并出票'))
  })

  it('copies only the phone number from the holder above', async () => {
    const client = await openSalePage()
    const { user } = client
    await openCheckout(client, '成人票', '成人票')
    // Holders are counted from 1, as in the label of their group. Each has three text boxes in the
    // order name, ID number, phone, and the loop below fills them in by this order.
    const holder = (number: number) => within(screen.getByRole('group', { name: `成人票第 ${number} 位` }))
    const fields = (number: number) => holder(number).getAllByRole<HTMLInputElement>('textbox')
    for (const [index, text] of ['李安', ID, '13800000001'].entries()) {
      await user.click(fields(1)[index]!)
      await user.paste(text)
    }
    await user.click(holder(2).getByRole('button', { name: '复制上一位的手机号' }))
    // Name and ID number stay empty, because they belong to one person, while a group can share a
    // phone number.
    expect(fields(2).map(({ value }) => value)).toEqual(['', '', '13800000001'])
  })

  it('fills in the focused holder from the card reader, or the next incomplete one', async () => {
    const client = await openSalePage()
    const { user } = client
    await openCheckout(client, '成人票', '成人票', '儿童票')
    const names = screen.getAllByPlaceholderText('姓名')
    // The focus decides first: the card goes to the third holder although the two before it are
    // still empty.
    await user.click(names[2]!)
    await user.keyboard(`${CHILD_ID}{Enter}`)
    await screen.findByDisplayValue(CHILD_ID)
    await user.click(names[0]!)
    await user.keyboard('李安{Enter}')
    await user.paste(ID)
    await pause()
    // The focus is still on the first holder, but that one is complete by now. The card therefore
    // goes to the next incomplete holder, the second, and not to the third, who already has the
    // child's card.
    await user.keyboard(`${OTHER_ID}{Enter}`)
    await screen.findByDisplayValue(OTHER_ID)
    const numbers = screen.getAllByPlaceholderText<HTMLInputElement>('身份证号').map(({ value }) => value)
    expect(numbers).toEqual([ID, OTHER_ID, CHILD_ID])
  })

  it('lets the seller go on while the name of an ID card is loaded', async () => {
    const client = await openSalePage()
    const { network, user } = client
    await openCheckout(client, '成人票', '成人票')
    // From here on no card gets its name until the release, so everything up to there happens
    // while both cards are still being loaded.
    const releaseCards = holdCardResponses(network)
    const [phone] = screen.getAllByPlaceholderText<HTMLInputElement>('手机号')
    await user.type(phone!, '13800')
    for (const idNo of [ID, OTHER_ID]) {
      await pause()
      await user.keyboard(`${idNo}{Enter}`)
      // Uses getBy and not findBy on purpose: the number has to be there right after the scan,
      // without waiting for the service.
      screen.getByDisplayValue(idNo)
    }
    await pause()
    // Completes 13800 to 13800138000. This only works if the two scans neither moved the focus out
    // of the phone field nor left digits in it.
    await user.keyboard('138000')
    expect(phone!.value).toBe('13800138000')
    // All numbers are filled in, but the names are not loaded yet, so the checkout must refuse to
    // start. The last check makes sure that no order was sent.
    await user.click(screen.getByRole('button', { name: '确认收款并出票' }))
    await screen.findByText('正在读取身份证，请稍候')
    const button = focused()
    releaseCards()
    await waitFor(() => expect(screen.queryAllByDisplayValue('读取中…')).toEqual([]))
    // The replies arrive after the seller has moved on, so they may fill in the names but must not
    // move the focus.
    expect(focused()).toBe(button)
    expect(network.calls).not.toContain('POST /api/v1/order/create')
  })

  it('keeps the focus when a scanned code is no ID card', async () => {
    const client = await openSalePage()
    await openCheckout(client, '成人票')
    const name = screen.getByPlaceholderText<HTMLInputElement>('姓名')
    await waitFor(() => expect(focused()).toBe(name))
    await client.user.keyboard('TKW27030900001{Enter}')
    await screen.findByText('身份证读取失败')
    // The code was typed into the focused name field, so the page has to remove its characters
    // again and leave the focus where it was.
    expect([focused(), name.value]).toEqual([name, ''])
    await waitAfterScan()
    await client.user.keyboard(`${ID}{Enter}`)
    await screen.findByDisplayValue(ID)
    await client.network.answered()

    await client.user.keyboard('{F8}')
    const cash = await screen.findByLabelText<HTMLInputElement>('实收现金（元）')
    await waitFor(() => expect(focused()).toBe(cash))
    await waitAfterScan()
    await client.user.keyboard('TKW27030900001{Enter}')
    await waitAfterScan()
    // The code contains digits that a number field would accept. The amount must be exactly 200,
    // with none of them before it.
    await client.user.keyboard('200')
    expect(Number(cash.value)).toBe(200)

    await client.user.tab()
    // The same again after the seller has clicked into a field that already holds 200. The new
    // amount has to replace the old one, and not give 200300.
    await client.user.click(cash)
    await waitAfterScan()
    await client.user.keyboard('TKW27030900001{Enter}')
    await waitAfterScan()
    await client.user.keyboard('300')
    expect(Number(cash.value)).toBe(300)
  })

  it('replaces a complete holder only after a click on the name or ID number', async () => {
    const client = await openSalePage()
    const { user } = client
    await openCheckout(client, '成人票', '成人票')
    const numbers = screen.getAllByPlaceholderText<HTMLInputElement>('身份证号')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    expect(await readCard(client, ID)).toEqual([ID, ''])
    // This click marks the complete holder for replacement, but for one card only: OTHER_ID
    // replaces the first holder, and the card after it goes to the empty second one.
    await user.click(numbers[0]!)
    expect(await readCard(client, OTHER_ID)).toEqual([OTHER_ID, ''])
    expect(await readCard(client, ID)).toEqual([OTHER_ID, ID])

    // A click on another control of a holder doesn't ask for a replacement. Both holders are
    // complete, so the third card has no place to go and only a message appears.
    await user.click(screen.getAllByRole('button', { name: '复制上一位的手机号' })[1]!)
    expect(await readCard(client, CHILD_ID)).toEqual([OTHER_ID, ID])
    await screen.findByText('没有待填写的游客；要更换证件，请先点选那位游客')
  })

  it('does not replace a holder typed by hand, nor one whom the seller has corrected', async () => {
    const client = await openSalePage()
    const { user } = client
    await openCheckout(client, '成人票', '成人票', '成人票')
    const [name] = screen.getAllByPlaceholderText<HTMLInputElement>('姓名')
    const numbers = screen.getAllByPlaceholderText<HTMLInputElement>('身份证号')
    await user.click(name!)
    await user.paste('李安')
    await user.click(numbers[0]!)
    await user.paste(ID)
    // The browser sends these events when the seller looks into another window and returns.
    fireEvent.focusOut(numbers[0]!)
    fireEvent.focusIn(numbers[0]!)
    expect(await readCard(client, OTHER_ID)).toEqual([ID, OTHER_ID, ''])

    await user.click(name!)
    // The click on the name would allow a replacement, but the edit after it takes that back,
    // since the seller has now corrected this holder by hand. The card goes to the third holder.
    await user.paste('娜')
    await user.tab()
    expect(await readCard(client, CHILD_ID)).toEqual([ID, OTHER_ID, CHILD_ID])
    expect(name!.value).toBe('李安娜')
  })

  it('replaces a wrong card that the seller clicked while its name was being loaded', async () => {
    const client = await openSalePage()
    const { network, user } = client
    await openCheckout(client, '成人票', '成人票')
    const numbers = screen.getAllByPlaceholderText<HTMLInputElement>('身份证号')
    // Holds back each request on its own, unlike holdCardResponses, so that a test can answer the
    // cards in a different order than it scanned them.
    const releases: (() => void)[] = []
    network.intercept('/api/v1/device/', (pass) =>
      new Promise<void>((resolve) => releases.push(resolve)).then(pass),
    )
    const read = async (idNo: string) => {
      await waitAfterScan()
      await user.keyboard(`${idNo}{Enter}`)
      // The index is taken right after the scan, when its request is the latest one. The returned
      // function thus answers this card even if others were scanned in the meantime.
      const number = releases.length - 1
      return async () => {
        releases[number]!()
        await network.answered()
      }
    }
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    const answerWrong = await read(OTHER_ID)
    await user.click(numbers[0]!)
    const answerRight = await read(ID)
    // The right card is answered first and the wrong one last. The late reply belongs to a card
    // that has been replaced, so it must neither overwrite the first holder nor fill in the
    // second.
    await answerRight()
    await answerWrong()
    expect(numbers.map(({ value }) => value)).toEqual([ID, ''])

    const answerWrongChild = await read(OTHER_ID)
    // Now the reply arrives between the click and the next scan. The click was made while the card
    // was loading, and must still count after its name has been filled in.
    await user.click(numbers[1]!)
    await answerWrongChild()
    const answerChild = await read(CHILD_ID)
    await answerChild()
    expect(numbers.map(({ value }) => value)).toEqual([ID, CHILD_ID])
  })

  it('accepts the card of one person for two tickets, also while it is still being loaded for the first', async () => {
    const client = await openSalePage()
    const { network, user } = client
    await openCheckout(client, '成人票', '成人票')
    const numbers = screen.getAllByPlaceholderText<HTMLInputElement>('身份证号')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    await readCard(client, OTHER_ID)
    const releaseCards = holdCardResponses(network)
    await waitAfterScan()
    await user.keyboard(`${ID}{Enter}`)
    // The same card is still being loaded for the second holder. The click marks the first one,
    // who has another card, so the second scan of ID must replace that card and not be dropped as
    // a repetition.
    await user.click(numbers[0]!)
    await waitAfterScan()
    await user.keyboard(`${ID}{Enter}`)
    releaseCards()
    await waitFor(() => expect(screen.queryAllByDisplayValue('读取中…')).toEqual([]))
    expect(numbers.map(({ value }) => value)).toEqual([ID, ID])
  })

  it('does not sell to a holder whose replacement could not be read, and stays in the remark', async () => {
    const client = await openSalePage()
    const { network, user } = client
    await openCheckout(client, '成人票')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    await readCard(client, ID)
    // Only the reading of cards fails from here on, and it stays that way to the end of the test.
    network.disconnect('/api/v1/device/idcard/read')
    await user.click(screen.getByPlaceholderText('身份证号'))
    await waitAfterScan()
    await user.keyboard(`${OTHER_ID}{Enter}`)
    await screen.findByText(/^无法连接/)
    await waitAfterScan()
    await user.keyboard('{Enter}')
    // The previous card was complete, but it doesn't come back after the failed replacement.
    // Otherwise the ticket would be sold to the person whom the seller wanted to replace.
    await screen.findByText('「成人票」第 1 位游客的姓名与证件号未填完整')

    await user.click(screen.getByLabelText('备注'))
    await waitAfterScan()
    // The remark is no field of a holder, but a scan must not take the focus away from it either,
    // even though this card can't be read.
    await user.keyboard(`${OTHER_ID}{Enter}`)
    expect(focused()).toBe(screen.getByLabelText('备注'))
  })

  it('removes the number of an ID card that could not be read', async () => {
    const client = await openSalePage()
    await openCheckout(client, '成人票')
    client.network.disconnect('/api/v1/device/idcard/read')
    await pause()
    await client.user.keyboard(`${ID}{Enter}`)
    await screen.findByText(/^无法连接/)
    // The number is shown as soon as it is scanned, so a failure has to remove it again, together
    // with the text that stands in the name field during loading.
    expect(screen.queryByDisplayValue(ID)).toBeNull()
    expect(screen.getByPlaceholderText<HTMLInputElement>('姓名').value).toBe('')
  })

  it('keeps the cart when the checkout is cancelled or the seller visits another page', async () => {
    const client = await openSalePage()
    await openCheckout(client, '老人')
    // This ticket needs no name, so the checkout starts at the submit button.
    await waitFor(() => expect(focused().textContent).toContain('确认收款并出票'))
    await client.user.keyboard('{Escape}')
    await waitFor(() => expect(focused().textContent).toMatch(/^老人/))
    await client.user.click(screen.getByRole('link', { name: '我的班次' }))
    await screen.findByRole('button', { name: '交班扎账' })
    await client.user.click(screen.getByRole('link', { name: '售票开单' }))
    await waitFor(() => expect(focused().textContent).toMatch(/^成人票/))
    await client.user.keyboard('{ArrowRight}{ArrowRight}{Enter}{F9}')
    // Two tickets prove that the first one survived both the cancelled checkout and the visit to
    // the other page. They share one line, and so become one order.
    await screen.findByText(/^2 张票 · 将生成 1 笔订单/)
  })

  it('refuses a sale without an open shift', async () => {
    // Opens the client directly, because openSalePage would open a shift. The refusal must come
    // before any order request is sent.
    const client = await openClient(PATH, { as: 'seller01' })
    await openCheckout(client, '老人')
    await client.user.click(screen.getByText('确认收款并出票'))
    await screen.findByText('当前未开班，请先开班再售票')
    expect(client.network.calls.filter((call) => call.includes('/order/'))).toEqual([])
  })
})

describe('the sale page after an error', () => {
  it('does not focus the ticket types while the checkout is open', async () => {
    const client = await openSalePage()
    await openCheckout(client, '老人')
    // The button has to be looked up and watched before the shift fails, so that an attempt to
    // focus it during the failure or after the recovery is recorded.
    const focus = vi.spyOn(await ticket('老人'), 'focus')
    // In a browser, a disabled control loses the focus to the body.
    const noFocus = vi.spyOn(document, 'activeElement', 'get').mockReturnValue(document.body)
    const restore = client.network.intercept('/api/v1/shift/current', loseReply)
    await useShiftStore().refresh()
    await screen.findByText('班次没有查到，暂时不能售票')
    restore()
    // The second, successful load enables the page again. That is a moment when it could give the
    // focus back to the ticket types, which would take it out of the open dialog.
    await useShiftStore().refresh()
    await waitFor(() => expect(screen.queryByText('班次没有查到，暂时不能售票')).toBeNull())
    noFocus.mockRestore()
    expect(focus).not.toHaveBeenCalled()
  })

  it('focuses the field that has to be filled in', async () => {
    const client = await openSalePage()
    await openCheckout(client, '成人票')
    await client.user.click(screen.getByText('确认收款并出票'))
    await screen.findByText('「成人票」第 1 位游客的姓名与证件号未填完整')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
  })

  it('accepts another ID card after the service refused the first one', async () => {
    const client = await openSalePage()
    const { network, user } = client
    await openCheckout(client, '成人票')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    await readCard(client, ID)
    // A refusal by the service is a normal HTTP response with a code and a message in its body.
    // The page knows from it that nothing was sold, unlike after a lost reply.
    const restore = network.intercept('/api/v1/order/create', async () =>
      Response.json({ code: 3302, msg: '证件已达上限' }),
    )
    await waitAfterScan()
    await user.keyboard('{Enter}')
    await screen.findByText('成人票 — 证件已达上限')
    restore()
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    // The holder is complete, but no click is needed this time: after the refusal, the focus is
    // back on the only holder, and the new card replaces the refused one.
    await user.keyboard(`${OTHER_ID}{Enter}`)
    await screen.findByDisplayValue(OTHER_ID)
    await network.answered()
    await waitAfterScan()
    await user.keyboard('{Enter}')
    await screen.findByText('收款成功，共出票 1 张')
  })

  it('lets the seller choose whose ID card to replace after the service refused one of several', async () => {
    const client = await openSalePage()
    const { user } = client
    await openCheckout(client, ...Array<string>(4).fill('成人票'))
    for (const _ of '1234') {
      await waitFor(() => expect(focused().placeholder).toBe('姓名'))
      expect(focused().value).toBe('')
      await user.keyboard(`${ID}{Enter}`)
      // The focus moves to the next holder's empty name after each card. After the fourth card it
      // is on the submit button, whose value is empty too, so the same check ends every round.
      await waitFor(() => expect(focused().value).toBe(''))
    }
    await waitFor(() => expect(focused().textContent).toContain('确认收款并出票'))
    await waitAfterScan()
    await user.keyboard('{Enter}')
    await screen.findByText(/^成人票 — .*最多可购 3 张/)
    // All four holders have the same card, and the limit is three. The page can't know whose card
    // is the wrong one, so it focuses the retry button instead of a name, and the seller picks the
    // fourth holder.
    await waitFor(() => expect(focused().textContent).toContain('重试失败项'))
    await user.click(screen.getAllByPlaceholderText('身份证号')[3]!)
    await waitAfterScan()
    await user.keyboard(`${OTHER_ID}{Enter}`)
    await waitFor(() => expect(focused().textContent).toContain('重试失败项'))
    await waitAfterScan()
    await user.keyboard('{Enter}')
    await screen.findByText('收款成功，共出票 4 张')
  })

  it('holds the cash for tickets with an unknown result, and confirms them when the service is back', async () => {
    const client = await openSalePage()
    const { network, user } = client
    await openCheckout(client, '老人', '夜游潮音')
    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    await user.keyboard('200')
    let payments = 0
    // The counter is 0 for the first payment, which passes. The replies to later ones are lost, so
    // 老人 is paid and the result of 夜游潮音 stays unknown.
    const restore = network.intercept('/api/v1/order/pay', (pass) => (payments++ ? loseReply(pass) : pass()))
    await user.click(screen.getByText('确认收款并出票'))
    const result = within(await screen.findByRole('dialog', { name: '部分票型结果未知' }))
    result.getByText('夜游潮音 — 结果未知，请重试确认')
    // The three amounts add up to the cash handed over: 60 + 95 + 45 = 200. The 45 are neither
    // booked nor returned until the result is known.
    result.getByText('实收 ¥60.00 · 找零 ¥95.00 · 暂留 ¥45.00，结果确认后结清')

    await user.click(result.getByRole('button', { name: '继续售票' }))
    await screen.findByText(/^「夜游潮音」结果未知，可能已经收款出票.*仍要接待下一位游客吗？$/)
    await user.click(screen.getByRole('button', { name: '返回' }))

    restore()
    await user.click(result.getByRole('button', { name: '重试确认' }))
    await screen.findByText('1 张票 · 将生成 1 笔订单（每票型一笔）')
    const payment = within(screen.getByRole('region', { name: '收款' }))
    // The held 45 already cover the remaining line, so there is nothing to collect and no field
    // for cash. Asking again would charge the customer twice.
    payment.getByText('¥0.00')
    payment.getByText(/现金 ¥45.00，结果确认前请勿重复收取/)
    expect(payment.queryByLabelText('实收现金（元）')).toBeNull()
    // Several elements can show this text at the same time, so the selector picks the button of
    // the checkout dialog.
    await user.click(screen.getByText('重试确认', { selector: '#checkout-submit *' }))
    await screen.findByText('出票完成')
    // 60 + 45 gives 10500 cents. toMatchObject compares the length of arrays, so the single entry
    // with a count of 2 also proves that both lines were paid in the same way and none of them
    // twice.
    expect(await currentShift()).toMatchObject({ saleQty: 2, cashCent: 10_500, payBreakdown: [{ count: 2 }] })
  })

  it('shows the change only once, even if the response is lost several times', async () => {
    const client = await openSalePage()
    const { network, user } = client
    await openCheckout(client, '夜游潮音')
    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    await user.keyboard('100')
    const restore = network.intercept('/api/v1/order/pay', loseReply)
    for (const times of [1, 2, 3]) {
      await user.keyboard('{Enter}')
      // Each attempt leaves its own message, so their number shows that this attempt has ended and
      // not just an earlier one.
      await waitFor(() => expect(screen.getAllByText('结果未知，请重试确认')).toHaveLength(times))
      await waitFor(() => expect(focused().textContent).toContain('重试确认'))
      // The change would be 100 − 45 = 55. It must not appear after each failed attempt, or the
      // seller could hand it out several times.
      expect(screen.queryByText(/¥55.00/)).toBeNull()
    }
    // The customer leaves while the result is still unknown.
    await user.keyboard('{Escape}')
    await user.click(await screen.findByRole('button', { name: '接待下一位游客' }))
    // Now that the customer leaves, the 55 are returned once, and 45 stay behind for the line with
    // the unknown result.
    await screen.findByText(/^请退还 ¥55.00/)
    await user.click(screen.getByRole('button', { name: '知道了' }))

    restore()
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
    await user.keyboard('{F9}')
    await waitFor(() => expect(focused().textContent).toContain('重试确认'))
    await user.keyboard('{Enter}')
    // The confirmation uses the held 45, so it shows no change any more.
    await screen.findByText('实收 ¥45.00')
  })

  it('asks only for the rest, and repeats a lost phone payment as a phone payment', async () => {
    const client = await openSalePage()
    const { network, user } = client
    await openCheckout(client, '夜游潮音', '老人')
    let payments = 0
    // The reply to the first order is lost and the second order is refused, so the two lines need
    // different treatment on the retry.
    const restore = network.intercept('/api/v1/order/create', async (pass) =>
      payments++ ? Response.json({ code: 3302, msg: '余票不足' }) : loseReply(pass),
    )
    await user.click(screen.getByText('确认收款并出票'))
    await screen.findByText(/ — 余票不足$/)
    restore()
    const payment = within(screen.getByRole('region', { name: '收款' }))
    // Only the refused 老人 has to be collected again. The 45 of 夜游潮音 may already have been paid by
    // phone, so that payment is repeated as it was, whatever the seller selects now.
    payment.getByText('¥60.00')
    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    await user.keyboard('100{Enter}')
    // 45 by phone and 60 in cash make 105 received. The change comes from the cash alone: 100 − 60
    // = 40.
    await screen.findByText('实收 ¥105.00 · 找零 ¥40.00')
    expect(await currentShift()).toMatchObject({
      cashCent: 6000,
      payBreakdown: [
        { payMethod: 'wx', amountCent: 4500 },
        { payMethod: 'cash', amountCent: 6000 },
      ],
    })
  })

  it('shows how much held cash to return when the service finally refuses the line', async () => {
    const client = await openSalePage()
    const { network, user } = client
    await openCheckout(client, '老人', '夜游潮音')
    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    await user.keyboard('500')
    let payments = 0
    network.intercept('/api/v1/order/pay', async (pass) => {
      payments += 1
      if (payments === 1) return pass()
      // A TypeError is what fetch throws when the connection fails. The page must treat the second
      // payment as unknown, while the third one gets a definite refusal.
      if (payments === 2) throw new TypeError('lost on the way')
      return Response.json({ code: 3302, msg: '订单不能支付' })
    })
    await user.click(screen.getByText('确认收款并出票'))
    await screen.findByText(/暂留 ¥45.00，结果确认后结清/)
    await user.click(screen.getByText('重试确认', { selector: '#sale-retry *' }))
    await screen.findByText('1 张票 · 将生成 1 笔订单（每票型一笔）')
    await user.click(screen.getByText('重试确认', { selector: '#checkout-submit *' }))
    await screen.findByText(/^请退还 ¥45.00/)
    // As long as the message about the 45 is open, the payment method is locked. After the seller
    // has confirmed it, the line is an ordinary refused one and can be paid in any way.
    expect(screen.getByRole<HTMLInputElement>('radio', { name: '微信' }).disabled).toBe(true)
    await user.click(screen.getByRole('button', { name: '知道了' }))
    await screen.findByText('夜游潮音 — 订单不能支付')
    await waitFor(() =>
      expect(screen.getByRole<HTMLInputElement>('radio', { name: '微信' }).disabled).toBe(false),
    )
  })

  it('returns the cash of both attempts when the service refuses all remaining lines', async () => {
    const client = await openSalePage()
    const { network, user } = client
    await openCheckout(client, '夜游潮音', '老人', '景区 . 栈道')
    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    const refuse = async () => Response.json({ code: 3302, msg: '余票不足' })
    const lose = () => Promise.reject(new TypeError('lost on the way'))
    // Both lists are used up from the front, and undefined lets a request pass. First attempt:
    // 夜游潮音 is created but its payment is lost, 老人 is refused, 景区 . 栈道 is created and paid. On the
    // retry, 夜游潮音 already has an order and only its payment is refused, while the creation of 老人
    // is refused again.
    const creations = [undefined, refuse, undefined, refuse]
    const payments = [lose, undefined, refuse]
    network.intercept('/api/v1/order/create', (pass) => (creations.shift() ?? pass)())
    network.intercept('/api/v1/order/pay', (pass) => (payments.shift() ?? pass)())
    await user.keyboard('300{Enter}')
    await screen.findByText(/暂留 ¥45.00，结果确认后结清/)
    await user.click(screen.getByText('重试确认', { selector: '#sale-retry *' }))
    await waitFor(() => expect(focused().type).toBe('number'))
    await user.keyboard('100{Enter}')
    // The 45 held since the first attempt and the 100 of the second make 145, as neither of the
    // two lines was sold.
    await screen.findByText(/^请退还 ¥145.00/)
    // No button has the focus, so that repeated Enter doesn't close the message unread.
    await pause()
    expect(focused().matches('button')).toBe(false)
    await user.keyboard('{Escape}')
    await waitFor(() => expect(screen.queryByText(/^请退还 ¥/)).toBeNull())
  })

  // A reply can be lost at either step. In both cases the retry must finish the same sale, and not
  // start a second order or pay twice.
  it.each([
    ['the order', '/api/v1/order/create'],
    ['the payment', '/api/v1/order/pay'],
  ])('creates only one paid order when the response to %s was lost', async (_step, path) => {
    const client = await openSalePage()
    const { network, user, service } = client
    // Counted before the sale, because the order book may already contain orders. The last check
    // then allows exactly one more.
    const before = orderBook(service.world.tenant(1)).orders.length
    await openCheckout(client, '老人')
    const restore = network.intercept(path, loseReply)
    await user.click(screen.getByText('确认收款并出票'))
    await screen.findByText('老人 / 学生优待票 — 结果未知，请重试确认')

    restore()
    await waitFor(() => expect(focused().textContent).toContain('重试确认'))
    await user.keyboard('{Enter}')
    await screen.findByText('收款成功，共出票 1 张')
    expect(await currentShift()).toMatchObject({ saleQty: 1, payBreakdown: [{ count: 1 }] })
    expect(orderBook(service.world.tenant(1)).orders).toHaveLength(before + 1)
  })

  it('pays the existing order when the first payment was declined', async () => {
    const client = await openSalePage()
    const { network, user } = client
    await openCheckout(client, ...Array<string>(3).fill('成人票'))
    // Three cards of the same person use up the limit of three. Each round waits until the focus
    // has left the scanned card, so that the next scan goes to the next holder.
    for (const _ of '123') {
      await waitFor(() => expect(focused().placeholder).toBe('姓名'))
      await user.keyboard(`${ID}{Enter}`)
      await waitFor(() => expect(focused().value).not.toBe(ID))
    }
    await waitFor(() => expect(focused().textContent).toContain('确认收款并出票'))
    const restore = network.intercept('/api/v1/order/pay', async () =>
      Response.json({ code: 3302, msg: '余额不足' }),
    )
    await waitAfterScan()
    await user.keyboard('{Enter}')
    await screen.findByText('成人票 — 余额不足')

    restore()
    // The unpaid order already uses the ID card's whole limit, so a second order would be refused.
    await user.click(screen.getByText('支付宝'))
    await user.click(screen.getByText('重试失败项'))
    await screen.findByText('收款成功，共出票 3 张')
    // One entry with a count of 1 means a single payment by Alipay for all three tickets, with no
    // trace of the declined one.
    expect(await currentShift()).toMatchObject({
      saleQty: 3,
      payBreakdown: [{ payMethod: 'alipay', count: 1 }],
    })
  })

  it('pays for nothing more after the seller has stopped a hanging checkout', async () => {
    const client = await openSalePage()
    const { network, user } = client
    await openCheckout(client, '老人', '夜游潮音', '景区 . 栈道')
    let creations = 0
    let respondLate = () => {}
    // The first reply is lost, and the checkout goes on to the second line. That request hangs:
    // pass is called only in respondLate, so the service doesn't even receive the order before
    // then.
    const restore = network.intercept('/api/v1/order/create', (pass) =>
      creations++ ? new Promise((resolve) => (respondLate = () => resolve(pass()))) : loseReply(pass),
    )
    await user.click(screen.getByText('确认收款并出票'))
    await screen.findByText('正在出票 2 / 3：夜游潮音')
    await user.click(screen.getByRole('button', { name: '停止' }))
    await screen.findByText('夜游潮音 — 结果未知，请重试确认')
    // The stop leaves three different states: the second line is unknown, as its request was
    // already on its way, and the third one was never sent.
    screen.getByText(/^景区.* — 尚未提交$/)
    // The order is now created although the seller has stopped. The checkout must not pick up
    // where it was and pay for it, so the shift still shows no sale.
    respondLate()
    await pause()
    expect(await currentShift()).toMatchObject({ saleQty: 0 })

    restore()
    await user.click(screen.getByText('重试确认', { selector: '#checkout-submit *' }))
    await screen.findByText('收款成功，共出票 3 张')
    // The retry has to cover all three states, and still sells each ticket once.
    expect(await currentShift()).toMatchObject({ saleQty: 3 })
  })

  it('asks the seller to confirm a changed price before the payment', async () => {
    const client = await openSalePage()
    const { user, service } = client
    await openCheckout(client, '老人')
    // Changes the price at the service only, so the open page still shows 60 for this ticket.
    ticketTypes(service.world.tenant(1)).change(3, { priceCent: 9000 })
    await user.click(screen.getByText('确认收款并出票'))
    await screen.findByText(/^「老人.*应收已由 ¥60\.00 调整为 ¥90\.00，请核对后再收款$/)
    // Enter must not confirm the message unread.
    await pause()
    await user.keyboard('{Enter}')
    expect(await currentShift()).toMatchObject({ saleQty: 0 })

    await user.click(screen.getByText('知道了'))
    // The new price is already in the payment region when the focus reaches the retry button, so
    // the seller confirms 90 and not the old amount.
    await waitFor(() => expect(focused().textContent).toContain('重试失败项'))
    within(screen.getByRole('region', { name: '收款' })).getByText('¥90.00')
    await user.keyboard('{Enter}')
    await screen.findByText('实收 ¥90.00')
    expect(await currentShift()).toMatchObject({ saleQty: 1, saleAmountYuan: '90.00' })
  })

  it('shows a changed price before the result of the other lines', async () => {
    const client = await openSalePage()
    const { user, service } = client
    await openCheckout(client, '成人票', '老人')
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    await user.keyboard(`${ID}{Enter}`)
    await waitFor(() => expect(focused().textContent).toContain('确认收款并出票'))
    ticketTypes(service.world.tenant(1)).change(3, { priceCent: 9000 })
    await waitAfterScan()
    await user.keyboard('{Enter}')
    await screen.findByText(/^「老人.*应收已由 ¥60\.00 调整为 ¥90\.00/)
    // The other line is already sold, but its result has to wait. Two dialogs at once could hide
    // the changed price from the seller.
    expect(screen.queryByText('部分票型未出票')).toBeNull()
    await user.click(screen.getByText('知道了'))
    await screen.findByText('部分票型未出票')
  })

  it('asks for names when the day has become a real-name day', async () => {
    const client = await openSalePage()
    const { user, service } = client
    const park = service.world.tenant(1)
    await openCheckout(client, '老人')
    // The ticket needed no name when the checkout was opened. The new rule exists only at the
    // service, so the page learns of it from the refused order and then has to show the fields for
    // the holder.
    saleModes(park).add({ key: `1 ${park.day()}`, scenicId: 1, date: park.day(), mode: 'REALNAME' })
    await user.click(screen.getByText('确认收款并出票'))
    await screen.findByText(/ — 现在需要实名，请填写游客信息$/)
    await waitFor(() => expect(focused().placeholder).toBe('姓名'))
    // The card goes into a form that has just appeared, and completing it leads to the retry
    // button, as with any refused line.
    await user.keyboard(`${ID}{Enter}`)
    await waitFor(() => expect(focused().textContent).toContain('重试失败项'))
    await waitAfterScan()
    await user.keyboard('{Enter}')
    await screen.findByText('收款成功，共出票 1 张')
  })

  it('reloads the ticket types after a refusal', async () => {
    const client = await openSalePage()
    await openCheckout(client, '老人')
    // Takes the ticket off sale at the service. The button disappears only if the page loads the
    // list again after the refusal.
    ticketTypes(client.service.world.tenant(1)).change(3, { status: 0 })
    await client.user.click(screen.getByText('确认收款并出票'))
    await screen.findByText(/当前不在该渠道销售/)
    await client.user.click(screen.getByRole('button', { name: '取消' }))
    await waitFor(() => expect(screen.queryByRole('button', { name: /^老人/ })).toBeNull())
  })

  it('opens the login page when the session expires during a sale', async () => {
    const client = await openSalePage()
    await openCheckout(client, '老人')
    // Removes the stored session without telling the page, which notices it only when the next
    // request is made.
    localStorage.clear()
    await client.user.click(screen.getByText('确认收款并出票'))
    await waitFor(() => expect(client.router.currentRoute.value.name).toBe('login'))
    // The path is kept in the address, so that the login can lead back to the sale page.
    expect(client.router.currentRoute.value.query.redirect).toBe(PATH)
  })

  it('shows the cash to return before it opens the login page', async () => {
    const client = await openSalePage()
    const { network, router, user } = client
    await openCheckout(client, '夜游潮音')
    await user.keyboard('{F8}')
    await waitFor(() => expect(focused().type).toBe('number'))
    network.intercept('/api/v1/order/pay', loseReply)
    await user.keyboard('200{Enter}')
    await screen.findByText('结果未知，请重试确认')
    await waitFor(() => expect(focused().textContent).toContain('重试确认'))

    // The user signs out in another tab.
    localStorage.clear()
    // Browsers send a storage event only to the other tabs, so the test has to send it itself. The
    // key is null, as after a clear of the whole storage.
    window.dispatchEvent(new StorageEvent('storage', { key: null }))
    // 200 − 45 = 155. The message has to come before the login page, because the customer would
    // otherwise leave without the change.
    await screen.findByText(/^请退还 ¥155.00/)
    // The page frame keeps loading the shift, and each time tries to open the login page.
    void goLogin()
    await pause()
    expect(router.currentRoute.value.path).toBe(PATH)
    await user.click(screen.getByRole('button', { name: '知道了' }))
    await waitFor(() => expect(router.currentRoute.value.name).toBe('login'))
    await waitFor(() => expect(screen.queryByText(/^请退还 ¥/)).toBeNull())
  })

  it('keeps showing paid tickets for printing when the session expires between two lines', async () => {
    const client = await openSalePage()
    const { network, router, user } = client
    await openCheckout(client, '老人', '夜游潮音')
    network.intercept('/api/v1/order/pay', async (pass) => {
      // The payment has to be complete before the session is removed. The first line is therefore
      // paid, and the second one fails because of the missing login.
      const reply = await pass()
      localStorage.clear()
      return reply
    })
    await user.click(screen.getByText('确认收款并出票'))
    const result = within(await screen.findByRole('dialog', { name: '部分票型未出票' }))
    await result.findByText('登录已失效，请先打印票面，再重新登录')
    result.getByText('收款成功，共出票 1 张')
    // Gives an unwanted change to the login page time to happen, since the check after it would
    // pass too early otherwise.
    await pause()
    expect(router.currentRoute.value.path).toBe(PATH)

    await user.click(result.getByRole('button', { name: '重新登录' }))
    await waitFor(() => expect(router.currentRoute.value.name).toBe('login'))
    // Only the unpaid line stays in the cart, so the paid ticket can't be sold a second time after
    // the login.
    expect(useCartStore().lines.map(({ name }) => name)).toEqual(['夜游潮音'])
  })

  it('offers a retry, and not a new shift, when the shift can’t be loaded', async () => {
    let reconnect = () => {}
    const { user } = await openClient(PATH, {
      as: 'seller01',
      prepare: ({ network }) => {
        // Disconnected before the page is opened, so already the first load of the shift fails.
        reconnect = network.disconnect('/api/v1/shift')
      },
    })
    const retry = await screen.findByRole('button', { name: '重新查询' })
    // A shift that can't be loaded is unknown, and not closed. Offering to open one here could
    // mislead a seller whose shift is still running.
    expect(screen.queryByText(/当前未开班/)).toBeNull()
    reconnect()
    await user.click(retry)
    await screen.findByRole('button', { name: '立即开班' })
  })

  it('removes the ticket types of the old date when the new one can’t be loaded', async () => {
    const { user, network } = await openClient(PATH, { as: 'seller01', now: '2027-04-30 09:00' })
    await ticket('成人票')
    const reconnect = network.disconnect('/api/v1/ticket-type/list')
    const date = screen.getByRole('combobox', { name: '游玩日期' })
    await user.clear(date)
    await user.paste('2027-05-01')
    await user.keyboard('{Enter}')
    const retry = await screen.findByRole('button', { name: '重新加载' })
    // The old list belongs to the old date. If it stayed, the seller could add a ticket with the
    // rules and the price of the wrong day.
    expect(screen.queryByRole('button', { name: /^成人票/ })).toBeNull()
    expect(screen.queryByText(/^更新于/)).toBeNull()
    reconnect()
    await user.click(retry)
    await ticket('成人票')
  })

  it('shows an error instead of an empty list when the ticket types can’t be loaded', async () => {
    let reconnect = () => {}
    const { user } = await openClient(PATH, {
      as: 'seller01',
      prepare: ({ network }) => {
        reconnect = network.disconnect('/api/v1/ticket-type/list')
      },
    })
    const retry = await screen.findByRole('button', { name: '重新加载' })
    // An empty list would say that nothing is on sale, which the page can't know after a failed
    // request.
    expect(screen.queryByText('当前条件下没有可售票型')).toBeNull()
    reconnect()
    await user.click(retry)
    await ticket('成人票')
  })
})

it('the sale page asks for names on a real-name day, and has a separate line for each day', async () => {
  const { user } = await openClient(PATH, { as: 'seller01', now: '2027-04-30 09:00' })
  await user.click(await ticket('老人.*免实名'))
  const date = screen.getByRole('combobox', { name: '游玩日期' })
  await user.clear(date)
  await user.paste('2027-05-01')
  await user.keyboard('{Enter}')
  // Waits for the list of the new day; without it, the next click could still hit a button of the
  // old day.
  await screen.findByText('一证 1 张')
  // The space before 实名 matters, as 免实名 contains the same two characters but means the opposite.
  await user.click(await ticket('老人.* 实名'))
  await user.click(await ticket('老人'))

  const cart = within(screen.getByRole('region', { name: '销售清单' }))
  cart.getByText('2027-04-30')
  cart.getByText('2027-05-01')
  await user.click(cart.getByRole('button', { name: '结算出票' }))
  const holders = within(await screen.findByRole('region', { name: '游客实名信息' }))
  // Three tickets are in the cart, but only the two of the real-name day need a holder.
  expect(holders.getAllByPlaceholderText('姓名')).toHaveLength(2)
})

it('the sale page closes its dialogs with the browser’s "back" as with their buttons', async () => {
  const client = await openSalePage()
  const { network, router, user } = client
  await openCheckout(client, '老人')
  const restore = network.intercept('/api/v1/order/pay', loseReply)
  await user.click(screen.getByText('确认收款并出票'))
  await screen.findByText(/ — 结果未知，请重试确认$/)
  // Going back must not just close the dialog while a result is unknown. It leads to the same
  // question as the button, and the line stays in the cart under the time of its customer.
  router.back()
  await user.click(await screen.findByRole('button', { name: '接待下一位游客' }))
  await screen.findByText(/^\d\d:\d\d:\d\d 的游客$/, { selector: '.cart *' })

  restore()
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await openCheckout(client, '夜游潮音')
  await user.click(screen.getByText('确认收款并出票'))
  await screen.findByRole('dialog', { name: '出票完成' })
  await pause() // The browser's history is updated a moment after the dialog opens.
  router.back()
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // Going back closed the dialog only, and didn't leave the sale page.
  expect(router.currentRoute.value.path).toBe(PATH)
})

it('the sale page does not charge a customer for lines that the previous one left', async () => {
  const client = await openSalePage()
  const { network, user } = client
  await openCheckout(client, '老人')
  const restore = network.intercept('/api/v1/order/pay', loseReply)
  await user.click(screen.getByText('确认收款并出票'))
  await screen.findByText(/ — 结果未知，请重试确认$/)
  await user.click(screen.getByRole('button', { name: '取消' }))
  await user.click(await screen.findByRole('button', { name: '接待下一位游客' }))
  restore()

  const cart = within(await screen.findByRole('region', { name: '销售清单' }))
  await cart.findByText(/^\d\d:\d\d:\d\d 的游客$/)
  await user.click(await ticket('老人'))
  // The same ticket type gets a line of its own for the new customer. The total is 60 and not 120,
  // because the line of the previous customer isn't counted.
  cart.getByText('不含其他游客的 1 张')
  cart.getByText('¥60.00', { selector: 'footer *' })

  // The first line is the one with the unknown result. It may already be paid, so deleting it
  // needs a confirmation, and returning from there keeps both lines.
  await user.click(cart.getAllByRole('button', { name: /^删除老人/ })[0]!)
  await user.click(await screen.findByRole('button', { name: '返回' }))
  expect(cart.getAllByRole('listitem')).toHaveLength(2)
  await user.keyboard('{F9}')
  // The checkout takes only the ticket of the current customer, and leaves the older line out.
  await screen.findByText('1 张票 · 将生成 1 笔订单（每票型一笔）')
  await user.keyboard('{Escape}')

  await user.click(cart.getByRole('button', { name: '清空' }))
  // Clearing the cart removes the current customer's line only. The unknown one stays, and since
  // nothing else is left to clear, the button disappears too.
  expect(cart.getAllByRole('listitem')).toHaveLength(1)
  cart.getByText(/^结果未知/)
  expect(cart.queryByRole('button', { name: '清空' })).toBeNull()
})
