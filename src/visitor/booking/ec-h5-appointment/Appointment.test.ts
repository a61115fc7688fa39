/*
 * Books, cancels and reopens appointments as a visitor, and compares the screen with what the demo
 * service has stored. `open` and `openForm` lead to the form of a project, while `bookingsOf` asks
 * the service, so a wrong message on the page can't hide a missing or double booking.
 * `openWithEndedSession` and `openBeforeReminder` set up longer situations that several tests
 * share. The clock is fixed in each test, since days, slots and reminders depend on it.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import {
  withReplyTime,
  loseReply,
  loseReplyAndRecord,
  type Network,
  openClient,
  screen,
  signInTo,
  waitFor,
  within,
} from '#testing'
import { appointments, STATUS } from '#demo/ec/appointments/appointmentBook'
import { ecAppointmentApi } from '@/core/api/ec/appointments'
import { storageKeys } from '@/core/lib/storage'

const KAYAK = 2
const WORKSHOP = 3
const NOW = '2027-03-09 09:30'
const CREATE = '/api/v1/ec/appointment/record/create'
const TIMESLOTS = '/api/v1/ec/appointment/timeslot/list'

const open = (now = NOW) => openClient('/ec/h5/appointment', { as: 'tourist01', now })
type User = Awaited<ReturnType<typeof open>>['user']

/**
 * Returns queries limited to the dialog, so that equal texts on the page behind it don't match.
 */
async function openForm(user: User, project: string) {
  await user.click(await screen.findByRole('button', { name: project }))
  return within(await screen.findByRole('dialog', { name: project }))
}
/**
 * Compares only the start of the label, because more text may follow the time. It waits, as slots
 * load separately from the form.
 */
const slotButton = (time: string) => screen.findByRole('button', { name: new RegExp(`^${time}`) })
/**
 * Reads a single page of 50 records, so a test must not create more bookings than that.
 */
const bookingsOf = async (projectName: string) =>
  (await ecAppointmentApi.records({ page: 1, size: 50 })).list!.filter(
    (one) => one.projectName === projectName,
  )

test('the appointment page books a parent and a child by name, only once when the reply is lost', async () => {
  const { user, network } = await open()
  const form = await openForm(user, '玻璃栈道体验')
  await user.click(form.getByRole('button', { name: /^明天/ }))
  await user.click(await slotButton('14:00'))
  // Ten digits, one too few. The "7" typed after the message completes the number.
  await user.type(form.getByLabelText('预约手机号'), '1391234000')
  await user.click(form.getByText('提交预约'))
  await form.findByText('请填写正确的手机号')
  await user.type(form.getByLabelText('预约手机号'), '7')

  await user.click(form.getByRole('button', { name: '增加' }))
  const names = form.getAllByLabelText('姓名')
  const numbers = form.getAllByLabelText('18 位身份证号')
  await user.type(names[0]!, '李安娜')
  // The spaces are deliberate: a number typed in groups must be accepted too.
  await user.type(numbers[0]!, '110105 19900307 0025')
  await user.type(names[1]!, '李小满')
  // Digits 7 to 14 of an ID number are the birth date, here 2019-01-01, so this traveller is 8
  // years old and needs a guardian.
  await user.type(numbers[1]!, '110105201901010040')
  await user.click(form.getByText('提交预约'))
  await screen.findByText('「李小满」未满 14 周岁，须填写监护人姓名')
  // Neither of the two rejected attempts may have reached the service as a booking.
  expect(await bookingsOf('玻璃栈道体验')).toEqual([])

  await user.type(form.getByLabelText(/^监护人姓名/), '李安娜')
  network.intercept(CREATE, loseReply)
  await user.click(form.getByText('提交预约'))
  await screen.findByText('实名预约成功')
  // The reminders are due 60 and 30 minutes before the start at 14:00.
  await screen.findByText('我的场次 2027-03-10 14:00 · 提醒 13:00 / 13:30')
  // `toMatchObject` also compares the length of the array, so a second booking after the lost
  // reply would fail here.
  expect(await bookingsOf('玻璃栈道体验')).toMatchObject([{ qty: 2, slotDate: '2027-03-10' }])
})

test('the appointment page shows an error, not an empty list, when the saved travellers fail to load', async () => {
  const { user, network } = await open()
  const reconnect = network.disconnect('/api/v1/realname/visitor/my')
  const form = await openForm(user, '玻璃栈道体验')
  await user.click(form.getByText('选择常用出行人'))
  await screen.findByText(/无法连接到服务/)
  reconnect()
  // The second click has to load the travellers again instead of keeping the failed result.
  await user.click(form.getByText('选择常用出行人'))
  await form.findByText('叶**')
})

