/*
 * Tests the stock page with its tabs for quotas, calendar, release plans and alerts, mostly
 * through what a manager sees and clicks. The clock is fixed, since plan numbers, the month shown
 * and the default dates follow from it. Tests reach into the service's own records to play a
 * colleague, and into the network to lose, delay or count requests. Many of them guard one rule:
 * data that failed to load or belongs to an earlier selection must not look like a real figure or
 * an empty list.
 */
import { describe, expect, it, onTestFinished } from 'vitest'
import { plans } from '#demo/stock/releasePlans'
import { setQuota, slotQuota } from '#demo/stock/quotas'
import { ticketTypes } from '#demo/tickets/ticketTypes'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

const PATH = '/admin/ticket/stock'
const NOW = '2027-03-03 09:30'

/** Searches by text, because queries by role take seconds on a page with this many controls. */
const rowOf = (text: RegExp) =>
  waitFor(() => {
    // The text of a row is that of its cells without any separator. So slot A-08:00-12:00 with a
    // quota of 650 reads `A-08:00-12:00650`, and the patterns below join the values in the same
    // way.
    const row = [...document.querySelectorAll('tr')].find((one) => text.test(one.textContent))
    // `waitFor` tries again as long as its callback throws, so a missing row is waited for.
    if (!row) throw new Error(`no row ${text}`)
    return within(row)
  })
/**
 * Reads the value next to a label in the summary. It doesn't wait, so changing figures need a
 * `waitFor` around it.
 */
const figure = (label: string) =>
  screen.getByText(label, { selector: 'dt' }).parentElement!.querySelector('dd')!.textContent

type User = Awaited<ReturnType<typeof openClient>>['user']

async function choose(user: User, select: string, option: string) {
  const input = screen.getByLabelText(select, { selector: '.stock > .head input' })
  await user.click(input)
  // The options are in a popup elsewhere in the document. Its id leads to the list of this select,
  // so equal texts in other lists don't match.
  const options = document.getElementById(input.getAttribute('aria-controls')!)!
  await user.click(await within(options).findByText(option))
}

async function type(user: User, input: HTMLElement, text: string) {
  // Typing adds to the text that is already there, so the default must go first.
  await user.clear(input)
  await user.type(input, text)
}

