/*
 * Books tickets through the client, from the choice of a day to the payment page, and checks which
 * parts of the form survive on the way. Several tests leave the booking page and come back,
 * because the lines of the travellers must outlast some detours and be dropped after others.
 * Orders, stock and saved travellers are read or prepared through the APIs, so the screen is
 * compared with what the service holds. The last test covers the choice between a form in progress
 * and an interrupted payment after a login.
 */
import { expect, test, vi } from 'vitest'
import { openClient as openAt, screen, signInTo, waitFor, within } from '#testing'
import { ecOrderApi, ecTicketApi } from '@/core/api/ec/orders'
import { realnameApi } from '@/core/api/travellers'
import { useAuthStore } from '@/core/session/auth'
import { storeStartedPayment } from '@/visitor/shared/payments/startedPayments'

/** Opens the client in the morning, because tickets for the same day are sold only until 18:00. */
const openClient = (path: string, as?: string) => openAt(path, { as, now: '2027-03-09 09:00' })

/**
 * Positions begin at 1, and each traveller's fields form a region of their own. Without that
 * limit, 姓名 would match once per traveller.
 */
const traveller = async (position: number) =>
  within(await screen.findByRole('region', { name: `出行人 ${position}` }))

test('the ticket booking page books tickets for an adult and a child, only once when the first reply is lost', async () => {
  const { user, router, network } = await openClient('/ec/h5/ticket', 'tourist01')
  await user.click(await screen.findByRole('button', { name: /^周三\s*3\/10/ }))
  const ticket = within(await screen.findByRole('region', { name: '成人票' }))
  await user.click(ticket.getByText('立即预约 ›'))

  await screen.findByText('成人票 · 03 月 10 日 周三')
  await screen.findByText('120.00', { selector: 'b' })
  // Asks for the same product and day as the booking, so the difference before and after is the
  // number of tickets taken.
  const left = async () => (await ecTicketApi.bookContext({ productId: 101, date: '2027-03-10' })).stockLeft!
  const before = await left()
  await user.click(await screen.findByText('+ 增加一位出行人'))
  const adult = await traveller(1)
  await user.type(adult.getByLabelText('姓名'), '李安娜')
  // The spaces are deliberate: a number typed in groups must be accepted as well.
  await user.type(adult.getByLabelText('证件号'), '110105 19900307 0025')
  const child = await traveller(2)
  await user.type(child.getByLabelText('姓名'), '李小满')
  // Digits 7 to 14 hold the date of birth, 1 January 2019. On the test's date the child is 8 years
  // old, so a guardian is required.
  await user.type(child.getByLabelText('证件号'), '110105201901010040')

  await user.click(screen.getByText('去支付'))
  await screen.findByText('出行人 2 未满 14 周岁，须填写监护人姓名')
  await user.type(child.getByLabelText('监护人'), '李安娜')

  // `pass` lets the request reach the service, and the error then replaces its reply. The order
  // exists, although the client reports a failed connection.
  const reconnect = network.intercept('/api/v1/ec/order/create', async (pass) => {
    await pass()
    throw new TypeError('the reply got lost')
  })
  await user.click(screen.getByText('去支付'))
  await screen.findByText('无法连接到服务，请确认后端已启动')
  reconnect()
  await user.click(screen.getByText('去支付'))

  await waitFor(() => expect(router.currentRoute.value.path).toMatch(/^\/ec\/h5\/pay\/./))
  const order = await ecOrderApi.detail(String(router.currentRoute.value.params.orderNo))
  // Two tickets at 120.00 make 240. The stock below falls by 2 and not by 4, so the second click
  // on 去支付 led to the order of the first.
  expect(order).toMatchObject({ status: 0, payAmount: 240 })
  expect(await left()).toBe(before - 2)
})

test('the ticket booking page keeps the form when the service refuses, and marks saved travellers as used', async () => {
  const { user, router, network } = await openClient('/ec/h5/ticket/book/101?date=2027-03-10', 'tourist01')
  await user.click(await screen.findByText('常用出行人 ›'))
  await user.click(await screen.findByText('选择'))
  const fields = await traveller(1)
  await user.type(fields.getByLabelText('姓名'), '叶初晴')
  await user.type(fields.getByLabelText('证件号'), '330203199405120020')
  await user.click(screen.getByText('去支付'))
  await screen.findByText('「叶初晴」的身份证号不正确，请核对')

  const number = fields.getByLabelText<HTMLInputElement>('证件号')
  expect(number.value).toBe('330203199405120020')
  // Changes only the last digit, from 0 to 5, which is the check digit of the number. This works
  // only because the refused number is still in the field.
  await user.type(number, '{Backspace}5')
  await user.click(screen.getByText('去支付'))
  await waitFor(() => expect(router.currentRoute.value.path).toMatch(/^\/ec\/h5\/pay\/./))
  // The payment page shows nothing of this request, so the list of calls is the only place to see
  // it.
  expect(network.calls).toContain('POST /api/v1/realname/touch')
})

