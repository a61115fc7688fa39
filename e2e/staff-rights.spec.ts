/*
 * Follows a permission from its assignment to its effect, with three people in sessions of their
 * own. The operator creates a role with two permissions, the manager creates an account with that
 * role, and the guide signs in with it. The guide's menu and addresses then show that the role
 * opens its two pages and not a third.
 */
import type { Page } from '@playwright/test'
import { expect, signInAs, test } from './demo'

const PASSWORD = 'Welle60718'

/**
 * Opens the list by keyboard. The option is searched for in the whole page, because the list
 * needn't be inside the dialog.
 */
async function choose(page: Page, label: string, option: RegExp) {
  await page.getByRole('dialog').getByLabel(label, { exact: true }).press('Enter')
  await page.getByRole('option', { name: option }).click()
}

test('an account whose role has two permissions can open exactly these two pages', async ({ browser }) => {
  const open = async () => (await browser.newContext()).newPage()

  const operator = await open()
  await signInAs(operator, 'admin')
  await operator.goto('/cloud/role?tenantId=1')
  await operator.getByRole('button', { name: '新增角色' }).click()
  await operator.getByLabel('角色编码').fill('guide')
  await operator.getByLabel('角色名称').fill('讲解员')
  await operator.getByRole('button', { name: '确认新增' }).click()
  // The code was typed as "guide", but the list shows it in capitals, and the pattern is
  // case-sensitive.
  await operator.getByRole('row', { name: /GUIDE/ }).getByRole('button', { name: '分配权限' }).click()
  for (const right of ['编辑票型', '班次交班']) {
    const filter = operator.getByPlaceholder('筛选权限点')
    await filter.press('End') // So that the next Space isn't ignored as a quick second one.
    await filter.fill(right)
    // The text of a parent entry includes that of its children, so several entries can match. The
    // last one is the innermost, the permission itself.
    await operator.getByRole('treeitem', { name: right }).last().getByRole('checkbox').press('Space')
  }
  await expect(operator.getByText('已选 2 项')).toBeVisible()
  await operator.getByRole('button', { name: '保存分配' }).click()
  await expect(operator.getByText('权限分配成功')).toBeVisible()

  const manager = await open()
  await signInAs(manager, 'manager')
  await manager.goto('/admin/users')
  await manager.getByRole('button', { name: '新增账号' }).click()
  await manager.getByLabel('登录用户名').fill('guide01')
  await manager.getByPlaceholder('请输入初始密码').fill(PASSWORD)
  await manager.getByLabel('手机号').fill('13712340017')
  await choose(manager, '角色', /^讲解员/)
  await manager.getByRole('button', { name: '创建并分配' }).click()
  await expect(manager.getByRole('row', { name: /guide01/ })).toContainText('讲解员')

  const guide = await open()
  await guide.goto('/login')
  await guide.getByPlaceholder('用户名').fill('guide01')
  await guide.getByPlaceholder('密码').fill(PASSWORD)
  await guide.getByPlaceholder('密码').press('Enter')
  // No page was requested, so signing in leads to a page that this role may open.
  await expect(guide).toHaveURL('/admin/ticket/type')
  await expect(guide.getByRole('button', { name: '编辑' }).first()).toBeVisible()
  // The pattern covers the menu's entire text from `^` to `$`, so one additional entry would make
  // it fail.
  await expect(guide.getByRole('navigation', { name: '主菜单' })).toHaveText(
    /^售票管理票型设置班次交班功能模块账号与权限$/,
  )
  await guide.goto('/admin/ticket/shift')
  await expect(guide.getByRole('heading', { name: '班次交班' })).toBeVisible()
  // Entered by address, since the menu has no link to it: hiding the link alone wouldn't be
  // enough.
  await guide.goto('/admin/ticket/stock')
  await expect(guide).toHaveURL('/403')
})
