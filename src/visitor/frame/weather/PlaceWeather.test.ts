import { expect, it, onTestFinished, vi } from 'vitest'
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

/** Comes before the greeting; its own time is longer. */
const DELAY_MS = 500

/** Time runs out when the test says so, not while a busy machine is at something else. */
function holdTime(): (longest?: number) => Promise<void> {
  const { setTimeout: start, clearTimeout: stop } = globalThis
  const held = new Map<unknown, { run: () => void; ms: number }>()
  vi.stubGlobal('setTimeout', (run: () => void, ms = 0) => {
    if (ms < DELAY_MS || ms > 5000) return start(run, ms)
    const timer = {}
    held.set(timer, { run, ms })
    return timer
  })
  vi.stubGlobal('clearTimeout', (timer: never) => held.delete(timer) || stop(timer))
  onTestFinished(() => void vi.unstubAllGlobals())
  return async (longest = 5000) => {
    for (const [timer, { run, ms }] of [...held]) if (ms <= longest && held.delete(timer)) run()
    await new Promise((resolve) => start(resolve, 50))
  }
}

it('greets once in a visit, also whoever goes on, and waits for an open dialog', async () => {
  const runOut = holdTime()
  const { router, user } = await openClient(HOME)
  await waitFor(() => runOut(DELAY_MS).then(() => expect(skip()).toBeTruthy()))
  await user.click(skip()!)
  await waitFor(() => runOut().then(() => expect(skip()).toBeNull()))
  await router.push('/ec/h5/mine')
  await router.push(HOME)
  await runOut()
  expect(skip()).toBeNull()

  sessionStorage.clear()
  await router.push('/ec/h5/mine')
  await router.push(HOME)
  await user.click(screen.getByRole('button', { name: '更换皮肤' }))
  await screen.findByRole('dialog', { name: '更换皮肤' })
  await runOut()
  expect(skip()).toBeNull()
  await user.keyboard('{Escape}')
  await waitFor(() => expect(skip()).toBeTruthy())
  await router.push('/ec/h5/mine')
  expect(skip()).toBeTruthy()
})
