/*
 * Takes one new tenant from contract to reopening in a single test, with two signed-in sessions
 * side by side. The operator registers the park, orders a module and issues an account, and the
 * park's administrator signs in with exactly that account. The operator then stops and restores
 * the park while the administrator's page stays open, so a change made in one session is checked
 * in the other. The steps depend on their order, because each one uses what the earlier ones
 * created.
 */
import type { Browser, Page } from '@playwright/test'
import { expect, signInAs, test } from './demo'

/**
 * Finds the tenant again in the option list and the table rows, so no other park may have a name
 * that contains it.
 */
const PARK = '澜汀湿地公园'

/**
 * A new context has its own cookies and storage, so signing in as the park doesn't sign the
 * operator out.
 */
const open = async (browser: Browser): Promise<Page> => (await browser.newContext()).newPage()

test('a new park gets a module and an administrator, is stopped because of its debts, and works again once it is reopened', async ({
  browser,
}) => {
  const operator = await open(browser)
  await signInAs(operator, 'admin')
  await operator.goto('/cloud/ops?m=onboard')
  await operator.getByRole('button', { name: '新用户开通' }).click()
  const contract = operator.getByRole('dialog', { name: '新用户开通' })
  await contract.getByLabel('景区名称').fill(PARK)
  await contract.getByRole('combobox', { name: '省份' }).click()
  await operator.getByRole('option', { name: '浙江' }).click()
  await contract.getByPlaceholder('选择开通日期').fill('2027-01-01')
  await contract.getByPlaceholder('选择开通日期').press('Enter')
  await contract.getByPlaceholder('选择合同截止日期').fill('2099-12-31')
  await contract.getByPlaceholder('选择合同截止日期').press('Enter')
  await contract.getByLabel('费用').fill('68000')
  await contract.getByRole('button', { name: '确认开通' }).click()
  await operator.getByRole('button', { name: '我知道了' }).click()

  await operator.goto('/cloud/module')
  await operator.getByRole('combobox', { name: '选择租户' }).click()
  await operator.getByRole('option', { name: new RegExp(PARK) }).click()
  await operator.getByRole('checkbox', { name: '智慧票务' }).check()
  await operator.getByRole('button', { name: '提交订购' }).click()
  await expect(operator.getByText('订购成功，已生成结算单')).toBeVisible()

  await operator.goto('/cloud/ops?m=assign')
  await operator.getByRole('row', { name: PARK }).getByRole('button', { name: '分配账号' }).click()
  await operator.getByRole('button', { name: '确认分配' }).click()
  const issued = operator.getByRole('dialog', { name: '账号分配成功' })
  // The sign-in below has no other source for the account and password than this dialog.
  const account = await issued.getByText('超级管理员账号：').locator('b').innerText()
  const password = await issued.getByText('初始密码：').locator('b').innerText()

  const park = await open(browser)
  await park.goto('/login')
  await park.getByPlaceholder('用户名').fill(account)
  await park.getByPlaceholder('密码').fill(password)
  await park.getByPlaceholder('密码').press('Enter')
  // Leaving the login page shows that the sign-in is complete. Going to the next page earlier
  // could interrupt it.
  await park.waitForURL((url) => !url.pathname.startsWith('/login'))
  await park.goto('/admin/ticket/type')
  await expect(park.getByText(/^还没有票型/)).toBeVisible()

  await operator.goto('/cloud/ops?m=onboard')
  // A locator searches again at each use, so this one also shows the row's new state after the
  // stop and the reopening.
  const customer = operator.getByRole('row', { name: PARK })
  await customer.getByRole('button', { name: '手工停止使用' }).click()
  await operator.getByRole('button', { name: '确认停止使用' }).click()
  // Without `exact`, the name would also match the button 确认停止使用 of the step before, which
  // contains it.
  await operator.getByRole('button', { name: '确认停止', exact: true }).click()
  await expect(customer).toContainText('已停止使用')

  await park.reload()
  await expect(park.getByRole('dialog', { name: '系统使用提醒' })).toContainText('因欠费，所有功能停止使用')
  await park.getByRole('button', { name: '我知道了' }).click()
  const types = park.getByRole('main')
  await expect(types.getByText('「智慧票务」已停止使用（欠费）')).toBeVisible()

  await customer.getByRole('button', { name: '恢复使用' }).click()
  await operator.getByRole('button', { name: '确认恢复' }).click()
  await expect(customer).toContainText('正常使用')
  await types.getByRole('button', { name: '重新加载' }).click()
  await expect(types.getByText(/^还没有票型/)).toBeVisible()
})
