/*
 * Checks which day, sort order and list the ticket page shows when loads succeed, fail or return
 * something other than what was asked for. The common rule is that the selected buttons describe
 * the list on the screen and not the last click. The tests change the replies to the sale list, or
 * the clock, and then read the pressed buttons through `selectedLabels`.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { withReplyTime, openClient, screen, waitFor } from '#testing'

const NOW = '2027-03-09 09:00'
const SALE_LIST = '/api/v1/ec/ticket/sale-list'

/** Labels of the selected day and sort order. */
const selectedLabels = () =>
  screen
    .getAllByRole('button', { pressed: true })
    .map((button) => button.textContent!.replace(/\s|余.*/g, ''))

test('the ticket page selects the day and the sort order of the shown list, also after a failed load', async () => {
  const { user, network } = await openClient('/ec/h5/ticket', { now: NOW })
  await screen.findByRole('region', { name: '成人票' })
  expect(selectedLabels()).toEqual(['今天3/9', '综合排序'])

  await user.click(screen.getByText('价格 ⇅'))
  await user.click(screen.getByText('3/11'))
  await waitFor(() => expect(network.calls.at(-1)).toContain('sort=priceAsc&date=2027-03-11'))
  // The labels change once the new list has arrived, and both clicks must have taken effect.
  await waitFor(() => expect(selectedLabels()).toEqual(['周四3/11', '价格↑']))

  const reconnect = network.disconnect(SALE_LIST)
  await user.click(screen.getByText('3/12'))
  await screen.findByText('无法连接到服务，请确认后端已启动')
  // The list of 3/11 is still on the screen, so its day must stay selected although 3/12 was
  // clicked.
  expect(selectedLabels()).toEqual(['周四3/11', '价格↑'])
  screen.getByRole('region', { name: '成人票' })
  reconnect()

  // The service answers with 3/13 whatever day is asked for. The click on 3/12 must then select
  // 3/13, the day whose tickets are shown.
  network.intercept(SALE_LIST, async (pass) => {
    const reply = await (await pass()).json()
    return Response.json({ ...reply, data: { ...reply.data, date: '2027-03-13' } })
  })
  await user.click(screen.getByText('3/12'))
  await waitFor(() => expect(selectedLabels()).toEqual(['周六3/13', '价格↑']))
})

test.each([
  ['selects the first day with tickets when the service returns a sold-out day', '周三3/10'],
  ['stays on the sold-out day when the next day fails to load', '今天3/9售罄'],
])('the ticket page %s', async (_what, day) => {
  let loads = 0
  await openClient('/ec/h5/ticket', {
    now: NOW,
    prepare: ({ network }) =>
      void network.intercept(SALE_LIST, async (pass) => {
        // `loads++` is 0 for the first request, so that one passes in both cases. Later ones fail
        // only in the case whose expected label begins with 今天.
        if (loads++ && day.startsWith('今天')) throw new TypeError('Failed to fetch')
        const { data } = await (await pass()).json()
        const [today, ...others] = data.calendar
        // Marks the first day as sold out, which gives the page a reason to load the next one.
        const calendar = [{ ...today, sellable: false, left: 0 }, ...others]
        return Response.json({ code: 0, data: { ...data, calendar } })
      }),
  })
  await waitFor(() => expect(selectedLabels()).toEqual([day, '综合排序']))
  await screen.findByRole('region', { name: '成人票' })
})

test('the ticket page labels the park’s date as today, not the phone’s', async () => {
  await openClient('/ec/h5/ticket', {
    now: NOW,
    // The phone says 9 March and the reply 10 March, so 今天 must stand at 3/10.
    prepare: ({ network }) => void network.intercept(SALE_LIST, withReplyTime('2027-03-10T09:00')),
  })
  await screen.findByRole('button', { name: /^今天\s*3\/10/ })
})

test('the ticket page changes to the new day on a page that stayed open overnight', async () => {
  // Timeouts stay real, since only the date and the intervals are replaced. The clock starts ten
  // seconds before midnight.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'], now: new Date('2027-03-09T23:59:50') })
  onTestFinished(() => void vi.useRealTimers())
  await openClient('/ec/h5/ticket')
  await screen.findByRole('button', { name: /^今天\s*3\/9/, pressed: true })
  // A minute later it is 00:00:50 on 10 March, and the intervals due until then have run.
  vi.advanceTimersByTime(60_000)
  await screen.findByRole('button', { name: /^今天\s*3\/10/, pressed: true })
})

test('the ticket page offers to load again when the first list fails to load', async () => {
  let reconnect = () => {}
  const { user } = await openClient('/ec/h5/ticket', {
    now: NOW,
    prepare: ({ network }) => {
      // The first load begins as the client opens, so the connection has to be cut during the
      // preparation. The variable outside carries the way back to the test.
      reconnect = network.disconnect(SALE_LIST)
    },
  })
  const retry = await screen.findByText('重新加载')
  reconnect()
  await user.click(retry)
  await screen.findByRole('region', { name: '成人票' })
})

test('the ticket page shows the annual pass with the same price and number of people as the page that sells it', async () => {
  const { user } = await openClient('/ec/h5/ticket', { as: 'tourist01' })
  const cards = await screen.findAllByRole('link', { name: /查看 ›/ })
  // Reads the number of people and the price from the card itself, skipping the whole match, and
  // looks for both on the page behind the link. The test thus depends on no fixed price.
  const [, members, price] = /含 (\d+) 人.*(¥[\d.]+)/.exec(cards[0]!.textContent!)!
  expect(cards).toHaveLength(1)
  await user.click(cards[0]!)
  await screen.findByText(`${price} / 年`)
  screen.getByText(`最多 ${members} 人`)
})
