/*
 * Tests the order list's search by number and its details dialog. Both tests read the order
 * numbers from the rendered rows, so they don't depend on particular demo orders.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'

const open = () => openClient('/ec/admin/order/list', { as: 'manager', now: '2027-03-10 15:00' })
/**
 * Returns the numbers in the order of the rows. Rows without a number, such as the header, drop
 * out.
 */
const numbers = () =>
  screen
    .getAllByRole('row')
    .map((row) => /EC\d+/.exec(row.textContent!)?.[0])
    .filter((number) => number !== undefined)

it('searches the loaded orders for a number, ignoring case', async () => {
  const { user } = await open()
  await screen.findAllByText('详情')
  const [first] = numbers()
  const searchInput = screen.getByPlaceholderText('订单号搜索')
  await user.type(searchInput, ` ${first!.toLowerCase()} `)
  await waitFor(() => expect(numbers()).toEqual([first]))
  // The total still has two or three digits although one row is left, so the search doesn't change
  // it.
  screen.getByText(/^共 1?\d\d 笔$/)

  await user.clear(searchInput)
  await user.type(searchInput, 'EC270215')
  await screen.findByText(/只在本页中查找/)
})

it('shows the order clicked last when the details of another one arrive late', async () => {
  const { user, network } = await open()
  const [slow, quick] = await screen.findAllByText('详情')
  const [first, second] = numbers()
  // Replaced by the interceptor with the function that releases the held response. Until then,
  // calling it does nothing.
  let arrive = () => {}
  network.intercept(`/api/v1/ec/order/${first}`, async (pass) => {
    await new Promise<void>((resolve) => (arrive = resolve))
    return pass()
  })
  await user.click(slow!)
  const dialog = await screen.findByRole('dialog')
  await user.click(within(dialog).getByText('关闭'))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await user.click(quick!)
  // The first order's details arrive only now, after the second order was clicked.
  arrive()
  const details = within(await screen.findByRole('dialog'))
  await details.findByText(second!)
  details.getByText('订单明细')
  // The late response must not replace the details of the order clicked last.
  expect(details.queryByText(first!)).toBeNull()
})