test('the appointment page changes to the new day in a form that stayed open overnight, without choosing a slot', async () => {
  // `setTimeout` stays real, because waiting for elements and typing would otherwise stand still.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'], now: new Date('2027-03-09T09:30') })
  onTestFinished(() => void vi.useRealTimers())
  const { user } = await openClient('/ec/h5/appointment', { as: 'tourist01' })
  const form = await openForm(user, '贝壳拓印工坊')
  await user.click(await slotButton('14:00'))
  await user.type(form.getByLabelText('预约手机号'), '13912340007')
  // Setting the time fires no timers. The minute added next runs the intervals, through which the
  // open form can notice the new day.
  vi.setSystemTime(new Date('2027-03-10T08:00'))
  vi.advanceTimersByTime(60_000)
  await form.findByRole('button', { name: /^今天\s*03\/10/, pressed: true })
  await user.click(form.getByText('提交预约'))
  // The slot chosen the day before must not carry over to the new day, while the phone number
  // typed in the form stays.
  await form.findByText('请选择时段')
  expect(form.getByLabelText<HTMLInputElement>('预约手机号').value).toBe('13912340007')
})

test('the appointment page keeps the form when another visitor takes the last place, and books no other slot instead', async () => {
  const { user } = await open()
  // Looks for a slot with exactly one place, so that a single other booking fills it.
  const [slot] = (await ecAppointmentApi.timeslots({ projectId: WORKSHOP, date: '2027-03-10' })).filter(
    ({ remain }) => remain === 1,
  )
  const form = await openForm(user, '贝壳拓印工坊')
  await user.click(form.getByRole('button', { name: /^明天/ }))
  await user.click(await slotButton(slot!.startTime))
  await user.type(form.getByLabelText('联系人姓名'), '李安娜')
  await user.type(form.getByLabelText('预约手机号'), '13912340007')

  const other = { phone: '13912340008', contactName: '', qty: 1, realname: null }
  // Takes the place behind the page's back: the form still shows the slot as free.
  await ecAppointmentApi.createRecord({ projectId: WORKSHOP, timeslotId: slot!.timeslotId, ...other })
  await user.click(form.getByText('提交预约'))
  await screen.findByText('该时段已约满，请选择其他时段')
  // Looks the button up again on each try, since it may be replaced when the slots are reloaded.
  await waitFor(async () => expect((await slotButton(slot!.startTime)).matches(':disabled')).toBe(true))
  expect(form.getByLabelText<HTMLInputElement>('联系人姓名').value).toBe('李安娜')

  // Sending again asks for a slot, which shows that the full one was deselected and no other was
  // chosen in its place.
  await user.click(form.getByText('提交预约'))
  await form.findByText('请选择时段')
})

test('the appointment page finds a booking of the last place after a lost reply, once the bookings can be loaded', async () => {
  const { user, network } = await open()
  const slots = await ecAppointmentApi.timeslots({ projectId: WORKSHOP, date: '2027-03-10' })
  const form = await openForm(user, '贝壳拓印工坊')
  await user.click(form.getByRole('button', { name: /^明天/ }))
  await user.click(await slotButton(slots.find(({ remain }) => remain === 1)!.startTime))
  await user.type(form.getByLabelText('预约手机号'), '13912340007')

  // The booking is made, but neither its reply nor the list of bookings arrives, so the page can't
  // tell the outcome until `reconnect()`.
  const reconnect = loseReplyAndRecord(network, CREATE, '/api/v1/ec/appointment/record/list')
  await user.click(form.getByText('提交预约'))
  await user.click(await screen.findByText('知道了'))
  reconnect()
  await user.click(await form.findByText('查询结果'))
  await screen.findByText('预约成功')
  // Asking for the result must find the existing booking, not make another one.
  expect(await bookingsOf('贝壳拓印工坊')).toHaveLength(1)
})

