/*
 * Checks the merchants' frame in the demo service: the shop's name in its heading, and switching
 * accounts.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

const ME = '/api/v1/ec/merchant/me'
const subtitle = () => document.querySelector('.frame-brand small')?.textContent

it('the frame shows the name of the shop, and that of the tenant until it is loaded', async () => {
  // Starts outside the console, so that the reply for the shop is replaced before the frame
  // requests it.
  const { network, router } = await openClient('/403', { as: 'merchant01' })
  // The reply waits for `sendReply`, which keeps the frame in its loading state long enough to
  // check the tenant's name.
  let sendReply = () => {}
  const replySent = new Promise<void>((resolve) => (sendReply = resolve))
  network.intercept(ME, async () => {
    await replySent
    return Response.json({ code: 0, data: { merchantName: '阿婆豆花' } })
  })
  await router.push('/ec/merchant')
  await waitFor(() => expect(subtitle()).toBe('澄湾岩汐国家地质公园'))
  expect(document.querySelector('[aria-current="page"]')?.textContent).toBe('经营概览')

  sendReply()
  await waitFor(() => expect(subtitle()).toBe('阿婆豆花'))
})

it('"切换账号" signs out without a confirmation, and opens the login page', async () => {
  const { auth, router, user } = await openClient('/ec/merchant/order', { as: 'merchant01' })
  await user.click(await screen.findByRole('button', { name: /唐阿婆/ }))
  await user.click(await screen.findByRole('menuitem', { name: '切换账号' }))
  // No dialog is answered before this, so a confirmation would leave the route unchanged and fail
  // the test.
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/login/ec-merchant'))
  expect(auth.isLogin).toBe(false)
  await screen.findByLabelText('用户名')
})