describe('quotas', () => {
  it('are adjusted by slot with the keyboard, and for the whole day in the last row', async () => {
    const { user } = await openClient(PATH, { as: 'manager', now: NOW })
    const adjust = async (row: RegExp, total: string) => {
      await user.click((await rowOf(row)).getByText('调整'))
      const amount = await screen.findByLabelText<HTMLInputElement>('总配额')
      // `keyboard` sends its keys to the focused element. Before the dialog has moved the focus,
      // they would go to the button in the row.
      await waitFor(() => expect(document.activeElement).toBe(amount))
      await user.keyboard(`${total}{Enter}`)
      // The dialog must be gone before the next one opens, or its field would be found again.
      await waitFor(() => expect(screen.queryByText('保存')).toBeNull())
    }
    await adjust(/^A-08/, '650')
    await rowOf(/^A-08:00-12:00650/)

    // A type that is counted by day has its quota in the last row.
    await choose(user, '票型', '夜游潮音')
    await adjust(/^ALL汇总行600/, '280')
    await rowOf(/^ALL汇总行280/)
    // The new total goes to the day and leaves the slots of this type at 0.
    await rowOf(/^A-08:00-12:000/)
  })

  it('are not overwritten without asking when a colleague has changed them', async () => {
    const { service, user } = await openClient(PATH, { as: 'manager', now: NOW })
    const scope = service.world.tenant(1)
    // Reads the stored quota and not the page, to tell a question from a save that has already
    // happened.
    const total = () => slotQuota(scope, ticketTypes(scope).get(1), '2027-03-03', 'A-08:00-12:00').total
    const row = await rowOf(/^A-08:00-12:00400/)
    // The page still shows 400. A comparison with the shown value would miss the 900, so the page
    // has to ask the service before it overwrites.
    setQuota(scope, 1, '2027-03-03', 'A-08:00-12:00', 900)
    await user.click(row.getByText('调整'))
    await type(user, await screen.findByLabelText('总配额'), '450')
    await user.click(screen.getByText('保存'))
    await screen.findByText('2027-03-03 A-08:00-12:00 现有配额 900 张，保存后改为 450 张。')
    // Nothing may be written until the question is answered.
    expect(total()).toBe(900)
    await user.click(screen.getByText('确定'))
    await screen.findByText('配额已保存')
    expect(total()).toBe(450)
  })

  it('are shown for the first ticket type if another area lacks the selected one', async () => {
    const { user } = await openClient(PATH, { as: 'manager', now: NOW })
    await rowOf(/^A-08/)
    await choose(user, '票型', '儿童票')
    await choose(user, '景区', '望潮海蚀栈道')
    // The selected type doesn't exist in this area, so the selection must move to one that does.
    await screen.findByText('栈道成人票', { selector: '.stock > .head span' })
  })

  it('disappear immediately when another area is selected, together with the ticket type', async () => {
    const { network, user } = await openClient(PATH, { as: 'manager', now: NOW })
    await waitFor(() => expect(figure('总配额')).toBe('1200'))
    // This promise never settles, which keeps the page in the state between choosing an area and
    // getting its ticket types.
    network.intercept('/api/v1/ticket-type/list', () => new Promise(() => {}))
    await choose(user, '景区', '望潮海蚀栈道')
    expect(figure('总配额')).toBe('—')
    expect(screen.queryByText('成人票', { selector: '.stock > .head span' })).toBeNull()
    // The text is in an element inside the button, and `disabled` belongs to the button itself.
    expect(screen.getByText('配置配额').closest('button')!.disabled).toBe(true)
  })

  it('are not shown as 0 when one of them could not be loaded', async () => {
    let reconnect = () => {}
    const { user } = await openClient(PATH, {
      as: 'manager',
      now: NOW,
      prepare: ({ network }) => {
        // Cuts off a single slot, while the others load. Their sum would look plausible but be too
        // low, so the page must show no total and no rows at all.
        reconnect = network.disconnect('/api/v1/stock/quota?scenicId=1&date=2027-03-03&ticketTypeId=1&slot=B')
      },
    })
    const retry = await screen.findByText('重新加载')
    expect(figure('总配额')).toBe('—')
    expect(screen.queryAllByText('A-08:00-12:00', { selector: 'td b' })).toEqual([])
    reconnect()
    await user.click(retry)
    await rowOf(/^B-12:00-15:00400/)
  })

  it('belong to the latest selection, even if older responses arrive late', async () => {
    const { network, user } = await openClient(PATH, { as: 'manager', now: NOW })
    await waitFor(() => expect(figure('总配额')).toBe('1200'))

    // Holds one callback per delayed request. Calling it lets the request go on to the service.
    const late: Array<() => void> = []
    const undo = network.intercept('/api/v1/stock/quota', async (pass) => {
      await new Promise<void>((resolve) => late.push(resolve))
      return pass()
    })
    await choose(user, '票型', '儿童票')
    // Removed before the next choice, so that the requests for 夜游潮音 pass at once and overtake the
    // ones held back.
    undo()
    await choose(user, '票型', '夜游潮音')
    await waitFor(() => expect(figure('总配额')).toBe('600'))
    // Taken once the newest figures are shown, so that a further call can come only from the late
    // load.
    const callsBefore = network.calls.length
    for (const release of late) release()
    // The late load still requests the quota of the whole day. Only after that could it show its result.
    await waitFor(() => expect(network.calls.length).toBe(callsBefore + 1))
    // There is no event to wait for when nothing should happen. The short pause gives a wrong
    // update time to appear.
    await new Promise((resolve) => setTimeout(resolve, 20))
    expect(figure('总配额')).toBe('600')
  })
})

it('shows an error instead of "not configured" when a month of the calendar fails to load', async () => {
  // Replaced in `prepare`, which has to cut the connection before the page sends its first
  // request.
  let reconnect = () => {}
  const { user } = await openClient(`${PATH}?tab=cal`, {
    as: 'manager',
    now: NOW,
    prepare: ({ network }) => {
      reconnect = network.disconnect('/api/v1/reserve/calendar')
    },
  })
  const retry = await screen.findByText('重新加载')
  expect(screen.queryByTitle('未配置')).toBeNull()
  reconnect()
  await user.click(retry)

  const days = await screen.findAllByTitle('余量充足')
  expect(days).toHaveLength(31)
  // March has 31 days and the index starts at 0, so this is the 31st. The cell joins day,
  // remaining tickets and quota.
  expect(days[30]!.textContent).toBe('31余 1200配额 1200')
  await user.click(days[30]!)
  await screen.findByText('2027-03-31 时段级配额明细')
})

