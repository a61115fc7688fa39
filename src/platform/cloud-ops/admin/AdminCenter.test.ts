/*
 * Works through the panels of the admin centre: logo, platform parameters, accounts and sign-in
 * records. Most tests act on the page; some call the API directly, either to check rights and
 * records without a screen or to cause a change the page doesn't know of. Where a reply is lost,
 * the page must show what the service has stored, not what the user last did. `open` starts a new
 * client, and `card` then narrows queries to one panel, because texts such as 保存 occur in several
 * places.
 */
import { describe, expect, it } from 'vitest'
import { callAs, loseReply, openClient, passwordOf, screen, signInTo, waitFor, within } from '#testing'
import { users } from '#demo/accounts/users'
import { createDemoService } from '#demo/index'
import { authApi } from '@/core/api/accounts'
import { cloudAdminApi, cloudCenterApi } from '@/core/api/cloud'
import { scenicProfileApi } from '@/core/api/scenic'

/**
 * Satisfies the password rule with the minimum of 8 characters, so tests can break the rule by
 * adding a blank or shortening it.
 */
const PASSWORD = 'Kvr60718'

const open = () => openClient('/cloud/ops?m=admin', { as: 'admin' })

/**
 * Finds a panel by its heading and returns queries bound to it. Dialogs and messages aren't part
 * of the panel and have to be looked up through `screen`.
 */
async function card(title: string) {
  const panel = (await screen.findByText(title, { selector: 'h2' })).closest('section')!
  // Waits for the row, as the table may still be loading.
  const rowOf = async (text: string) => within((await within(panel).findByText(text)).closest('tr')!)
  return { panel, rowOf, ...within(panel) }
}
/**
 * The text sits in an element inside the button, but `disabled` is a property of the button
 * itself.
 */
const buttonOf = (text: HTMLElement) => text.closest('button')!

describe('the logo', () => {
  // Makes a file of exactly `size` bytes, which must be at least 4 or `set` throws. Everything
  // after the first four bytes stays 0.
  const png = (size: number) => {
    const content = new Uint8Array(size)
    content.set([0x89, 0x50, 0x4e, 0x47])
    return new File([content], 'logo.png', { type: 'image/png' })
  }
  const MB = 1024 * 1024

  it('is shown above the menu as soon as it is uploaded, and removed as soon as it is cleared', async () => {
    const { user } = await open()
    const { panel, findByText } = await card('平台品牌')
    const chooser = panel.querySelector<HTMLInputElement>('input[type=file]')!
    // One byte above the limit is refused; the file of exactly 5 MB below is accepted.
    await user.upload(chooser, png(5 * MB + 1))
    await screen.findByText('图片不能超过 5MB')
    expect(screen.queryByAltText('平台 Logo')).toBeNull()

    await user.upload(chooser, png(5 * MB))
    await screen.findByAltText('平台 Logo')
    await user.click(await findByText('清除 Logo'))
    await user.click(await screen.findByText('确认清除'))
    await findByText('上传公司 Logo')
    expect(screen.queryByAltText('平台 Logo')).toBeNull()
  })

  it('shows its saved state when the response to a change is lost', async () => {
    const { user, network } = await open()
    const { panel, findByText } = await card('平台品牌')
    // The change is stored but the page gets no answer, so the state it shows next has to be
    // fetched.
    network.intercept('/api/v1/platform/logo', loseReply)
    await user.upload(panel.querySelector<HTMLInputElement>('input[type=file]')!, png(100))
    await findByText('已启用自定义 Logo')
    await user.click(await findByText('清除 Logo'))
    await user.click(await screen.findByText('确认清除'))
    await findByText('当前为默认首字标')
  })
})

