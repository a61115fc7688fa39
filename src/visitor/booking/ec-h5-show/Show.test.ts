/*
 * Plays the booking of show seats from the list of sessions to the dialog with the code, and
 * compares the outcome with the bookings that the demo service holds. The screen tells what the
 * visitor learns, while `openBookingsIn` tells how many bookings really exist, and the two can
 * differ when a reply is lost. The tests of lost replies break the create request, some of them
 * the list of own bookings too, and check that the client finds the earlier booking instead of
 * silently making another. `withSeats` cuts the programme down to one session, so that seat
 * numbers and button names are unambiguous.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { useAuthStore } from '@/core/session/auth'
import { clearUnanswered } from '@/core/use/once'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { bookings } from '#demo/ec/bookings/bookingBook'
import { performances } from '#demo/ec/bookings/showBook'
import type { DemoService } from '#demo/index'
import { storeStartedPayment } from '@/visitor/shared/payments/startedPayments'
import { loseReply, loseReplyAndRecord, openClient, screen, signInTo, waitFor, within } from '#testing'

const NOW = '2027-03-09 08:00'
const CREATE = '/api/v1/ec/booking/create'

const park = ({ world }: DemoService) => world.tenant(DEMO_TENANT_ID)
/**
 * The expectations rely on this list being empty when a test begins. One entry then means that the
 * test made exactly one booking.
 */
const openBookingsIn = (service: DemoService) => bookings(park(service)).where(({ status }) => status === 0)

/** Leaves only one session, with the given number of seats. */
const withSeats =
  (seats: number) =>
  ({ service }: { service: DemoService }) => {
    // The stored session is changed in place, so the service already uses these seats and this
    // price when the page asks for its list.
    const [first, ...others] = performances(park(service)).all()
    Object.assign(first!, { seats, priceYuan: 38 })
    for (const { sessionId } of others) performances(park(service)).remove(sessionId)
  }

/**
 * The client looks here for a booking whose reply got lost. With this address cut off as well, it
 * can't tell whether the booking arrived.
 */
const MINE = '/api/v1/ec/booking/mine'

/**
 * Limits later searches to one dialog. That matters because 确认预约 names both a dialog and a button.
 */
const dialog = async (name: string) => within(await screen.findByRole('dialog', { name }))

it('the show page books seats with the account’s name and phone number, and shows the code', async () => {
  const { user, router, service } = await openClient('/ec/h5/show', {
    as: 'tourist01',
    now: NOW,
    prepare: withSeats(3),
  })
  await user.click(await screen.findByRole('button', { name: '立即预约 ›' }))
  const form = await dialog('确认预约')
  expect(form.getByLabelText('联系人')).toHaveProperty('value', '叶初晴')
  await user.clear(form.getByLabelText(/手机号/))
  await user.type(form.getByLabelText(/手机号/), '1390001')
  await user.click(form.getByRole('button', { name: '确认预约' }))
  await form.findByText('请填写正确的 11 位手机号')
  // `type` appends to what the field holds: 1390001 and 0009 make the 11 digits 13900010009. The
  // refused input must therefore have stayed in the field.
  await user.type(form.getByLabelText(/手机号/), '0009')
  await user.click(form.getByRole('button', { name: '增加' }))
  await user.click(form.getByRole('button', { name: '增加' }))
  // The quantity has grown from 1 to 3, which is all that is left, so it can't go higher. Three
  // seats at 38 yuan make the ¥114.00 below.
  expect(form.getByRole('button', { name: '增加' })).toHaveProperty('disabled', true)
  form.getByText('¥114.00')
  // The second click comes right after the first and must not book again. `toMatchObject` also
  // compares the length of the array, so a second booking would fail the check below.
  await user.dblClick(form.getByRole('button', { name: '确认预约' }))

  const done = await dialog('预约成功')
  expect(openBookingsIn(service)).toMatchObject([{ qty: 3, phone: '13900010009', userId: 9 }])
  done.getByText(openBookingsIn(service)[0]!.verifyCode)
  // The list behind the dialog has to show the new stock while the dialog is still open.
  await screen.findByRole('button', { name: '已售罄' })
  await user.click(done.getByRole('button', { name: '查看我的预约' }))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/h5/my-bookings'))
})

