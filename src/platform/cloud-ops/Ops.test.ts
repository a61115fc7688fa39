/*
 * Checks that the tabs of the operations page, the `m` parameter of its URL and the main menu
 * describe the same open panels. Tabs are read as a list of names in which a star marks the
 * current one, so one comparison covers order and selection.
 */
import { expect, it } from 'vitest'
import { openClient, screen, within } from '#testing'

const openOps = (path: string) => openClient(path, { as: 'admin' })
const tabs = () =>
  within(screen.getByRole('navigation', { name: '打开的栏目' }))
    .getAllByRole('button', { name: /^(?!关闭)/ })
    .map((tab) => tab.textContent!.trim() + (tab.getAttribute('aria-current') ? '*' : ''))
const menu = () => within(screen.getByRole('navigation', { name: '主菜单' }))

it('keeps tabs, URL and menu in sync', async () => {
  const { user, router } = await openOps('/cloud/ops?m=ota')
  const address = () => router.currentRoute.value.fullPath
  await screen.findByRole('button', { name: /关闭「OTA升级」/ })
  expect(tabs()).toEqual(['OTA升级*'])

  await user.click(menu().getByText('运维大屏'))
  // 运维大屏 is the default panel and has no `m` in its URL.
  expect([tabs(), address()]).toEqual([['OTA升级', '运维大屏*'], '/cloud/ops'])
  await user.click(menu().getByText('边缘节点'))
  await user.click(screen.getByRole('button', { name: 'OTA升级' }))
  expect([tabs(), address()]).toEqual([['OTA升级*', '运维大屏', '边缘节点'], '/cloud/ops?m=ota'])

  await user.click(screen.getByLabelText('关闭「OTA升级」'))
  // Closing the current tab moves on to 边缘节点, and the URL follows. It is the last tab in the row
  // and also the one that was current before.
  expect([tabs(), address()]).toEqual([['运维大屏', '边缘节点*'], '/cloud/ops?m=edge'])
})

it('reopens the last closed panel from the menu, even though the URL stays the same', async () => {
  // An unknown panel name opens the default one.
  const { user, router } = await openOps('/cloud/ops?m=nonsense')
  await user.click(await screen.findByLabelText('关闭「运维大屏」'))
  screen.getByText('没有打开的栏目')
  // The menu entry leads to this same address, so the click causes no change of route and the
  // panel must open without one.
  expect(router.currentRoute.value.fullPath).toBe('/cloud/ops')
  await user.click(menu().getByText('运维大屏'))
  expect(tabs()).toEqual(['运维大屏*'])
})

it('shows the default version text if the service sends none', async () => {
  await openClient('/cloud/ops', {
    as: 'admin',
    prepare({ network }) {
      // Only the line text is sent. It still appears as the title, beside the default version
      // text.
      const version = { versionText: null, lineText: '票务 V3.2' }
      network.intercept('/api/v1/cloud/version/current', async () =>
        Response.json({ code: 0, data: version }),
      )
    },
  })
  await screen.findByTitle('票务 V3.2')
  screen.getByText('智慧景区票务系统SaaS-(自动更新）')
})
