/*
 * Runs the costume rental page in a test client, from the list of styles through the form to the
 * order. The tests compare what the page shows with the stock and rentals in the demo service,
 * which they also change directly to play the part of another visitor. Where dates matter, the
 * clock is set to `NOW`, since the form accepts only days from today up to a year ahead.
 */
import { expect, test } from 'vitest'
import { loseReplyAndRecord, openClient, screen, waitFor, within } from '#testing'
import { rentals, costumes } from '#demo/ec/costumes/costumeBook'

const PATH = '/ec/h5/hanfu'
const NOW = '2027-03-09 09:00'
const ORDER = '/api/v1/ec/hanfu/order/create'

/**
 * Looks for the name by its class, then limits all queries to the button around it, so that the
 * stock of another style can't match. Call it again for each check, as it waits for the name anew.
 */
const cell = async (name: string) =>
  within((await screen.findByText(name, { selector: '.name' })).closest('button')!)

/**
 * Goes through the details of a style, and returns only when the form is open, so that callers can
 * use its fields at once.
 */
async function openForm(user: Awaited<ReturnType<typeof openClient>>['user'], name: string) {
  await user.click(await screen.findByText(name))
  await user.click(await screen.findByText('去租赁'))
  await screen.findByText('租赁下单')
}

test('the hanfu page rents pieces only once when the reply is lost, and shows the lower stock', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'tourist01', now: NOW })
  await openForm(user, '道袍·远山')
  // Both steppers have the same label: the first is for days, the second for pieces. Each starts
  // at 1, so one click makes it 2.
  const [moreDays, morePieces] = screen.getAllByLabelText('增加')
  await user.click(moreDays!)
  await user.click(morePieces!)
  screen.getByText('¥632.00') // (58 × 2 days + 200) × 2

  const day = screen.getByLabelText(/取衣日期/)
  await user.clear(day)
  await user.type(day, '2027-03-08')
  await user.click(screen.getByText('确认租赁'))
  await screen.findByText('请选择今天或之后的日期')
  await user.clear(day)
  // A year with swapped digits. It lies after today, so only the upper limit can refuse it.
  await user.type(day, '2207-03-09')
  await user.click(screen.getByText('确认租赁'))
  await screen.findByText('请选择一年以内的日期')
  await user.clear(day)
  await user.type(day, '2027-03-09')

  // The order reaches the service, but its reply is lost, and the visitor's orders can't be read
  // either until `reconnect` is called. Until then, the page can't know the result.
  const reconnect = loseReplyAndRecord(network, ORDER, '/api/v1/ec/hanfu/order/my')
  await user.click(screen.getByText('确认租赁'))
  await user.click(await screen.findByText('知道了'))
  await waitFor(async () => (await cell('道袍·远山')).getByText('库存 3'))
  reconnect()
  await user.click(await screen.findByText('查询结果'))
  await screen.findByText(/^租赁预约成功/)
  await waitFor(() => expect(screen.queryByText('租赁下单')).toBeNull())
  ;(await cell('道袍·远山')).getByText('库存 3')
  // Looking up the result must not send the order again, so there is one call and one rental.
  expect(network.calls.filter((call) => call.includes(ORDER))).toHaveLength(1)
  expect(rentals(service.world.tenant(1)).where(({ hanfuId }) => hanfuId === 1005)).toHaveLength(1)
})

test('the hanfu page keeps the form when another visitor rents the last piece, and shows the new stock', async () => {
  const { user, service } = await openClient(PATH, { as: 'tourist01', now: NOW })
  await openForm(user, '宋制褙子·素汐')
  const phone = screen.getByLabelText<HTMLInputElement>(/手机号/)
  await user.clear(phone)
  await user.type(phone, '13800001111')
  const scope = service.world.tenant(1)
  // Set after the form was opened, so the page still counts on the old stock and the refusal has
  // to come from the service.
  costumes(scope).get(1003).stock = 0
  const before = rentals(scope).all().length

  await user.click(screen.getByText('确认租赁'))
  await screen.findByText('「宋制褙子·素汐」在所选日期已租完，请选择其他日期或款式')
  expect(phone.value).toBe('13800001111')
  expect(rentals(scope).all()).toHaveLength(before)
  await waitFor(async () => (await cell('宋制褙子·素汐')).getByText('库存 0'))
})

test('the hanfu page rents pieces for another day, and leaves the stock of today unchanged', async () => {
  const { user, service } = await openClient(PATH, { as: 'tourist01', now: NOW })
  await openForm(user, '宋制褙子·素汐')
  const day = screen.getByLabelText(/取衣日期/)
  await user.clear(day)
  await user.type(day, '2027-03-12')
  // The second stepper is the one for pieces. Two clicks raise it from 1 to 3.
  const more = screen.getAllByLabelText('增加')[1]!
  await user.click(more)
  await user.click(more)
  await user.click(screen.getByText('确认租赁'))
  await screen.findByText(/^租赁预约成功/)
  expect(rentals(service.world.tenant(1)).where(({ startDate }) => startDate === '2027-03-12')).toMatchObject(
    [{ hanfuId: 1003, qty: 3 }],
  )
  ;(await cell('宋制褙子·素汐')).getByText('库存 3')
})

test('the hanfu page selects the category whose styles are shown, also when another one fails to load', async () => {
  const { user, network } = await openClient(PATH)
  await user.click(await screen.findByText('男装 2'))
  // Waits until a style of the first list is gone. Otherwise the connection could be cut before
  // the styles of 男装 have arrived.
  await waitFor(() => expect(screen.queryByText('齐胸襦裙·云霓')).toBeNull())
  network.disconnect('/api/v1/ec/hanfu/list')
  await user.click(screen.getByText('童装 1'))
  await screen.findByText('重新加载')
  screen.getByText('圆领袍·听涛')
  expect(screen.getByRole('tab', { selected: true }).textContent).toContain('男装')
})

test('the hanfu page sends guests to the login page, which leads back here', async () => {
  const { user, router } = await openClient(PATH, { now: NOW })
  await openForm(user, '道袍·远山')
  await user.type(screen.getByLabelText(/手机号/), '13800001111')
  await user.click(screen.getByText('确认租赁'))
  await screen.findByText('请先登录后再下单')
  await waitFor(() => expect(router.currentRoute.value.query.redirect).toBe(PATH))
})
