/*
 * Drives the account assignment page of the operations console through a test client with a demo
 * backend. The first test follows one assignment from the search to the copied password, including
 * a refused clipboard. The second lets the demo data change behind an open page, and checks that
 * an existing account is replaced only after a confirmation.
 */
import { expect, it, vi } from 'vitest'
import { tenants } from '#demo/tenants/tenantBook'
import { assignAdmin } from '#demo/tenants/tenantAdmin'
import { openClient, screen, waitFor, within } from '#testing'

const rowOf = async (name: string) => within((await screen.findByText(name)).closest('tr')!)

it('assigns an account, and shows its password until it is copied', async () => {
  const { user, router } = await openClient('/cloud/ops?m=assign', { as: 'admin' })
  // The spaces around the account name must not spoil the search. The other row disappearing shows
  // that the filter has taken effect.
  await user.type(await screen.findByPlaceholderText('搜索景区名称 / 景区ID / 账号'), ' blzs010 ')
  await waitFor(() => expect(screen.queryByText('汀兰湿地公园')).toBeNull())
  await user.click((await rowOf('白鹭洲水乡')).getByText('分配账号'))
  await user.click(await screen.findByText('确认分配'))

  await screen.findByText('账号分配成功')
  const password = screen.getByText('初始密码：').querySelector('b')!.textContent
  // Only the first write is refused. The second click reaches the real method behind the spy and
  // succeeds.
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValueOnce(new Error('refused'))
  await user.click(screen.getByText('复制后关闭'))
  await screen.findByText('浏览器不允许访问剪贴板，请手动选中复制')
  // Neither Escape nor the browser's "back" closes the dialog.
  await user.keyboard('{Escape}')
  router.back()
  // A dialog that stays open triggers nothing to wait for, so this leaves time for a wrong
  // closing. The next click would then find no button.
  await new Promise((resolve) => setTimeout(resolve, 50))

  await user.click(screen.getByText('复制后关闭'))
  await waitFor(() => expect(screen.queryByText('账号分配成功')).toBeNull())
  expect(write).toHaveBeenLastCalledWith(
    expect.stringMatching(`^景区：白鹭洲水乡\n[^]*初始密码：${password}$`),
  )
  expect(document.body.textContent).not.toContain(password)
  ;(await rowOf('白鹭洲水乡')).getByText('已下发（不回显）')
})

it('asks before it replaces the password of an account that a colleague has assigned meanwhile', async () => {
  const { user, service, network } = await openClient('/cloud/ops?m=assign', { as: 'admin' })
  const row = await rowOf('白鹭洲水乡')
  const { platform } = service.world
  // Assigned directly in the demo data after the row was rendered, so the page still offers the
  // assignment.
  const { username } = assignAdmin(platform, tenants(platform).get(10), {})

  await user.click(row.getByText('分配账号'))
  await user.click(await screen.findByText('确认分配'))
  const question = within(await screen.findByRole('dialog', { name: '账号已分配' }))
  question.getByText(new RegExp(`已经有超级管理员账号 ${username}`))
  await user.click(question.getByText('取消'))
  await waitFor(async () => (await rowOf('白鹭洲水乡')).getByText(username))
  // Cancelling must not have sent an assignment request.
  expect(network.calls.filter((call) => call.endsWith('/admin-account'))).toEqual([])

  await user.click(screen.getByText('确认分配'))
  await user.click(await screen.findByText('重新分配', { selector: '.el-message-box *' }))
  await screen.findByText('账号分配成功')
})