it('shows in every tab that the areas could not be loaded', async () => {
  let reconnect = () => {}
  const { user } = await openClient(`${PATH}?tab=alert`, {
    as: 'manager',
    now: NOW,
    prepare: ({ network }) => {
      reconnect = network.disconnect('/api/v1/scenic/list')
    },
  })
  const retry = await screen.findByText('重新加载')
  for (const tab of ['配额明细', '放票计划', '低库存告警']) {
    await user.click(screen.getByText(tab, { selector: '.el-tabs__item' }))
    // Without areas, none of these tabs can know whether it is empty, so none may say so.
    expect(screen.queryByText(/^当前没有低库存告警|^暂无放票计划|尚未配置/)).toBeNull()
    // The same button stays in the document through every change of tab, so it can still be
    // clicked after the loop.
    expect(retry.isConnected).toBe(true)
  }
  reconnect()
  await user.click(retry)
  await screen.findByText('告警列表')
})

describe('release plans', () => {
  it('add their tickets to the quotas, with the total corrected to the sum of the channels', async () => {
    const { user } = await openClient(`${PATH}?tab=release`, { as: 'manager', now: NOW })
    await rowOf(/^A-08:00-12:00400/)
    await user.click(await screen.findByLabelText('窗口售票'))
    await type(user, await screen.findByLabelText('窗口售票 每日放票量'), '300')
    await type(user, screen.getByPlaceholderText('截止日'), '2027-03-05{Enter}')
    await user.click(screen.getByText('创建并立即生效'))
    // Plan 002 of this day exists already, so the new one is 003. The total field keeps its
    // default, and the 300 of the channel wins over it.
    await screen.findByText('已创建 FP20270303003，渠道数量与总量不一致，已按渠道明细校正为 300 张/日')

    await rowOf(/^FP20270303003成人票2027-03-03 ~ 2027-03-05.*3001生效中/)
    // The slot gets 100 of the 300 tickets and rises from 400 to 500. The day gets all 300 and
    // rises from 1200 to 1500, on each of the three days from 3 to 5 March.
    await rowOf(/^A-08:00-12:00500/)
    expect(await screen.findAllByText('配额 1500')).toHaveLength(3)
  })

  it('release their tickets only once when the response is lost', async () => {
    const { network, user } = await openClient(`${PATH}?tab=release`, { as: 'manager', now: NOW })
    await rowOf(/^A-08:00-12:00400/)
    network.intercept('/api/v1/stock/release/create', loseReply)
    await user.click(screen.getByText('创建并立即生效'))
    await screen.findByText('已创建放票计划，库存已投放')
    await rowOf(/^FP20270303003.*生效中/)
    // A second request could release the same tickets twice. The page must find the plan it has
    // created instead of sending it again.
    expect(network.calls.filter((call) => call.includes('/release/create'))).toHaveLength(1)
  })

  it('are not sent with an invalid release time, and release nothing as a draft', async () => {
    const { network, user } = await openClient(`${PATH}?tab=release`, { as: 'manager', now: NOW })
    await rowOf(/^A-08:00-12:00400/)
    await type(user, screen.getByLabelText('放票时间'), '8点半')
    await user.click(screen.getByText('仅创建草稿'))
    await screen.findByText('请填写放票时间，如 08:00')
    expect(network.calls.filter((call) => call.includes('/release/create'))).toEqual([])

    // A time without a leading zero is accepted, unlike the text above.
    await type(user, screen.getByLabelText('放票时间'), '8:30')
    await user.click(screen.getByText('仅创建草稿'))
    await rowOf(/^FP20270303003.*草稿/)
  })

  it('can be activated and paused, and cancelled after a confirmation', async () => {
    const { network, user } = await openClient(`${PATH}?tab=release`, { as: 'manager', now: NOW })
    // Waiting for the status in the row makes each step start after the one before has taken
    // effect.
    const act = async (status: string, action: string) =>
      user.click((await rowOf(new RegExp(`^FP20270303002.*${status}`))).getByText(action))
    const answerQuestion = async (text: string) => {
      await screen.findByText('确定作废放票计划 FP20270303002 吗？已投放的库存不会回撤。')
      // The selector is needed because 作废 is also the text of the button in the row.
      await user.click(screen.getByText(text, { selector: '.el-message-box__btns span' }))
    }
    await act('草稿', '生效')
    await act('生效中', '暂停')
    await act('已暂停', '作废')
    await answerQuestion('取消')
    expect(network.calls.filter((call) => call.includes('/release/void'))).toEqual([])

    await act('已暂停', '作废')
    await answerQuestion('作废')
    const ended = await rowOf(/^FP20270303002.*已作废/)
    // A cancelled plan can't be changed any more, so nothing but its details is offered.
    expect(ended.getAllByRole('button').map(({ textContent }) => textContent)).toEqual(['渠道明细'])
  })
})