it('the show page keeps the form when another visitor takes the last seats, and lowers the quantity', async () => {
  const { user, service } = await openClient('/ec/h5/show', {
    as: 'tourist01',
    now: NOW,
    prepare: withSeats(3),
  })
  await user.click(await screen.findByRole('button', { name: '立即预约 ›' }))
  const form = await dialog('确认预约')
  await user.click(form.getByRole('button', { name: '增加' }))
  await user.type(form.getByLabelText('备注'), '请安排连座')
  // The seats vanish in the service only, so the page still offers three. The form accepts a
  // quantity of 2, and it is the service that refuses it.
  performances(park(service)).all()[0]!.seats = 1
  await user.click(form.getByRole('button', { name: '确认预约' }))
  await screen.findByText('余位不足，仅剩 1 位')
  // Only the quantity may change, from 2 to the single seat left. The remark must survive, as the
  // visitor would otherwise have to type it again.
  await waitFor(() => expect(form.getByRole('textbox', { name: '份数' })).toHaveProperty('value', '1'))
  expect(form.getByLabelText('备注')).toHaveProperty('value', '请安排连座')
  await user.click(form.getByRole('button', { name: '确认预约' }))
  await dialog('预约成功')
  expect(openBookingsIn(service)).toMatchObject([{ qty: 1, remark: '请安排连座' }])
})

it('the show page finds a booking after a lost reply, and books no second one', async () => {
  const { user, service } = await openClient('/ec/h5/show', {
    as: 'tourist01',
    now: NOW,
    prepare: (client) => {
      // `withSeats` returns a function that prepares the client, so it is called here with that
      // client to combine both preparations.
      withSeats(30)(client)
      // Only the reply to the booking is lost. The list of own bookings still answers, so the
      // client can find the booking without asking the visitor anything.
      client.network.intercept(CREATE, loseReply)
    },
  })
  await user.click(await screen.findByRole('button', { name: '立即预约 ›' }))
  await user.click((await dialog('确认预约')).getByRole('button', { name: '确认预约' }))
  ;(await dialog('预约成功')).getByText(/预约已生效/)
  expect(openBookingsIn(service)).toHaveLength(1)
})

it('the show page opens no form for a session that is sold out', async () => {
  const { user } = await openClient('/ec/h5/show', { now: NOW, prepare: withSeats(0) })
  // The button of a sold-out session can still be clicked, but it answers with a message instead
  // of the form.
  await user.click(await screen.findByRole('button', { name: '已售罄' }))
  await screen.findByText('该场次已售罄')
  expect(screen.queryByRole('dialog')).toBeNull()
  await user.click(screen.getByRole('button', { name: '导航' }))
  await screen.findByText('暂无剧场坐标')
})

it('the show page does not mistake another booking for one that never arrived', async () => {
  const { user, network, service } = await openClient('/ec/h5/show', { as: 'tourist01', now: NOW })
  const book = async (at: number) => {
    await user.click((await screen.findAllByRole('button', { name: '立即预约 ›' }))[at]!)
    const form = await dialog('确认预约')
    await user.click(form.getByRole('button', { name: '确认预约' }))
    return form
  }
  // Unlike a lost reply, this keeps the request from reaching the service at all, so the first
  // attempt leaves no booking behind.
  const connect = network.disconnect(CREATE)
  const form = await book(0)
  await user.click(await screen.findByRole('button', { name: '知道了' }))
  // The button is disabled for a while after the failure, and a click during that time would do
  // nothing.
  await waitFor(() => expect(form.getByRole('button', { name: '取消' })).toHaveProperty('disabled', false))
  await user.click(form.getByRole('button', { name: '取消' }))
  connect()
  // The same show at the same hour, a day later.
  await book(3)
  await user.click((await dialog('预约成功')).getByRole('button', { name: '继续逛' }))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // The first session is tried again while a very similar booking exists for the fourth one. The
  // client must not take that one for its own lost attempt, and has to book.
  await book(0)
  ;(await dialog('预约成功')).getByText('预约单号')
  // In the order of booking: session 4 from `book(3)`, then session 1 from the last `book(0)`. The
  // attempt without a connection doesn't appear.
  expect(openBookingsIn(service).map(({ bizId }) => bizId)).toEqual(['4', '1'])
})