describe('platform parameters', () => {
  it('are saved one by one, and keep unsaved values of the others', async () => {
    const { user, service } = await open()
    const { rowOf } = await card('系统参数')
    const areas = await rowOf('scenic.max')
    const sign = await rowOf('sms.sign')
    const save = buttonOf(areas.getByText('保存'))
    // There is nothing to save until the field differs from the stored value.
    expect(save.disabled).toBe(true)

    // Stays unsaved throughout the test, to show that saving another row doesn't discard it.
    await user.type(sign.getByRole('textbox'), '景区')
    await user.type(areas.getByRole('spinbutton'), '{ArrowUp}')
    expect(save.disabled).toBe(false)
    await user.type(areas.getByRole('spinbutton'), '{ArrowDown}')
    // One step up and one down gives the stored value again, so the button is disabled once more.
    expect(save.disabled).toBe(true)
    await user.type(areas.getByRole('spinbutton'), '{ArrowUp}')
    await user.click(save)
    await screen.findByText('「每个租户的景区数上限」已保存')
    await waitFor(() => expect(save.disabled).toBe(true))
    // The typed 景区 still follows the stored 岚峰游途 after the other row was saved.
    expect(sign.getByRole<HTMLInputElement>('textbox').value).toBe('岚峰游途景区')
    // Depends on the stored value, which is still the default, and not on the typed one.
    expect(buttonOf(sign.getByText('恢复默认')).disabled).toBe(true)

    await callAs('manager', service)
    // Seen from a tenant's side, the saved limit is in force: 4 after one step up.
    expect((await scenicProfileApi.dicts()).quota?.max).toBe(4)
  })

  it('stay as typed when the list cannot be reloaded after saving', async () => {
    const { user, network } = await open()
    const areas = await (await card('系统参数')).rowOf('scenic.max')
    const field = areas.getByRole<HTMLInputElement>('spinbutton')
    await user.type(field, '{ArrowUp}')
    const typed = field.value
    // Only the list is cut off, so saving succeeds and the reload after it fails. The old value
    // must not return to the field.
    network.disconnect('/api/v1/cloud/config/list')
    await user.click(areas.getByText('保存'))
    await screen.findByText('「每个租户的景区数上限」已保存')
    await screen.findByText('无法连接到服务，请确认后端已启动')
    expect(field.value).toBe(typed)
  })

  it('show the saved values when the response to a change is lost', async () => {
    const { user, network } = await open()
    const areas = await (await card('系统参数')).rowOf('scenic.max')
    const [save, restore] = ['保存', '恢复默认'].map((text) => buttonOf(areas.getByText(text)))
    network.intercept('/api/v1/cloud/config/update', loseReply)
    await user.type(areas.getByRole('spinbutton'), '{ArrowUp}')
    await user.click(save!)
    // Save has nothing left to do and the stored value is no longer the default. Both follow from
    // the stored state, as no reply to the change arrived.
    await waitFor(() => expect([save!.disabled, restore!.disabled]).toEqual([true, false]))

    network.intercept('/api/v1/cloud/config/scenic.max/reset', loseReply)
    await user.click(restore!)
    await user.click(await screen.findByText('确定'))
    // Disabled again once the page knows that the default is back.
    await waitFor(() => expect(restore!.disabled).toBe(true))
  })

  it('keep a value on the screen that the service refuses', async () => {
    const { user } = await open()
    const sign = await (await card('系统参数')).rowOf('sms.sign')
    await user.clear(sign.getByRole('textbox'))
    await user.click(sign.getByText('保存'))
    await screen.findByText('短信签名应为 1 到 12 个字')
    // The emptied field still differs from the stored text, so the user can correct it and save
    // again.
    expect(buttonOf(sign.getByText('保存')).disabled).toBe(false)
  })
})

