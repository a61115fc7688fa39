/*
 * Covers the profile page: the account data, the grouping of permission codes and the dialog for
 * changing the password. The page tests sign in as different demo accounts, because the operator
 * has no tenant and no codes, while groupPermissions is called directly. The dialog tests share
 * fillIn, which opens the dialog, fills it and submits it.
 */
import { describe, expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import { groupPermissions } from './permissionGroups'

const PATH = '/admin/profile'

/**
 * Reads the element right after the label, so it depends on label and value being siblings in the
 * markup.
 */
const valueOf = async (label: string) => (await screen.findByText(label)).nextElementSibling!.textContent

it('shows the data of the signed-in account', async () => {
  const { auth } = await openClient(PATH, { as: 'finance01' })
  expect(await valueOf('所属租户')).toContain('澄湾岩汐国家地质公园 (1)')
  expect(await valueOf('租户代码')).toBe('CWYX')
  expect(await valueOf('数据权限范围')).toContain('全部数据')
  expect(await valueOf('登录后落地页')).toBe('/admin/report')
  screen.getByText('report:export')

  // Some login pages store a text instead of a terminal code.
  auth.terminal = '中控台'
  // The page follows the change without a reload, and a text that is no known code is shown
  // unchanged.
  await waitFor(async () => expect(await valueOf('当前终端')).toBe('中控台'))
})

it('tells the operator, who has no tenant and no permission codes, that everything is allowed', async () => {
  await openClient(PATH, { as: 'admin' })
  await screen.findByText('当前账号没有配置细粒度权限点（平台超管默认拥有全部权限）')
  screen.getByText('0 组 / 0 项')
  expect(await valueOf('所属租户')).toContain('平台运营中心 (0)')
  expect(await valueOf('服务到期')).toBe('—')
})

it('groups permission codes by their first part', () => {
  // The groups follow the order of the table, not of the input. 'ec' has no group of its own and
  // goes to the rest, while 'menu' and 'report' match without a colon. Groups without codes are
  // left out.
  const groups = groupPermissions(['ec:product:manage', 'menu:ticket:type', 'report', 'other', 'menu'])
  expect(groups.map(({ label, codes }) => [label, ...codes])).toEqual([
    ['菜单与页面', 'menu:ticket:type', 'menu'],
    ['报表与导出', 'report'],
    ['其他权限', 'ec:product:manage', 'other'],
  ])
})

describe('the password dialog', () => {
  async function fillIn(as: string, ...passwords: string[]) {
    const client = await openClient(PATH, { as })
    await client.user.click(await screen.findByText('修改密码'))
    // The passwords are matched to these labels by position. An empty string leaves its field
    // untouched, which is how the case without an old password is made.
    const labels = ['原密码', '新密码', '确认新密码']
    for (const [i, password] of passwords.entries())
      if (password) await client.user.type(await screen.findByLabelText(labels[i]!), password)
    await client.user.click(screen.getByText('确认修改'))
    return client
  }

  it.each([
    ['the old password is missing', ['', 'sesam', 'x'], '请填写原密码与新密码'],
    ['the repetition differs, whatever its length', ['seller01-word', 'a', 'b'], '两次输入的新密码不一致'],
    ['the new one is too short', ['seller01-word', 'sesam', 'sesam'], '新密码至少 6 位'],
    ['the new one is too long', ['seller01-word', 's'.repeat(65), 's'.repeat(65)], '新密码最多 64 位'],
  ])('sends nothing when %s', async (_, passwords, warning) => {
    // The cases also fix the order of the checks: 'a' and 'b' are too short as well, yet the
    // difference is reported first. 5 and 65 characters lie just outside the allowed 6 to 64.
    const { network } = await fillIn('seller01', ...passwords)
    await screen.findByText(warning)
    expect(network.calls).not.toContain('PUT /api/v1/user/password')
  })

  it('stays open for a wrong old password, and keeps the session after the change', async () => {
    // 'sesame' has exactly 6 characters, the shortest length that is accepted.
    const { user, auth } = await fillIn('seller01', 'wrong', 'sesame', 'sesame')
    await screen.findByText('原密码不正确')
    await user.clear(screen.getByLabelText('原密码'))
    await user.type(screen.getByLabelText('原密码'), 'seller01-word')
    // Enter in the last field submits the dialog again; the new password and its repetition are
    // still filled in from the first attempt.
    await user.type(screen.getByLabelText('确认新密码'), '{Enter}')
    await screen.findByText('密码已修改，请重新登录')
    // The message asks for a new sign-in, but the session lasts until the explicit logout below.
    expect(auth.isLogin).toBe(true)
    await auth.logout()
    await auth.login({ username: 'seller01', password: 'sesame' })
  })

  it('warns that the password may have changed when the response is lost', async () => {
    const { network, user } = await openClient(PATH, { as: 'seller01' })
    network.disconnect('/api/v1/user/password')
    await user.click(await screen.findByText('修改密码'))
    await user.type(await screen.findByLabelText('原密码'), 'seller01-word')
    await user.type(screen.getByLabelText('新密码'), 'sesame')
    await user.type(screen.getByLabelText('确认新密码'), 'sesame{Enter}')
    // The password dialog is a dialog too, so the warning is looked up by the name of its own box.
    within(await screen.findByRole('dialog', { name: '提示' })).getByText(/新密码可能已经生效/)
  })
})
