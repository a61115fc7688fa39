import { expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

const ME = '/api/v1/ec/merchant/me'
const subtitle = () => document.querySelector('.frame-brand small')?.textContent

it('names the shop, or the tenant as long as the shop has no name', async () => {
  const { network, router } = await openClient('/403', { as: 'merchant01' })
  let arrive = () => {}
  const late = new Promise<void>((resolve) => (arrive = resolve))
  network.intercept(ME, async () => {
    await late
    return Response.json({ code: 0, data: { merchantName: '阿婆豆花' } })
  })
  await router.push('/ec/merchant')
  await waitFor(() => expect(subtitle()).toBe('澄湾岩汐国家地质公园'))
  expect(document.querySelector('[aria-current="page"]')?.textContent).toBe('经营概览')

  arrive()
  await waitFor(() => expect(subtitle()).toBe('阿婆豆花'))
})

it('changes to another account without a question', async () => {
  const { auth, router, user } = await openClient('/ec/merchant/order', { as: 'merchant01' })
  await user.click(await screen.findByRole('button', { name: /唐阿婆/ }))
  await user.click(await screen.findByRole('menuitem', { name: '切换账号' }))
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/login/ec-merchant'))
  expect(auth.isLogin).toBe(false)
  await screen.findByLabelText('用户名')
})