test('the appointment page hides the slots of the previous day while those of the chosen day load', async () => {
  const { user, network } = await open()
  const form = await openForm(user, '海湾皮划艇')
  // Today's slots must be visible first. Otherwise the later check that "14:00" is gone would pass
  // without proving anything.
  await slotButton('14:00')
  let sendReply = () => {}
  // The query limits the delay to one day, so the slots of the other days load normally.
  network.intercept(`${TIMESLOTS}?projectId=${KAYAK}&date=2027-03-10`, async (pass) => {
    await new Promise<void>((resolve) => (sendReply = resolve))
    return pass()
  })
  await user.click(form.getByRole('button', { name: /^明天/ }))
  await waitFor(() => expect(form.queryByRole('button', { name: /^14:00/ })).toBeNull())
  // Sending while the slots load must not use one from the day before.
  await user.click(form.getByText('提交预约'))
  await form.findByText('请选择时段')

  await user.click(form.getByRole('button', { name: /^周四/ }))
  await user.click(await slotButton('15:00'))
  // The reply for the day that is no longer chosen arrives after "15:00" was picked, and must not
  // change the slots or the choice.
  sendReply()
  await user.type(form.getByLabelText('预约手机号'), '13912340007')
  await user.click(form.getByText('提交预约'))
  await screen.findByText('预约成功')
  expect(await bookingsOf('海湾皮划艇')).toContainEqual(
    expect.objectContaining({ slotDate: '2027-03-11', startTime: '15:00' }),
  )
})

test('the appointment page books by the park’s date, not by the phone’s', async () => {
  const { user, network } = await openClient('/ec/h5/mine', { as: 'tourist01', now: NOW })
  // The phone's clock says March 9, but the reply says March 11. The test starts on another page
  // so that this is in place before the projects are requested.
  network.intercept('/api/v1/ec/appointment/project/list', withReplyTime('2027-03-11T09:30'))
  await user.click(screen.getByRole('link', { name: '项目预约' }))
  const form = await openForm(user, '海湾皮划艇')
  form.getByRole('button', { name: '今天 03/11', pressed: true })
  await user.click(await slotButton('14:00'))
  await user.type(form.getByLabelText('预约手机号'), '13912340007')
  await user.click(form.getByText('提交预约'))
  await screen.findByText('预约成功')
  expect(await bookingsOf('海湾皮划艇')).toContainEqual(expect.objectContaining({ slotDate: '2027-03-11' }))
})

/** The session ends while the visitor is booking, and the login page opens. */
async function openWithEndedSession() {
  const client = await open()
  const { user, router, network } = client
  const form = await openForm(user, '玻璃栈道体验')
  await user.click(form.getByRole('button', { name: /^明天/ }))
  await user.click(await slotButton('14:00'))
  await user.type(form.getByLabelText('预约手机号'), '13912340007')
  await user.type(form.getByLabelText('姓名'), '李安娜')
  await user.type(form.getByLabelText('18 位身份证号'), '110105199003070025')
  // Without this entry the client can't renew the session when the next reply says that the login
  // has expired.
  localStorage.removeItem(storageKeys.refresh)
  const undo = network.intercept('/api/v1/realname/verify', () =>
    Promise.resolve(Response.json({ code: 2000, msg: '登录已失效' })),
  )
  await user.click(form.getByText('提交预约'))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  // The dialog must be gone here, so that a dialog found later is known to have been opened again.
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // Lets the identity check succeed again after the next sign-in.
  undo()
  return client
}

test('the appointment page opens the form again after the next sign-in, with all travellers', async () => {
  const { user, router, auth, service } = await openWithEndedSession()
  // Back without signing in: a guest can't send the form.
  await router.push('/ec/h5/appointment')
  await user.click(await screen.findByText('去登录'))
  expect(screen.queryByRole('dialog')).toBeNull()
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  // Stores a new session directly instead of filling in the login page.
  auth.persist(await signInTo(service, 'tourist01'))
  await router.push('/ec/h5/appointment')

  const reopenedForm = within(await screen.findByRole('dialog', { name: '玻璃栈道体验' }))
  await reopenedForm.findByRole('button', { name: /^14:00/, pressed: true })
  // Nothing is typed again, so the booking succeeds only if the phone number and the travellers
  // were restored as well.
  await user.click(reopenedForm.getByText('提交预约'))
  await screen.findByText('实名预约成功')
  expect(await bookingsOf('玻璃栈道体验')).toMatchObject([{ slotDate: '2027-03-10', startTime: '14:00' }])
})

test('the appointment page does not show the form to another user who signs in', async () => {
  const { router, auth, service } = await openWithEndedSession()
  auth.persist(await signInTo(service, 'leader01'))
  await router.push('/ec/h5/appointment')
  // Waits until the projects are shown, because a missing dialog proves nothing while the page is
  // still loading.
  await screen.findByRole('button', { name: /玻璃栈道体验/ })
  expect(screen.queryByRole('dialog')).toBeNull()
})