test('the ticket booking page keeps the travellers while the visitor manages the saved ones, and drops them after any other page', async () => {
  const { user, router } = await openClient('/ec/h5/ticket/book/101', 'tourist01')
  // Returns one value per line of the form, so it shows both the number of lines and their
  // content.
  const names = () => screen.getAllByLabelText<HTMLInputElement>('姓名').map(({ value }) => value)
  await user.click(await screen.findByText('+ 增加一位出行人'))
  await user.type((await traveller(2)).getByLabelText('姓名'), '李小满')

  await user.click(screen.getByText('常用出行人 ›'))
  await user.click(await screen.findByText('管理出行人'))
  await screen.findByText('+ 新增出行人')
  router.back()
  await traveller(1)
  expect(names()).toEqual(['', '李小满'])

  // The page of saved travellers is a permitted detour, but the ticket page after it is not. The
  // form therefore starts again with a single empty line.
  await router.push('/ec/h5/visitor')
  await screen.findByText('+ 新增出行人')
  await router.push('/ec/h5/ticket')
  await screen.findByText('预约日期')
  await router.push('/ec/h5/ticket/book/101')
  await traveller(1)
  expect(names()).toEqual([''])
})

test('the ticket booking page keeps the travellers while the visitor receives a coupon', async () => {
  const { user, router } = await openClient('/ec/h5/ticket/book/101', 'leader01')
  await user.type((await traveller(1)).getByLabelText('姓名'), '李小满')
  await user.click(screen.getByRole('button', { name: /选择优惠券/ }))
  await user.click(await screen.findByRole('button', { name: '去领券 ›' }))
  // The search goes from the title up to its coupon, so that the button of another coupon isn't
  // clicked.
  const offer = (await screen.findByText('门票九折')).closest<HTMLElement>('.coupon')!
  await user.click(within(offer).getByRole('button', { name: '领取' }))
  await screen.findByText('领取成功，可在「未使用」中查看')

  // The coupon page is the other detour that `useTravellerLines` permits.
  router.back()
  expect((await traveller(1)).getByLabelText<HTMLInputElement>('姓名').value).toBe('李小满')
  await user.click(screen.getByRole('button', { name: /选择优惠券/ }))
  await user.click(await screen.findByRole('button', { name: /门票九折/ }))
  // The coupon takes a tenth off the 120.00 for one ticket.
  await screen.findByText('¥108.00')
})

test('the ticket booking page shows number and phone of saved travellers, whose masked names can be the same', async () => {
  const { user, auth } = await openClient('/ec/h5/ticket/book/101', 'leader01')
  const family = { userId: auth.userId!, id: null, certType: 'idcard' }
  // Father and child share the surname, so both names are masked as 周**. Only the number, the
  // phone and the mark for minors tell the rows apart.
  const father = { ...family, name: '周大海', certNo: '110105198806120036', phone: '13812340036' }
  await realnameApi.saveVisitor({ ...father, guardian: '' })
  const child = { ...family, name: '周小满', certNo: '110105201901010040', phone: '' }
  await realnameApi.saveVisitor({ ...child, guardian: father.name })

  await user.click(await screen.findByText('常用出行人 ›'))
  const rows = (await screen.findAllByText('周**')).map((name) => name.closest('p')!.textContent)
  expect(rows.filter((row) => row.includes('未成年'))).toEqual([expect.stringContaining('0040')])
  expect(rows.filter((row) => row.includes('138****0036'))).toHaveLength(1)
})

test.each([
  ['stays open for a visitor who has typed something', '李小满', '/ec/h5/ticket/book/101'],
  ['makes way for an interrupted payment while it is empty', '', '/ec/h5/pay/EC2'],
])('after the login, the ticket booking page %s', async (_case, name, end) => {
  const path = '/ec/h5/ticket/book/101'
  const { user, router, service } = await openClient(path)
  const field = (await traveller(1)).getByLabelText('姓名')
  if (name) await user.type(field, name)
  // Stored for user 9, who signs in below, so in both cases a payment is waiting. Only the typed
  // name decides where the visitor ends up.
  storeStartedPayment({ wish: { userId: 9 }, bizNo: 'EC2', screen: '/ec/h5/pay/EC2' })
  await router.push(`/login/h5?redirect=${path}`)
  // Makes sure that the first form has left the page, so `traveller(1)` below finds the one opened
  // after the login.
  await waitFor(() => expect(field.isConnected).toBe(false))
  useAuthStore().persist(await signInTo(service, 'tourist01'))
  await router.replace(path)
  await traveller(1)
  // Gives code that is loaded on demand time to finish. Without it, the case that stays on the
  // page could pass before a move to the payment page had a chance to happen.
  await vi.dynamicImportSettled()
  await waitFor(() => expect(router.currentRoute.value.path).toBe(end))
})