it('the show page finds a booking after a lost reply, although the form was opened again for more people', async () => {
  const { user, network, service } = await openClient('/ec/h5/show', { as: 'tourist01', now: NOW })
  const open = async () => {
    await user.click((await screen.findAllByRole('button', { name: '立即预约 ›' }))[0]!)
    return dialog('确认预约')
  }
  // The service records the booking, but the client gets neither the reply nor the list to look it
  // up in. Calling `findAgain` makes the lookup possible again.
  const findAgain = loseReplyAndRecord(network, CREATE, MINE)
  const form = await open()
  await user.click(form.getByRole('button', { name: '确认预约' }))
  await user.click(await screen.findByRole('button', { name: '知道了' }))
  // While the result is unknown, the form offers a lookup in place of another booking.
  await form.findByRole('button', { name: '查询结果' })
  await user.click(form.getByRole('button', { name: '取消' }))
  findAgain()
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  const again = await open()
  // Two seats are a different request from the lost one for a single seat. The client must still
  // settle the earlier one first.
  await user.click(again.getByRole('button', { name: '增加' }))
  await user.click(again.getByRole('button', { name: '确认预约' }))
  await screen.findByText(/刚才没有答复的操作已经生效/)
  // The quantity of 1 shows that this is the booking from the first form, and that the request for
  // two was not carried out on top of it.
  expect(openBookingsIn(service)).toMatchObject([{ qty: 1 }])
})

it('the show page keeps the quantity while its own booking may have taken the last seats', async () => {
  const { user, network, service } = await openClient('/ec/h5/show', {
    as: 'tourist01',
    now: NOW,
    prepare: withSeats(2),
  })
  await user.click(await screen.findByRole('button', { name: '立即预约 ›' }))
  const form = await dialog('确认预约')
  await user.click(form.getByRole('button', { name: '增加' }))
  const findAgain = loseReplyAndRecord(network, CREATE, MINE)
  await user.click(form.getByRole('button', { name: '确认预约' }))
  await user.click(await screen.findByRole('button', { name: '知道了' }))
  // The lost request has taken both seats, so the list that is loaded again calls the session sold
  // out.
  await screen.findByText('已售罄', { selector: 'button' })
  // Lowering the quantity is right when another visitor took the seats. Here it would alter a
  // request whose result is still open, so the 2 has to stay.
  expect(form.getByRole('textbox', { name: '份数' })).toHaveProperty('value', '2')
  findAgain()
  await user.click(form.getByRole('button', { name: '查询结果' }))
  ;(await dialog('预约成功')).getByText(/预约已生效/)
  expect(openBookingsIn(service)).toMatchObject([{ qty: 2 }])
})

it('the show page opens the form again after signing in, instead of an interrupted payment', async () => {
  const { user, router, auth, service } = await openClient('/ec/h5/show', { now: NOW })
  await user.click((await screen.findAllByRole('button', { name: '立即预约 ›' }))[0]!)
  await user.type((await dialog('确认预约')).getByLabelText(/手机号/), '13800001111')
  await user.type(screen.getByLabelText('备注'), '请安排连座')
  await user.click(screen.getByRole('button', { name: '确认预约' }))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  // The old form must be gone before the login. Otherwise the search further down could find it
  // instead of the one that is opened again.
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  auth.persist(await signInTo(service, 'tourist01'))
  // Belongs to user 9, who has just signed in, so the client has a reason to move to the payment
  // page. The reopened form must take precedence.
  storeStartedPayment({ wish: { userId: 9 }, bizNo: 'EC2', screen: '/ec/h5/pay/EC2' })
  await router.push('/ec/h5/show')
  const form = await dialog('确认预约')
  expect(form.getByLabelText(/手机号/)).toHaveProperty('value', '13800001111')
  await user.click(form.getByRole('button', { name: '确认预约' }))
  await user.click((await dialog('预约成功')).getByRole('button', { name: '继续逛' }))
  expect(openBookingsIn(service)).toMatchObject([{ phone: '13800001111', remark: '请安排连座', userId: 9 }])
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await new Promise((resolve) => setTimeout(resolve, 1000)) // Longer than the client waits for the next dialog.
  expect(router.currentRoute.value.path).toBe('/ec/h5/show')
})

