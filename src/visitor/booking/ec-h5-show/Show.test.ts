import { expect, it } from 'vitest'
import { useAuthStore } from '@/core/session/auth'
import { forgetUnanswered } from '@/core/use/once'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { bookings } from '#demo/ec/bookings/bookingBook'
import { sessions } from '#demo/ec/bookings/showBook'
import type { DemoService } from '#demo/index'
import { loseReply, loseTrack, openClient, screen, signedIn, waitFor, within } from '#testing'

const NOW = '2027-03-09 08:00'
const CREATE = '/api/v1/ec/booking/create'

const park = ({ world }: DemoService) => world.tenant(DEMO_TENANT_ID)
const madeIn = (service: DemoService) => bookings(park(service)).where(({ status }) => status === 0)

/** With one session only, which has so many seats. */
const withSeats =
  (seats: number) =>
  ({ service }: { service: DemoService }) => {
    const [first, ...others] = sessions(park(service)).all()
    Object.assign(first!, { seats })
    for (const { sessionId } of others) sessions(park(service)).remove(sessionId)
  }

const MINE = '/api/v1/ec/booking/mine'

const dialog = async (name: string) => within(await screen.findByRole('dialog', { name }))

it('books seats with the account’s own name and number, and shows the code', async () => {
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
  await user.type(form.getByLabelText(/手机号/), '0009')
  await user.click(form.getByRole('button', { name: '增加' }))
  await user.click(form.getByRole('button', { name: '增加' }))
  expect(form.getByRole('button', { name: '增加' })).toHaveProperty('disabled', true)
  await user.dblClick(form.getByRole('button', { name: '确认预约' }))

  const done = await dialog('预约成功')
  expect(madeIn(service)).toMatchObject([{ qty: 3, phone: '13900010009', userId: 9 }])
  done.getByText(madeIn(service)[0]!.verifyCode)
  await screen.findByRole('button', { name: '已售罄' })
  await user.click(done.getByRole('button', { name: '查看我的预约' }))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/h5/my-bookings'))
})

it('keeps what was typed when somebody else takes the last seats', async () => {
  const { user, service } = await openClient('/ec/h5/show', {
    as: 'tourist01',
    now: NOW,
    prepare: withSeats(3),
  })
  await user.click(await screen.findByRole('button', { name: '立即预约 ›' }))
  const form = await dialog('确认预约')
  await user.click(form.getByRole('button', { name: '增加' }))
  await user.type(form.getByLabelText('备注'), '请安排连座')
  sessions(park(service)).all()[0]!.seats = 1
  await user.click(form.getByRole('button', { name: '确认预约' }))
  await screen.findByText('余位不足，仅剩 1 位')
  await waitFor(() => expect(form.getByRole('textbox', { name: '份数' })).toHaveProperty('value', '1'))
  expect(form.getByLabelText('备注')).toHaveProperty('value', '请安排连座')
  await user.click(form.getByRole('button', { name: '确认预约' }))
  await dialog('预约成功')
  expect(madeIn(service)).toMatchObject([{ qty: 1, remark: '请安排连座' }])
})

it('finds a booking whose answer got lost, and books no second one', async () => {
  const { user, service } = await openClient('/ec/h5/show', {
    as: 'tourist01',
    now: NOW,
    prepare: (given) => {
      withSeats(30)(given)
      given.network.intercept(CREATE, loseReply)
    },
  })
  await user.click(await screen.findByRole('button', { name: '立即预约 ›' }))
  await user.click((await dialog('确认预约')).getByRole('button', { name: '确认预约' }))
  ;(await dialog('预约成功')).getByText(/预约已生效/)
  expect(madeIn(service)).toHaveLength(1)
})

it('opens nothing for a session that is sold out, and says where its theatre is', async () => {
  const { user } = await openClient('/ec/h5/show', { now: NOW, prepare: withSeats(0) })
  await user.click(await screen.findByRole('button', { name: '已售罄' }))
  await screen.findByText('该场次已售罄')
  expect(screen.queryByRole('dialog')).toBeNull()
  await user.click(screen.getByRole('button', { name: '导航' }))
  await screen.findByText('暂无剧场坐标')
})

it('takes no other booking for the one that never arrived', async () => {
  const { user, network, service } = await openClient('/ec/h5/show', { as: 'tourist01', now: NOW })
  const book = async (at: number) => {
    await user.click((await screen.findAllByRole('button', { name: '立即预约 ›' }))[at]!)
    const form = await dialog('确认预约')
    await user.click(form.getByRole('button', { name: '确认预约' }))
    return form
  }
  const connect = network.disconnect(CREATE)
  const form = await book(0)
  await user.click(await screen.findByRole('button', { name: '知道了' }))
  await waitFor(() => expect(form.getByRole('button', { name: '取消' })).toHaveProperty('disabled', false))
  await user.click(form.getByRole('button', { name: '取消' }))
  connect()
  // The same show at the same hour, a day later.
  await book(3)
  await user.click((await dialog('预约成功')).getByRole('button', { name: '继续逛' }))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await book(0)
  ;(await dialog('预约成功')).getByText('预约单号')
  expect(madeIn(service).map(({ bizId }) => bizId)).toEqual(['4', '1'])
})

