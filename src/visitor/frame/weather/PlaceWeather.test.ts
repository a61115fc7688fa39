import { expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

const HOME = '/ec/h5/home'
const skip = () => screen.queryByRole('button', { name: '跳过开场动画' })

it('tells the weather at a glance, and the whole forecast on demand', async () => {
  const { user } = await openClient('/ec/h5/mine')
  await user.click(await screen.findByRole('button', { name: /澄湾.*\d°C/ }))
  await screen.findByText('经度 121.94 · 纬度 30.13')
  expect(document.querySelectorAll('[role=dialog] li')).toHaveLength(3)

  await user.click(screen.getByRole('button', { name: /查看 7 天预报/ }))
  const dialog = await screen.findByRole('dialog', { name: '实时天气' })
  expect(screen.queryByRole('dialog', { name: '位置与天气' })).toBeNull()
  expect(dialog.querySelectorAll('li')).toHaveLength(7)
})

it('greets once in a visit, also whoever goes on, and waits for an open dialog', async () => {
  const { router, user } = await openClient(HOME)
  await user.click(await screen.findByRole('button', { name: '跳过开场动画' }))
  await waitFor(() => expect(skip()).toBeNull())
  await router.push('/ec/h5/mine')
  await router.push(HOME)
  await new Promise((resolve) => setTimeout(resolve, 700))
  expect(skip()).toBeNull()

  sessionStorage.clear()
  await router.push('/ec/h5/mine')
  await router.push(HOME)
  await user.click(screen.getByRole('button', { name: '更换皮肤' }))
  await screen.findByRole('dialog', { name: '更换皮肤' })
  await new Promise((resolve) => setTimeout(resolve, 700))
  expect(skip()).toBeNull()
  await user.keyboard('{Escape}')
  await waitFor(() => expect(skip()).toBeTruthy())
  await router.push('/ec/h5/mine')
  expect(skip()).toBeTruthy()
})