describe('accounts of the operations centre', () => {
  // Opens the page and fills in the dialog for a new account without saving. The client is
  // returned so that the test can go on from there.
  async function fillIn(username: string, password: string, phone: string) {
    const client = await open()
    await client.user.click((await card('管理中心账号')).getByText('新增账号'))
    await client.user.type(await screen.findByLabelText('登录账号'), username)
    await client.user.type(screen.getByLabelText('密码'), password)
    await client.user.type(screen.getByLabelText('手机号'), phone)
    return client
  }

  it('are created only once when the response is lost, and signed out when they are disabled', async () => {
    // The blank at the end draws a hint while typing, and saving is refused until it is removed.
    const { user, network, service } = await fillIn('ops.001', `${PASSWORD} `, '13712345678')
    screen.getByText('密码不能包含空格')
    // Limited to the dialog, as the parameter rows have a 保存 of their own.
    await user.click(screen.getByText('保存', { selector: '.el-dialog *' }))
    await screen.findByText('密码须为 8–32 位，且含大写字母、小写字母与数字')
    await user.type(screen.getByLabelText('密码'), '{Backspace}')
    network.intercept('/api/v1/cloud/admin/create', loseReply)
    await user.click(screen.getByText('保存', { selector: '.el-dialog *' }))
    await screen.findByText('管理中心账号创建成功')

    // The list masks the middle of the phone number. The new row also proves that the account was
    // stored despite the lost reply.
    const row = await (await card('管理中心账号')).rowOf('137****5678')
    await callAs('admin', service)
    // Signs in before the account is disabled, to have a token that was valid until then.
    const { token } = await authApi.login({ username: 'ops.001', password: PASSWORD })
    await user.click(row.getByText('停用'))
    await screen.findByText('确认停用「ops.001」？停用后该账号将无法登录。')
    await user.click(screen.getByText('确认'))
    await row.findByText('启用', { selector: 'button *' })
    // Sent with the account's own token, past the session of the page. Blocking later sign-ins
    // isn't enough: the existing one must end too.
    const reply = await service.fetch(
      new Request('http://localhost/api/v1/user/me', { headers: { Authorization: `Bearer ${token}` } }),
    )
    expect((await reply.json()).msg).toBe('登录已失效，请重新登录')
  })

  it('stay disabled when they are edited from an outdated list', async () => {
    // Stored as active, which is what the page will have in its list.
    const account = {
      username: 'ops.002',
      realName: '周巡',
      tenantId: null,
      roleCode: 'PLATFORM_ADMIN',
      status: 1,
    }
    const { user, service } = await openClient('/cloud/ops?m=admin', {
      as: 'admin',
      prepare: ({ service: { world } }) => {
        users(world.platform).add(account)
      },
    })
    const row = await (await card('管理中心账号')).rowOf('ops.002')
    const [savedAccount] = users(service.world.platform).where(({ username }) => username === 'ops.002')
    // Disables the account in the store while the page still shows it as active.
    savedAccount!.status = 0
    await user.click(row.getByText('修改'))
    await user.type(await screen.findByDisplayValue('周巡'), '山')
    await user.click(screen.getByText('保存', { selector: '.el-dialog *' }))
    await screen.findByText('管理中心账号已更新')
    // The new name is saved, but the outdated status of 1 must not enable the account again.
    expect(savedAccount).toMatchObject({ realName: '周巡山', status: 0 })
  })

  it('cannot use the phone number of an account of any tenant', async () => {
    // The number already belongs to an account, and the service only finds this out on saving.
    const { user } = await fillIn('ops002', PASSWORD, '13900010003')
    await user.click(screen.getByText('保存', { selector: '.el-dialog *' }))
    await screen.findByText('该手机号已绑定其他账号，请换一个')
  })

  it('cannot disable themselves, and do not include the staff of tenants', async () => {
    await callAs('admin')
    const { items } = (await cloudAdminApi.list())!
    // The first account listed is the caller's own.
    await expect(cloudAdminApi.setStatus(items[0]!.userId, 0)).rejects.toThrow('不能停用自己的账号')
    // Staff of a tenant get the same answer as an account that doesn't exist, so this call can't
    // change them.
    await expect(cloudAdminApi.setStatus(3, 0)).rejects.toThrow('账号不存在')
    // A tenant's manager may not even read the list.
    await callAs('manager')
    await expect(cloudAdminApi.list()).rejects.toThrow('没有该操作的权限')
  })

  it('get a new password with a code sent to their phone', async () => {
    const { user, messages, service } = await open()
    await user.click((await card('管理中心账号')).getByText('手机号找回密码'))
    const request = buttonOf(await screen.findByText('获取验证码'))
    // No code can be requested before a phone number is entered.
    expect(request.disabled).toBe(true)
    await user.type(screen.getByLabelText('绑定手机'), '13900010001')
    await user.click(request)
    await screen.findByText('验证码已发送，请查收短信')
    // Takes the six digits from the latest text message, as the user would.
    await user.type(screen.getByLabelText('验证码'), /验证码 (\d{6})/.exec(messages.at(-1)!)![1]!)
    // Too short: the field hints at the length while typing, and submitting names the full rule.
    await user.type(screen.getByLabelText('新密码'), 'kvr')
    screen.getByText('长度需 8–32 位')
    await user.click(screen.getByText('确认重置'))
    await screen.findByText('新密码须为 8–32 位，且含大写字母、小写字母与数字')

    await user.clear(screen.getByLabelText('新密码'))
    await user.type(screen.getByLabelText('新密码'), PASSWORD)
    await user.click(screen.getByText('确认重置'))
    await screen.findByText('admin 密码已重置，请使用新密码重新登录')
    expect(await signInTo(service, 'admin')).toBeNull()
  })
})

