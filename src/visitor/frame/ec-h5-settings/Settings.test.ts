/*
 * Tests the settings page in the whole client: the profile form, and the dialogs that change the
 * user name, change the password or reset it. Refused input comes first in several tests, so that
 * the same open form must then accept a correct one. Changes are verified through the API, by
 * reading the profile or signing in again, because a message on the page alone proves little.
 * Several tests lose a response on purpose, after which the change must still be in effect.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, passwordOf, screen, waitFor, within } from '#testing'
import { authApi } from '@/core/api/accounts'
import { ecProfileApi } from '@/core/api/ec/visitors'

const PHONE = '13900010009'

/**
 * Adds two helpers to the client. `click` waits for its button, while `fill` needs the field to be
 * there already and replaces its content.
 */
async function openSettings() {
  const client = await openClient('/ec/h5/settings', { as: 'tourist01' })
  await screen.findByText('账号安全')
  const { user } = client
  return {
    ...client,
    click: async (name: string) => user.click(await screen.findByRole('button', { name })),
    async fill(label: string, text: string) {
      const field = screen.getByLabelText(label)
      await user.clear(field)
      // With an empty text, the field is only cleared.
      if (text) await user.type(field, text)
    },
  }
}
/**
 * Skips the login page and asks the API directly whether the credentials work.
 */
const signIn = (username: string, password: string) => authApi.login({ username, password })

it('the settings page saves the profile with a newly chosen town', async () => {
  const { click, fill, user } = await openSettings()
  await fill('昵称', '海')
  await click('保存资料')
  await screen.findByText('昵称需为 2~16 个字')
  await fill('昵称', '海边')
  // An emptied age must remove the stored one, which is why the saved profile has none below.
  await fill('年龄', '')
  await user.click(screen.getByLabelText('保密'))
  const town = await screen.findByRole('combobox', { name: '乡镇' })
  await user.click(town)
  // Typing narrows down the towns and Enter picks one. It's saved joined to its district, as
  // "鄞州区下应街道".
  await user.type(town, '下应街道{Enter}')
  await click('保存资料')
  await screen.findByText('资料已保存')
  const saved = await ecProfileApi.me()
  expect(saved?.age).toBeUndefined()
  expect(saved).toMatchObject({
    nickname: '海边',
    gender: 0,
    phone: PHONE,
    district: '鄞州区下应街道',
  })
})

it('the settings page shows no form when the profile fails to load', async () => {
  const { network, user } = await openClient('/ec/h5/settings', {
    as: 'tourist01',
    // Only the profile fails. An empty form in its place could overwrite the stored profile when
    // saved.
    prepare({ network }) {
      network.disconnect('/api/v1/ec/profile/me')
    },
  })
  await screen.findByText('重新加载')
  expect(screen.queryByText('保存资料')).toBeNull()
  // Replaces the failing handler with one that lets the request through, so that the retry
  // succeeds.
  network.intercept('/api/v1/ec/profile/me', (pass) => pass())
  await user.click(screen.getByText('重新加载'))
  await screen.findByText('保存资料')
})

it('the settings page shows guests a login button, without loading a profile', async () => {
  const { network } = await openClient('/ec/h5/settings')
  await screen.findByText('去登录')
  expect(network.calls.filter((call) => call.includes('profile'))).toEqual([])
})

it('the settings page changes the user name after a check of the password, also when the response is lost', async () => {
  const { click, fill, network } = await openSettings()
  await click('修改：用户名')
  // One is too short with 3 characters, one contains a space, and one has a valid length but
  // Chinese characters.
  for (const wrong of ['abc', 'a bcd', '晴天出发了']) {
    await fill('新用户名', wrong)
    await click('确定')
    await screen.findByText(/^用户名需为 4~20 位/)
  }
  await fill('新用户名', 'sea.side-1')
  await fill('当前密码', 'wrong')
  await click('确定')
  await screen.findByText('当前密码不正确')
  // Set only after the wrong password was refused, so the lost response belongs to the change that
  // succeeds.
  network.intercept('/api/v1/ec/profile/username', loseReply)
  await fill('当前密码', passwordOf('tourist01'))
  await click('确定')
  await screen.findByText('用户名已修改')
  await screen.findByText('sea.side-1')
  await signIn('sea.side-1', passwordOf('tourist01'))
})

it('the settings page changes the password if it follows the rule', async () => {
  const { click, fill } = await openSettings()
  await click('修改：登录密码')
  // The first pair differs and also lacks a digit in the new password, so the mismatch is reported
  // before the rule. The others break the rule: only letters, only digits, a space, and 21
  // characters.
  const cases = [
    ['abcdefgh', 'abcdefg1', '两次输入的新密码不一致'],
    ...['abcdefgh', '12345678', 'abc 12345', 'a2345678901234567890x'].map((word) => [
      word,
      word,
      /^新密码需为/,
    ]),
  ] as Array<[string, string, string | RegExp]>
  // Filled in once, as the dialog keeps it while new passwords are refused.
  await fill('原密码', passwordOf('tourist01'))
  for (const [word, again, problem] of cases) {
    await fill('新密码', word)
    await fill('确认密码', again)
    await click('确定')
    await screen.findByText(problem)
  }
  await fill('新密码', 'seaside1')
  await fill('确认密码', 'seaside1')
  await click('确定')
  await screen.findByText('密码已修改')
  await signIn('tourist01', 'seaside1')
})

it('the settings page says after a lost response that the new password may already be valid', async () => {
  const { click, fill, network } = await openSettings()
  network.intercept('/api/v1/ec/profile/password', loseReply)
  await click('修改：登录密码')
  await fill('原密码', passwordOf('tourist01'))
  await fill('新密码', 'seaside1')
  await fill('确认密码', 'seaside1')
  await click('确定')
  // The page can't know whether the change arrived, so it says so instead of reporting success or
  // failure. The sign-in below shows that it did.
  await screen.findByText(/新密码可能已经生效/)
  await click('知道了')
  await signIn('tourist01', 'seaside1')
})

it('the settings page resets a forgotten password with a code sent to the phone of the account', async () => {
  const { click, fill, messages } = await openSettings()
  // This changes only the phone of the profile. The dialog must still suggest the phone of the
  // account, to which the code is sent.
  await fill('电话', '13900010010')
  await click('保存资料')
  await screen.findByText('资料已保存')
  await click('重置：忘记密码')
  const dialog = within(await screen.findByRole('dialog'))
  expect(dialog.getByLabelText('预留手机号')).toHaveProperty('value', PHONE)
  // It has 11 digits but isn't a mobile number, so no message may be sent.
  await fill('预留手机号', '12900010009')
  await click('获取验证码')
  await screen.findByText('请先输入正确的 11 位手机号')
  expect(messages).toEqual([])

  await fill('预留手机号', PHONE)
  await click('获取验证码')
  await waitFor(() => expect(messages).toHaveLength(1))
  // The button counts down the seconds and stays disabled meanwhile, which prevents a second
  // message.
  expect(await dialog.findByText(/^\d+s$/)).toHaveProperty('disabled', true)
  await fill('新密码', 'seaside1')
  await click('重置密码')
  await screen.findByText('请输入短信验证码')
  // Takes the six digits from the text message that the simulated network has recorded.
  await fill('验证码', /验证码 (\d{6})/.exec(messages[0]!)![1]!)
  await click('重置密码')
  await screen.findByText('密码已重置')
  await signIn('tourist01', 'seaside1')
})
