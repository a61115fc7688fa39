import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

/**
 * The page, the name of an entry, and the start of the paths whose responses are lost. The last column completes the
 * path of the list, which must still load.
 */
it.each([
  ['/ec/admin/theme', '礁石青', '/api/v1/ec/theme/', 'list'],
  ['/ec/admin/guide/route', '亲子观鸟线', '/api/v1/ec/guide/route/', 'list'],
  ['/ec/admin/welcome', '欢迎来到澄湾岩汐国家地质公园', '/api/v1/ec/welcome/admin/', 'list'],
  ['/ec/admin/skin', '潮汐蓝', '/api/v1/ec/skin/admin/', 'list'],
  ['/ec/admin/module', '观海游船', '/api/v1/ec/module/delete', ''],
  ['/ec/admin/guide/poi', '潮音洞', '/api/v1/ec/guide/poi/', 'admin'],
  ['/ec/admin/tour-guide', '林一舟', '/api/v1/ec/guide/', 'manage'],
  ['/ec/admin/platform', '失物招领', '/api/v1/ec/platform/admin/rule/', 'list'],
])('%s removes a deleted entry even when the response is lost', async (path, name, deletionPath, listEnd) => {
  const { user, network } = await openClient(path, { as: 'manager' })
  const findEntry = () => screen.queryByText(name, { selector: 'td *, h2' })
  const entry = (await waitFor(() => findEntry()!.closest<HTMLElement>('tr, article')))!
  network.intercept(deletionPath, loseReply)
  if (listEnd) network.intercept(deletionPath + listEnd, (pass) => pass())
  await user.click(within(entry).getByText('删除'))
  await screen.findByRole('dialog', { name: '删除确认' })
  await user.click(document.querySelector('.el-message-box .el-button--primary')!)
  await waitFor(() => expect(findEntry()).toBeNull())
  expect(screen.queryByText('已删除')).toBeNull()
})