it('finds a lost booking also from a form that was opened again for more people', async () => {
  const { user, network, service } = await openClient('/ec/h5/show', { as: 'tourist01', now: NOW })
  const open = async () => {
    await user.click((await screen.findAllByRole('button', { name: '立即预约 ›' }))[0]!)
    return dialog('确认预约')
  }
  const findAgain = loseTrack(network, CREATE, MINE)
  const form = await open()
  await user.click(form.getByRole('button', { name: '确认预约' }))
  await user.click(await screen.findByRole('button', { name: '知道了' }))
  await form.findByRole('button', { name: '查询结果' })
  await user.click(form.getByRole('button', { name: '取消' }))
  findAgain()
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  const again = await open()
  await user.click(again.getByRole('button', { name: '增加' }))
  await user.click(again.getByRole('button', { name: '确认预约' }))
  await screen.findByText(/刚才没有答复的操作已经生效/)
  expect(madeIn(service)).toMatchObject([{ qty: 1 }])
})

it.each([
  ['finds a lost booking also after a reload', true],
  ['sends none again after a reload whose questions were closed unread', false],
])('%s', async (_what, isRead) => {
  const { user, network, service } = await openClient('/ec/h5/show', { as: 'tourist01', now: NOW })
  const book = async () => {
    await user.click((await screen.findAllByRole('button', { name: '立即预约 ›' }))[0]!)
    await user.click((await dialog('确认预约')).getByRole('button', { name: '确认预约' }))
  }
  const findAgain = loseTrack(network, CREATE, MINE)
  await book()
  await user.click(await screen.findByRole('button', { name: '知道了' }))
  await user.click(await screen.findByRole('button', { name: '取消' }))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  findAgain()
  forgetUnanswered()
  await book()
  await screen.findByText(/查到 1 条与刚才填写的内容相同的记录/)
  if (isRead) {
    await user.click(screen.getByRole('button', { name: '是刚才提交的' }))
    await screen.findByText(/刚才没有答复的操作已经生效/)
  } else {
    await user.keyboard('{Escape}')
    await screen.findByText(/两次可能都会生效/)
    await user.keyboard('{Escape}')
    await waitFor(() => expect(screen.queryByRole('dialog', { name: '结果未知' })).toBeNull())
    await dialog('确认预约')
  }
  expect(madeIn(service)).toHaveLength(1)
})

it('leaves the number alone while its own booking may have taken the last seats', async () => {
  const { user, network, service } = await openClient('/ec/h5/show', {
    as: 'tourist01',
    now: NOW,
    prepare: withSeats(2),
  })
  await user.click(await screen.findByRole('button', { name: '立即预约 ›' }))
  const form = await dialog('确认预约')
  await user.click(form.getByRole('button', { name: '增加' }))
  const findAgain = loseTrack(network, CREATE, MINE)
  await user.click(form.getByRole('button', { name: '确认预约' }))
  await user.click(await screen.findByRole('button', { name: '知道了' }))
  await screen.findByText('已售罄', { selector: 'button' })
  expect(form.getByRole('textbox', { name: '份数' })).toHaveProperty('value', '2')
  findAgain()
  await user.click(form.getByRole('button', { name: '查询结果' }))
  ;(await dialog('预约成功')).getByText(/预约已生效/)
  expect(madeIn(service)).toMatchObject([{ qty: 2 }])
})

it('opens the form again after signing in, with what was typed', async () => {
  const { user, router, auth, service } = await openClient('/ec/h5/show', { now: NOW })
  await user.click((await screen.findAllByRole('button', { name: '立即预约 ›' }))[0]!)
  await user.type((await dialog('确认预约')).getByLabelText(/手机号/), '13800001111')
  await user.type(screen.getByLabelText('备注'), '请安排连座')
  await user.click(screen.getByRole('button', { name: '确认预约' }))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  auth.persist(await signedIn(service, 'tourist01'))
  await router.push('/ec/h5/show')
  const form = await dialog('确认预约')
  expect(form.getByLabelText(/手机号/)).toHaveProperty('value', '13800001111')
  await user.click(form.getByRole('button', { name: '确认预约' }))
  await dialog('预约成功')
  expect(madeIn(service)).toMatchObject([{ phone: '13800001111', remark: '请安排连座', userId: 9 }])
})

it('asks the next visitor on the same phone nothing about a booking that was not theirs', async () => {
  const { user, network, service } = await openClient('/ec/h5/show', {
    as: 'tourist01',
    now: NOW,
    prepare: withSeats(30),
  })
  const book = async () => {
    await user.click(await screen.findByRole('button', { name: '立即预约 ›' }))
    const form = await dialog('确认预约')
    await user.clear(form.getByLabelText(/手机号/))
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

  useAuthStore().persist(await signedIn(service, 'merchant01'))
  await book()
  await dialog('预约成功')
})