it('the show page shows the next visitor on the same phone no question about an earlier visitor’s booking', async () => {
  const { user, network, service } = await openClient('/ec/h5/show', {
    as: 'tourist01',
    now: NOW,
    prepare: withSeats(30),
  })
  const book = async () => {
    await user.click(await screen.findByRole('button', { name: '立即预约 ›' }))
    const form = await dialog('确认预约')
    await user.clear(form.getByLabelText(/手机号/))
    // Takes the number of whoever is signed in at that moment, so the same steps serve both
    // visitors.
    await user.type(form.getByLabelText(/手机号/), useAuthStore().user!.phone!)
    await user.click(form.getByRole('button', { name: '确认预约' }))
    return form
  }
  const connect = network.disconnect(CREATE)
  const form = await book()
  await user.click(await screen.findByRole('button', { name: '知道了' }))
  await waitFor(() => expect(form.getByRole('button', { name: '取消' })).toHaveProperty('disabled', false))
  await user.click(form.getByRole('button', { name: '取消' }))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  connect()

  // The user changes without a reload, so whatever the client holds in memory about the first
  // visitor's attempt is still there.
  useAuthStore().persist(await signInTo(service, 'merchant01'))
  await book()
  // A question about the earlier attempt would stand in the way, and this dialog would not appear.
  await dialog('预约成功')
})

it('the show page asks after a reload before it books again what a lost reply has booked', async () => {
  const { user, network, service } = await openClient('/ec/h5/show', {
    as: 'tourist01',
    now: NOW,
    prepare: withSeats(30),
  })
  const openForm = async () => {
    await user.click(await screen.findByRole('button', { name: '立即预约 ›' }))
    return dialog('确认预约')
  }
  const reconnect = loseReplyAndRecord(network, CREATE, MINE)
  await user.click((await openForm()).getByRole('button', { name: '确认预约' }))
  await user.click(await screen.findByRole('button', { name: '知道了' }))
  await user.click(await screen.findByRole('button', { name: '取消' }))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  reconnect()
  // Together with the next line this imitates a reload: the memory of unanswered requests is
  // emptied and the page gets a new start time, while the rest of the client runs on.
  clearUnanswered()
  // The start time is set one millisecond ahead of now, so the first attempt lies before it.
  vi.spyOn(performance, 'timeOrigin', 'get').mockReturnValue(Date.now() + 1)
  // Registered right after the spy, so that the real start time returns even if a later step
  // fails.
  onTestFinished(() => {
    vi.restoreAllMocks()
  })

  // Without the list the client can't check for an earlier booking. It must then report the failed
  // connection and book nothing.
  const reconnectList = network.disconnect(MINE)
  const form = await openForm()
  const submit = () => user.click(form.getByRole('button', { name: '确认预约' }))
  await submit()
  await screen.findByText(/^无法连接/)
  reconnectList()

  // An impatient visitor closes both questions without reading them.
  await submit()
  await screen.findByText(/查到 1 条与刚才填写的内容相同的记录/)
  // Escape on the first question leads to the second one, and Escape there ends the attempt.
  // Neither may count as consent, so the number of bookings stays at 1.
  await user.keyboard('{Escape}')
  await screen.findByText('确定再预约一份吗？')
  await user.keyboard('{Escape}')
  await waitFor(() => expect(screen.queryByText('确定再预约一份吗？')).toBeNull())
  expect(openBookingsIn(service)).toHaveLength(1)

  await submit()
  await screen.findByText(/查到 1 条与刚才填写的内容相同的记录/)
  await user.keyboard('{Escape}')
  // Only this button agrees to a second booking, which raises the count from 1 to 2.
  await user.click(await screen.findByRole('button', { name: '再预约一份' }))
  await dialog('预约成功')
  expect(openBookingsIn(service)).toHaveLength(2)
})
