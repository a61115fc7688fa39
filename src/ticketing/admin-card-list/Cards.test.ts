/*
 * Drives the member card page through its dialogs against a simulated service, from issuing and
 * activating to refunds and family members. Most cases lose a response on purpose, because the
 * page must then find out what happened instead of repeating the action. Results are checked twice
 * where it matters: on the page, and in the service's own card book, which would also reveal a
 * second card that the page doesn't show.
 */
import { describe, expect, it } from 'vitest'
import { cards } from '#demo/cards/cardBook'
import { loseReply, loseReplyAndRecord, openClient, screen, waitFor, within } from '#testing'

const PATH = '/admin/card/list'

/**
 * Accepts several matches and takes the first. The result is bound to one row element, so look the
 * row up again after the table has reloaded.
 */
async function rowOf(text: string) {
  const found = await screen.findAllByText(text, { selector: '.el-table__row *' })
  return within(found[0]!.closest('tr')!)
}

type User = Awaited<ReturnType<typeof openClient>>['user']

/** Fills in the dialog for a new card. */
async function fillInNewCard(user: User, name: string, idNo: string): Promise<void> {
  await user.click(await screen.findByText('线下开卡'))
  await user.click(await screen.findByLabelText('卡产品'))
  await user.click(await screen.findByText(/^个人年卡 ·/))
  await user.type(screen.getByLabelText('姓名'), name)
  await user.type(screen.getByLabelText('身份证号'), idNo)
}

async function openIssueDialog() {
  const client = await openClient(PATH, { as: 'manager' })
  await fillInNewCard(client.user, '叶初晴', '110105199001010011')
  return client
}

/** Issues a card, but loses the response, and the record can't be read either. */
async function issueWithoutResponse() {
  const { user, network, service } = await openIssueDialog()
  // Counts in the service's data rather than in the table, so that a card issued twice can't go
  // unnoticed.
  const count = () => cards(service.world.tenant(1)).all().length
  const before = count()
  // Cuts off the card list as well. With the issue response alone lost, the page would find the
  // new card by itself and report success, as in the test that uses `loseReply`.
  const reconnect = loseReplyAndRecord(network, '/api/v1/card/issue', '/api/v1/card/page')
  await user.click(screen.getByText('确认开卡'))
  await user.click(await screen.findByText('知道了'))
  // From here on the network works again, but the open dialog still doesn't know whether its card
  // was issued.
  reconnect()
  return { user, issuedCount: () => count() - before }
}

