/*
 * Checks the bookings page by opening the client at a path, clicking as a visitor would and
 * reading the screen that results. Bookings come either from the booking form itself or straight
 * from `ecBookingApi`, which acts for the signed-in visitor. Where a request matters more than the
 * screen, a test reads `network.calls` or cuts off the address of the list.
 */
import { expect, it } from 'vitest'
import { withReplyTime, openClient, screen, waitFor, within } from '#testing'
import { ecBookingApi } from '@/core/api/ec/bookings'

const LIST = '/api/v1/ec/booking/mine'
const tab = (name: string) => screen.findByRole('tab', { name })

it('the bookings page shows the code of a ride that was just booked for today', async () => {
  const { user } = await openClient('/ec/h5/transit', { as: 'tourist01', now: '2027-03-05 09:00' })
  await user.click((await screen.findAllByRole('button', { name: '在线预约 ›' }))[0]!)
  await screen.findByText('今天（3 月 5 日）')
  await user.click(screen.getByRole('button', { name: '确认预约' }))
  await user.click(await screen.findByRole('button', { name: '查看我的预约' }))
  await screen.findByText('取消预约')
  // The code comes from the service, and the search on the screen then starts from it.
  // `closest('section')` limits the check to the card of this ride, so a 上车点 on another card can't
  // satisfy it.
  const [ride] = await ecBookingApi.myBookings(0)
  within(screen.getByText(ride!.verifyCode).closest('section')!).getByText('上车点')
})

it('the bookings page shows the park’s date for a ride, not the phone’s', async () => {
  const { user } = await openClient('/ec/h5/transit', {
    as: 'tourist01',
    now: '2027-03-05 09:00',
    // The client's clock stays at 5 March while the reply carries 6 March, so the label below can
    // only come from the time of the reply.
    prepare: ({ network }) =>
      void network.intercept('/api/v1/ec/transit/list', withReplyTime('2027-03-06T09:00')),
  })
  await user.click((await screen.findAllByRole('button', { name: '在线预约 ›' }))[0]!)
  await screen.findByText('今天（3 月 6 日）')
})

it('the bookings page cancels a booking after a confirmation, and keeps the chosen tab', async () => {
  const { user, router } = await openClient('/ec/h5/mine', { as: 'tourist01' })
  const ride = { bizType: 'TRANSIT', bizId: '2', qty: 1, phone: '13900010009', contactName: '' } as const
  // Booked before the page is entered, so the first load of the list already contains the ride.
  const { verifyCode } = await ecBookingApi.createBooking(ride)
  await router.push('/ec/h5/my-bookings')
  await user.click(await tab('待使用'))
  await user.click(await screen.findByRole('button', { name: '取消预约' }))
  await screen.findByText('确定取消「环湾观光车」的预约吗？')
  // The button on the card has the same name, so the search must stay inside the dialog.
  await user.click(within(screen.getByRole('dialog')).getByRole('button', { name: '取消预约' }))
  await screen.findByText('暂无预约记录')
  await user.click(await tab('已取消'))
  await screen.findByText(`预约码 ${verifyCode}`)
})

it('the bookings page loads the list again when the chosen tab is clicked, and keeps the old one if that fails', async () => {
  const { user, network } = await openClient('/ec/h5/my-bookings', { as: 'tourist01' })
  await screen.findByText('岩汐索道')
  // Cut off only once a list is on the screen, because the test is about what remains of it.
  network.disconnect(LIST)
  await user.click(await tab('全部'))
  await screen.findByRole('button', { name: '重新加载' })
  screen.getByText('岩汐索道')
})

it('the bookings page shows guests the tabs and a login button, without loading a list', async () => {
  const { user, router, network } = await openClient('/ec/h5/my-bookings')
  await user.click(await tab('已核销'))
  await screen.findByRole('tab', { name: '已核销', selected: true })
  await user.click(screen.getByRole('button', { name: '去登录' }))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  // An entry of `network.calls` is a string with method and address, so a part of it is compared.
  expect(network.calls.filter((call) => call.includes(LIST))).toEqual([])
})

it('the bookings page is linked from the list of project bookings, and links back to it', async () => {
  const { user } = await openClient('/ec/h5/appointment?tab=mine', { as: 'tourist01' })
  await user.click(await screen.findByRole('link', { name: '演出、交通的预约码在这里' }))
  await screen.findByText('演出场次与景区交通，凭预约码到现场核验')
  await user.click(await screen.findByRole('link', { name: '游玩项目的核销码在这里' }))
  await screen.findByRole('tab', { name: '我的预约', selected: true })
})