/** Opens the page at 9:20, with a kayak booked for 10:00 and a reminder due at 9:30. */
async function openBeforeReminder() {
  // Starts on another page, so that the booking exists before the appointment page first loads its
  // lists.
  const client = await openClient('/ec/h5/mine', { as: 'tourist01', now: '2027-03-09 09:20' })
  const slots = await ecAppointmentApi.timeslots({ projectId: KAYAK, date: '2027-03-09' })
  const { timeslotId } = slots.find(({ startTime }) => startTime === '10:00')!
  const booking = { phone: '13912340007', contactName: '', qty: 1, realname: null }
  await ecAppointmentApi.createRecord({ projectId: KAYAK, timeslotId, ...booking })
  await client.router.push('/ec/h5/appointment')
  await screen.findByText('我的场次 2027-03-09 10:00 · 提醒 09:30')
  return client
}
/** Clicks "我的预约" and waits until its lists are loaded. */
async function openMyBookings(user: User, network: Network) {
  const loads = () => network.calls.filter((call) => call.includes('/record/list')).length
  // Counted before the click, so that the load caused by the click is told apart from earlier
  // ones.
  const before = loads()
  await user.click(screen.getByRole('tab', { name: '我的预约' }))
  await waitFor(() => expect(loads()).toBe(before + 1))
  await waitFor(() => expect(document.querySelector('[aria-busy="true"]')).toBeNull())
}
/**
 * 9:40 lies between the reminder at 9:30 and the start at 10:00. Only the clock is set and no
 * timers fire, so the reminder waits for the next load.
 */
const advanceToReminder = () => vi.setSystemTime(new Date('2027-03-09T09:40'))

test('the appointment page shows a due reminder once, when the lists are loaded again', async () => {
  const { user } = await openBeforeReminder()
  advanceToReminder()
  await user.click(screen.getByRole('tab', { name: '我的预约' }))
  const notice = within(await screen.findByRole('dialog', { name: '预约提醒' }))
  notice.getByText(
    '您预约的「海湾皮划艇」即将开始，场次 2027-03-09 10:00，请提前到场核销。（本场共安排 1 次提醒，提前 30 分钟开始）',
  )
  await user.click(notice.getByText('知道了'))
  // Exactly one reminder is remembered, and the stored entry is what marks it as shown.
  expect(Object.keys(JSON.parse(localStorage.getItem('ec_appt_reminded')!))).toEqual(['P2:0'])
})

test('the appointment page shows no reminder for a booking that was just cancelled', async () => {
  const { user, network } = await openBeforeReminder()
  await user.click(screen.getByRole('tab', { name: '我的预约' }))
  const [cancel] = await screen.findAllByText('取消预约')
  // The reminder falls due only after the list has loaded and before the cancellation, so the
  // reload that follows could wrongly show it.
  advanceToReminder()
  await user.click(cancel!)
  await user.click(await screen.findByText('确定'))
  await screen.findByText('已取消')
  await openMyBookings(user, network)
  // No entry was ever stored, so the reminder was not shown and closed unnoticed in between
  // either.
  expect(localStorage.getItem('ec_appt_reminded')).toBeNull()
})

test.each([
  ['verified', '已核销', STATUS.verified],
  ['cancelled', '已取消', STATUS.cancelled],
])('the appointment page shows no reminder for a booking that was %s', async (_what, state, status) => {
  const { user, network, service } = await openBeforeReminder()
  const [booking] = (await bookingsOf('海湾皮划艇')).filter(({ startTime }) => startTime === '10:00')
  // Changes the stored booking directly, as staff or another device might. The page still has the
  // old status and learns the new one from the same load that would show the reminder.
  appointments(service.world.tenant(1)).get(booking!.recordId).status = status
  advanceToReminder()
  await openMyBookings(user, network)
  await screen.findByText(state)
  expect(localStorage.getItem('ec_appt_reminded')).toBeNull()
})

test('the appointment page opens from the list of all orders, and shows the booking with its code', async () => {
  const { user } = await openClient('/ec/h5/orders', { as: 'tourist01', now: NOW })
  await user.click(await screen.findByText('海湾皮划艇'))
  // The code follows this label, so only the start of the text is compared.
  await screen.findByText(/^核销码/)
})