describe('the member card page', () => {
  it('issues and activates a card, and then offers no refund', async () => {
    const { user } = await openIssueDialog()
    await user.click(screen.getByText('确认开卡'))
    await screen.findByText(/^开卡成功：\d+（未激活，请引导游客到窗口或闸机激活）$/)

    await user.click((await rowOf('叶初晴')).getByText('激活'))
    await user.click(await screen.findByText('确认激活'))
    await screen.findByText(/^激活成功，有效期至/)
    // The success message can appear before the table has reloaded, so each attempt fetches the
    // row anew.
    await waitFor(async () => (await rowOf('叶初晴')).getByText('已激活'))
    // A refund is allowed only until activation; see `actionsOf`.
    expect((await rowOf('叶初晴')).queryByText('退卡')).toBeNull()
  })

  it('issues a card only once when the response is lost, and puts no ID number into a URL', async () => {
    const { user, network, service } = await openIssueDialog()
    const all = () => cards(service.world.tenant(1)).all().length
    const before = all()
    network.intercept('/api/v1/card/issue', loseReply)
    await user.click(screen.getByText('确认开卡'))
    await screen.findByText(/^开卡成功：\d+（/)
    await rowOf('叶初晴')
    expect(all()).toBe(before + 1)
    // The recorded calls contain the URLs. The search for the lost card must not put the ID number
    // there, since URLs tend to end up in logs.
    expect(network.calls.join()).not.toContain('110105199001010011')
  })

  it('only looks for a card whose response was lost, even if the ID number was corrected since', async () => {
    const { user, issuedCount } = await issueWithoutResponse()
    // Changes the last digit, so the number now ends in 0012 instead of 0011. If the page
    // submitted the form again, the service would see a different customer.
    await user.type(screen.getByLabelText('身份证号'), '{Backspace}2')
    await user.click(screen.getByText('查询结果'))
    await screen.findByText(/修改后的内容没有提交/)
    expect(issuedCount()).toBe(1)
  })

  it('issues the card of the next customer after a dialog was closed without a response', async () => {
    const { user, issuedCount } = await issueWithoutResponse()
    await user.click(screen.getByText('取消'))
    // Wait until the old dialog is gone, or its fields could be filled in instead of those of the
    // new one.
    await waitFor(() => expect(screen.queryByLabelText('身份证号')).toBeNull())
    await fillInNewCard(user, '李安娜', '110105199003070025')
    await user.click(screen.getByText('确认开卡'))
    await screen.findByText(/^开卡成功：/)
    // One card from the lost response and one for the new customer. If the closed dialog left its
    // open question behind, the page would merely look up the first card, and the count would stay
    // at 1.
    expect(issuedCount()).toBe(2)
  })

  it('recognises a card as active when the response was lost in an earlier dialog', async () => {
    const { user, network, service } = await openClient(PATH, { as: 'manager' })
    // Not yet activated and with the normal status 1, which is the state in which the page offers
    // activation as well as a refund.
    const card = cards(service.world.tenant(1)).where((one) => !one.activateTime && one.status === 1)[0]!
    const reconnect = loseReplyAndRecord(network, '/api/v1/card/activate', '/api/v1/card/')
    await user.click((await rowOf(card.cardNo)).getByText('激活'))
    await user.click(await screen.findByText('确认激活'))
    await user.click(await screen.findByText('知道了'))
    await user.click(screen.getByText('取消'))
    await waitFor(() => expect(screen.queryByText('查询结果')).toBeNull())
    reconnect()
    await user.click((await rowOf(card.cardNo)).getByText('激活'))
    // The card is already active by now, so this second attempt has to end in the usual success
    // message, not in an error.
    await user.click(await screen.findByText('确认激活'))
    await screen.findByText(/^激活成功，有效期至 \d/)
    await waitFor(async () => expect((await rowOf(card.cardNo)).queryByText('退卡')).toBeNull())
  })

  it('refunds a card only with a reason', async () => {
    const { user, network, service } = await openClient(PATH, { as: 'manager' })
    const card = cards(service.world.tenant(1)).where((one) => !one.activateTime && one.status === 1)[0]!
    await user.type(await screen.findByPlaceholderText(/^卡号/), `${card.cardNo}{Enter}`)
    await screen.findByText('共 1 张卡')
    await user.click((await rowOf(card.cardNo)).getByText('退卡'))
    await user.click(await screen.findByText('确认退卡'))
    // Without a reason, confirming only shows this message and the dialog stays open for the input
    // below.
    await screen.findByText('请填写退卡原因')
    await user.type(screen.getByLabelText('退卡原因'), '重复购买')
    // Unlike a lost reply, this attempt leaves no refund behind: the page looks the card up, finds
    // nothing and lets the user confirm again.
    const reconnect = network.disconnect('/api/v1/card/refund')
    await user.click(screen.getByText('确认退卡'))
    await screen.findByText(/目前没有查到刚才的操作/)
    await user.click(screen.getByText('知道了'))
    await waitFor(() => expect(screen.queryByText('知道了')).toBeNull())
    reconnect()
    // The response is lost, but the card shows that it was refunded.
    network.intercept('/api/v1/card/refund', loseReply)
    await user.click(screen.getByText('确认退卡'))
    // The price is stored in cents and shown in yuan: 19900 would read 199.
    await screen.findByText(`退卡成功，退款 ${card.priceCent / 100} 元`)
    await waitFor(async () => expect((await rowOf(card.cardNo)).queryByText('激活')).toBeNull())
  })

  it('shows a card with its family members, and removes one after a confirmation', async () => {
    const { user, network, service } = await openClient(PATH, { as: 'manager' })
    // Needs at least one member besides the main holder, who comes first in the list.
    const card = cards(service.world.tenant(1)).where((one) => one.members.length > 1)[0]!
    const [holder, member] = card.members
    await user.type(await screen.findByPlaceholderText(/^卡号/), `${card.cardNo}{Enter}`)
    await screen.findByText('共 1 张卡')
    await user.click((await rowOf(card.cardNo)).getByText('详情'))

    const drawer = within(await screen.findByRole('dialog', { name: '会员卡详情' }))
    const lineOf = async (name: string) =>
      within((await drawer.findByText(name, { selector: 'td *' })).closest('tr')!)
    // The main holder can't be removed, so that line has no button for it.
    expect((await lineOf(holder!.name)).queryByText('移除')).toBeNull()
    await user.click((await lineOf(member!.name)).getByText('移除'))
    await screen.findByText(`确定移除成员「${member!.name}」吗？`)
    // The response is lost, but the reloaded card shows the change.
    network.intercept('/api/v1/card/member', loseReply)
    // The drawer has buttons with the same label, so the search is limited to the message box.
    await user.click(screen.getByText('移除', { selector: '.el-message-box *' }))
    await drawer.findByText(`移除成员 ${member!.name}`)
    // `card` is the service's own record, so this reads its members after the removal.
    expect(card.members).not.toContain(member)
  })
})