it('asks again before it cancels a plan that a colleague has activated', async () => {
  const { service, user } = await openClient(`${PATH}?tab=release`, { as: 'manager', now: NOW })
  const row = await rowOf(/^FP20270303002.*草稿/)
  const plan = plans(service.world.tenant(1)).get(2)
  // Changes the stored plan while the page still shows it as a draft.
  plan.status = 'EFFECTIVE'
  await user.click(row.getByText('作废'))
  await user.click(await screen.findByText('作废', { selector: '.el-message-box__btns span' }))
  await screen.findByText('放票计划 FP20270303002 刚被改为「生效中」，仍要作废吗？')
  // The first answer was about a draft. It must not cancel a plan that has tickets on sale by now.
  expect(plan.status).toBe('EFFECTIVE')
})

it('shows an error instead of an empty list when the channels of a plan could not be loaded', async () => {
  const { network, user } = await openClient(`${PATH}?tab=release`, { as: 'manager', now: NOW })
  const reconnect = network.disconnect('/api/v1/stock/release/detail')
  await user.click((await rowOf(/^FP20270303002/)).getByText('渠道明细'))
  const retry = await screen.findByText('重新加载')
  // A plan whose channels failed to load must not look like one that has none.
  expect(screen.queryByText('无渠道明细')).toBeNull()
  reconnect()
  await user.click(retry)
  await rowOf(/^.*ota_ctrip100系统补录/)
})

describe('low-stock alerts', () => {
  it('are created by a scan, sent by SMS, and confirmed one by one', async () => {
    const { messages, user } = await openClient(`${PATH}?tab=alert`, { as: 'manager', now: NOW })
    let changes = 0
    const count = () => {
      changes++
    }
    window.addEventListener('tp-stock-alert-changed', count)
    // Runs even if an assertion fails, so the listener can't count events of later tests.
    onTestFinished(() => window.removeEventListener('tp-stock-alert-changed', count))

    // The daily quota of 夜游潮音 is 600 in the tests above, so a threshold of 700 makes it low.
    await type(user, await screen.findByLabelText('告警阈值（张）'), '700')
    await user.type(screen.getByLabelText('额外手机号'), '13700001111')
    await user.click(screen.getByText('保存阈值'))
    await screen.findByText('告警阈值已保存')
    await user.click(screen.getByText('立即扫描一次'))

    const alert = await rowOf(/^夜游潮音2027-03-04.*137\*{4}1111待处理/)
    // The table masks the middle of the number, but the message needs it in full. One scan may
    // send one message per alert and number.
    expect(messages.filter((line) => /13700001111.*夜游潮音.*2027-03-04/.test(line))).toHaveLength(1)
    await user.click(alert.getByText('确认'))
    // The event tells listeners elsewhere that the alerts have changed, so one confirmation must
    // send it once.
    await waitFor(() => expect(changes).toBe(1))
    const rows = () => [...document.querySelectorAll('tr')].map((row) => row.textContent)
    // The list starts with the filter for unconfirmed alerts switched on, so a confirmed one
    // leaves it.
    expect(rows().filter((row) => row.startsWith('夜游潮音2027-03-04'))).toEqual([])

    await user.click(screen.getByLabelText('只看未确认'))
    const done = await rowOf(/^夜游潮音2027-03-04.*已确认/)
    // The text is compared as a whole, so 已确认 doesn't count as the button 确认.
    expect(done.queryByText('确认')).toBeNull()
  })

  it('are opened by the reminder in the page header, even if the URL stays the same', async () => {
    const { router, user } = await openClient(`${PATH}?tab=alert`, { as: 'manager', now: NOW })
    const chosen = () => document.querySelector('[role="tab"][aria-selected="true"]')?.textContent
    await user.click(await screen.findByText('配额日历'))
    expect(chosen()).toBe('配额日历')
    // Goes to the URL the page was opened with, after another tab has been chosen by a click. A
    // page that reacts only to a changed `tab` value would stay on the calendar.
    await router.push(`${PATH}?tab=alert`)
    await waitFor(() => expect(chosen()).toBe('低库存告警'))
  })
})