describe('sign-ins', () => {
  it('are recorded with their duration, including refused ones', async () => {
    // The service reads the time through a function, so the test can move its clock without
    // waiting.
    let now = Date.parse('2027-03-01T09:00:00+08:00')
    const service = createDemoService({ password: passwordOf, now: () => now })
    await callAs('admin', service)
    // 3,725 seconds are 1 hour, 2 minutes and 5 seconds. The logout time shows the seconds, the
    // duration drops them.
    now += 3_725_000
    await authApi.logout()
    await expect(authApi.login({ username: 'admin', password: 'guess' })).rejects.toThrow()
    // Leaves no entry in the expected list below, which holds only the sign-ins of the operations
    // centre.
    await callAs('seller01', service)
    await callAs('admin', service)
    const records = await cloudCenterApi.loginSessions('', 100)
    // Newest first: the current session without an end, the refused attempt with its reason, and
    // the finished session.
    expect(
      records.map(({ durationText, logoutTime, failReason }) => [durationText, logoutTime, failReason]),
    ).toEqual([
      [undefined, undefined, undefined],
      [undefined, undefined, '用户名或密码错误'],
      ['1 小时 2 分', '2027-03-01 10:02:05', undefined],
    ])
  })

  it('count as online only if they succeeded', async () => {
    const { user } = await open()
    const { findByText, getByText, rowOf } = await card('账号登录记录')
    await findByText('在线')
    // Fails on purpose and outside the page, so the record appears only after a refresh.
    await authApi.login({ username: 'admin', password: 'guess' }).catch(() => {})
    await user.click(getByText('刷新'))
    // A refused attempt has no logout time either, so a missing one alone must not count as
    // online.
    const refused = await rowOf('用户名或密码错误')
    expect(refused.queryByText('在线')).toBeNull()
    refused.getByText('失败')
  })
})

it('reports a failed refresh once, and not as successful', async () => {
  const { user, network } = await open()
  await (await card('账号登录记录')).findByText('在线')
  // Only one of the panels fails to refresh; the sign-in records can still be loaded.
  network.disconnect('/api/v1/cloud/config/list')
  await user.click(screen.getByTitle('点击刷新当前栏目'))
  // `findByText` throws if several elements match, so a second copy of the message would fail the
  // test.
  await screen.findByText('无法连接到服务，请确认后端已启动')
  // One request from opening the page and one from the refresh. Only after the second is it worth
  // checking that no success is reported.
  await waitFor(() => expect(network.calls.filter((call) => call.includes('login-sessions'))).toHaveLength(2))
  expect(screen.queryByText(/^已刷新/)).toBeNull()
})
