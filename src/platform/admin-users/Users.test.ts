/*
 * Covers user management for a park's manager and for the platform operator, who has to select a
 * park first. The tests act through the page and then check the records in the demo service, or
 * sign in there directly, because a message on the page does not prove what was stored. rowOf,
 * choose and fill drive the page, while accountsNamed and login look at the service. Lost replies,
 * outdated lists and switched parks make up the harder cases.
 */
import { describe, expect, it } from 'vitest'
import { loseReply, openClient, passwordOf, screen, signInTo, waitFor, within } from '#testing'
import { sessions, users } from '#demo/accounts/users'
import type { DemoService } from '#demo/index'
import { tenants } from '#demo/tenants/tenantBook'

const PATH = '/admin/users'
const PASSWORD = 'Welle60718'

type User = Awaited<ReturnType<typeof openClient>>['user']

/**
 * The name must be in an element inside a table cell, so the same name elsewhere on the page does
 * not match.
 */
const rowOf = async (username: string) =>
  within((await screen.findByText(username, { selector: 'td *' })).closest('tr')!)
/**
 * Reads the service's live records. Changing one changes the stored account, which the test with
 * the outdated list relies on.
 */
const accountsNamed = ({ world }: DemoService, username: string) =>
  users(world.platform).where((account) => account.username === username)

/**
 * The option needs to match at its start only, so '海岬' is enough for a longer name. The text
 * becomes a regular expression, so special characters in it would not be taken literally.
 */
async function choose(user: User, label: string, option: string) {
  await user.click(within(screen.getByRole('dialog')).getByRole('combobox', { name: label }))
  await user.click(await screen.findByRole('option', { name: new RegExp(`^${option}`) }))
}

/**
 * Opens the form, fills it in and submits it without waiting for the outcome, as some callers
 * expect a refusal. The name field is left empty, so the user name is expected in its place.
 */
async function fill(user: User, { phone = '13712340001', role = '检票员' } = {}) {
  await user.click(await screen.findByText('新增账号'))
  await user.type(await screen.findByPlaceholderText(/^3–32 位/), 'gate.02')
  await user.type(screen.getByPlaceholderText('请输入初始密码'), PASSWORD)
  await user.type(screen.getByPlaceholderText(/^11 位手机号/), phone)
  await choose(user, '角色', role)
  await user.click(screen.getByText('创建并分配'))
}

/**
 * Sends a sign-in straight to the service and returns the parsed reply, without touching the
 * session of the open page.
 */
const login = async (service: DemoService, username: string, password: string) =>
  (
    await service.fetch(
      new Request('http://localhost/api/v1/auth/login', {
        method: 'POST',
        body: JSON.stringify({ username, password }),
      }),
    )
  ).json()

describe('an account', () => {
  it('is created only once when the response is lost, and can sign in immediately', async () => {
    const { user, service } = await openClient(PATH, {
      as: 'manager',
      prepare: ({ network }) => {
        // The account is created although the page gets no reply. A blind second attempt would
        // show up as a duplicate or an error.
        network.intercept('/api/v1/user/manage/create', loseReply)
      },
    })
    await fill(user)
    await screen.findByText('账号已分配，员工可用用户名密码或手机号验证码登录')
    expect(accountsNamed(service, 'gate.02')).toHaveLength(1)
    expect((await login(service, 'gate.02', PASSWORD)).data.user).toMatchObject({
      roleCode: 'INSPECTOR',
      realName: 'gate.02',
    })
  })

  it('cannot use the phone number of an account in any other park', async () => {
    const { user, service } = await openClient(PATH, {
      as: 'manager',
      prepare: ({ service: { world } }) => {
        // Has the phone number that fill uses by default, but belongs to another tenant than the
        // manager.
        users(world.platform).add({ username: 'far', phone: '13712340001', tenantId: 1003, status: 1 })
      },
    })
    await fill(user)
    await screen.findByText('该手机号已绑定其他账号，请换一个')
    // The form keeps its input after the refusal, so the number can be corrected without typing
    // everything again.
    expect(screen.getByDisplayValue('gate.02')).toBeTruthy()
    expect(accountsNamed(service, 'gate.02')).toEqual([])
  })

  it('takes over the visitor account with the same phone number, but not its session', async () => {
    const { user, service } = await openClient(PATH, { as: 'manager' })
    const [visitor] = accountsNamed(service, 'tourist01')
    // Copied before the form is sent, because the visitor's record itself becomes the new account
    // and loses its old user name.
    const { userId, phone } = visitor!
    // Opens a session for the visitor, so that there is one for the takeover to end.
    await signInTo(service, 'tourist01')
    await fill(user, { phone })
    await screen.findByText('账号已分配，员工可用用户名密码或手机号验证码登录')
    // The same userId shows that the existing account was converted and no second one was added.
    expect(accountsNamed(service, 'gate.02')).toMatchObject([{ userId, phone, roleCode: 'INSPECTOR' }])
    expect(sessions(service.world.platform).where((session) => session.userId === userId)).toEqual([])
    expect((await login(service, 'gate.02', PASSWORD)).data.user.userId).toBe(userId)
  })

  it('requires an agency for the agency role', async () => {
    const { user, service } = await openClient(PATH, { as: 'manager' })
    await fill(user, { role: '旅行社' })
    await screen.findByText('旅行社账号必须选择所属旅行社')
    // The refused form is still open, so the agency can be added and the form sent again.
    await choose(user, '所属旅行社', '海岬')
    await user.click(screen.getByText('创建并分配'))
    // The account may not exist yet. The optional access then gives undefined, which fails the
    // comparison and makes waitFor try again.
    await waitFor(() => expect(accountsNamed(service, 'gate.02')[0]?.agencyId).toBeGreaterThan(0))
  })

  it('keeps password and phone number if they stay empty, and uses the user name if the name is empty', async () => {
    const { user, service, network } = await openClient(PATH, { as: 'manager' })
    // Copied because saving changes the stored record; without the copy it would be compared with
    // itself.
    const [before] = accountsNamed(service, 'seller01').map((account) => ({ ...account }))
    await user.click((await rowOf('seller01')).getByText('修改'))
    await user.clear(await screen.findByDisplayValue('周小满'))
    await user.click(screen.getByText('保存'))
    await screen.findByText('账号信息已更新')
    // toEqual treats an undefined property like a missing one, so this holds whether agencyId is
    // absent or empty.
    expect(accountsNamed(service, 'seller01')).toEqual([
      { ...before, realName: 'seller01', agencyId: undefined },
    ])
    expect(network.calls).toContain('PUT /api/v1/user/manage/update')
  })

  it('stays disabled when it is edited from an outdated list, even behind a hundred newer accounts', async () => {
    const { user, service } = await openClient(PATH, { as: 'manager' })
    // The row is taken from the list before the account changes in the service, so the edit starts
    // from the old user name and the enabled status.
    const row = await rowOf('seller01')
    const [account] = accountsNamed(service, 'seller01')
    Object.assign(account!, { username: 'seller.01', status: 0 })
    // 120 newer accounts push this one beyond the first hundred, so it cannot be found again by
    // looking at those alone. Clearing userId keeps the copies from sharing the original's id.
    for (let n = 0; n < 120; n++)
      users(service.world.platform).add({
        ...account!,
        userId: undefined,
        username: `new${n}`,
        phone: `${n}`,
      })
    await user.click(row.getByText('修改'))
    await user.type(await screen.findByDisplayValue('周小满'), '儿')
    await user.click(screen.getByText('保存'))
    await screen.findByText('账号信息已更新')
    // The new name is saved, but the enabled status from the old list must not overwrite the 0 set
    // in the meantime.
    expect(account).toMatchObject({ realName: '周小满儿', status: 0 })
  })

  it('is signed out once it is disabled, and users cannot disable themselves', async () => {
    const { user, service } = await openClient(PATH, { as: 'manager' })
    const { token } = await signInTo(service, 'seller01')
    // Uses the seller's own token, so the reply tells whether that session is still valid,
    // independently of the manager's.
    const me = async () => {
      const headers = { Authorization: `Bearer ${token}` }
      return (await service.fetch(new Request('http://localhost/api/v1/user/me', { headers }))).json()
    }
    expect((await me()).code).toBe(0)
    await user.click((await rowOf('seller01')).getByText('停用'))
    await screen.findByText('确认停用「seller01」？停用后该账号无法登录任何终端。')
    await user.click(screen.getByText('确认'))
    await screen.findByText('已停用')
    // The same token worked a moment ago, so disabling ends open sessions and does not just
    // prevent new ones.
    expect((await me()).code).toBe(2000)
    // The password is correct, so the refusal comes from the status of the account.
    expect((await login(service, 'seller01', passwordOf('seller01'))).msg).toBe('账号已停用，请联系管理员')

    await user.click((await rowOf('manager')).getByText('停用'))
    await user.click(await screen.findByText('确认'))
    await screen.findByText('不能在这里修改或停用自己的账号')
  })

  it('gets a valid new password, and a failed reset is not reported as done', async () => {
    const { user, service, network } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('gate01')).getByText('重置密码'))
    const field = await screen.findByPlaceholderText('请输入新密码')
    // Differs from PASSWORD only in its first letter, so the capital letter is the one thing
    // missing.
    await user.type(field, 'welle60718')
    await user.click(screen.getByText('确认重置'))
    await screen.findByText('还缺少：大写字母')
    await user.clear(field)
    await user.type(field, PASSWORD)
    const reconnect = network.disconnect('/api/v1/user/manage')
    await user.click(screen.getByText('确认重置'))
    await screen.findByText(/无法连接到服务/)
    // A cut connection must end in the error alone, without the success message as well.
    expect(screen.queryByText(/^密码已重置/)).toBeNull()
    reconnect()
    // The dialog kept the password, so the second attempt needs no new input.
    await user.click(screen.getByText('确认重置'))
    await screen.findByText('密码已重置，请通知该员工尽快修改')
    expect((await login(service, 'gate01', PASSWORD)).code).toBe(0)
  })
})

describe('the operator', () => {
  it('selects a park and creates its administrator', async () => {
    const { user, service } = await openClient('/cloud/users', { as: 'admin' })
    await rowOf('seller01')
    await user.click(screen.getByRole('combobox', { name: '景区' }))
    await user.click(await screen.findByRole('option', { name: /^临澜古城/ }))
    // Waits for the old park's rows to disappear, so that the account is created in the newly
    // selected park.
    await waitFor(() => expect(screen.queryByText('seller01')).toBeNull())
    await fill(user, { role: '景区管理员' })
    await screen.findByText('gate.02', { selector: '.code' })
    const [park] = tenants(service.world.platform).where(({ name }) => name === '临澜古城')
    const { tenantId } = park!
    expect(accountsNamed(service, 'gate.02')).toMatchObject([{ tenantId, roleCode: 'SCENIC_ADMIN' }])
  })

  it('uploads a manual to the park selected at that time, even if another one is shown by then', async () => {
    const { user, network } = await openClient('/cloud/users', { as: 'admin' })
    await rowOf('seller01')
    // A placeholder until the promise below is created, which replaces it at once.
    let sendResponse = () => {}
    const late = new Promise<void>((resolve) => (sendResponse = resolve))
    // Holds back the manual list of park 1, so that the park can be switched before this reply
    // arrives.
    const restore = network.intercept('/api/v1/user/manage/manual/list?tenantId=1', (pass) => late.then(pass))
    await user.upload(
      document.querySelector<HTMLInputElement>('input[type="file"]')!,
      new File(['1'], 'a.txt'),
    )
    await user.click(screen.getByRole('combobox', { name: '景区' }))
    await user.click(await screen.findByRole('option', { name: /^临澜古城/ }))
    // Later requests go through directly again, and the one being held is then released.
    restore()
    sendResponse()
    await screen.findByText('操作手册已上传')
    // There is one upload, addressed to park 1 where the file was chosen, and none to the park
    // shown afterwards.
    expect(network.calls.filter((call) => call.includes('manual/upload'))).toEqual([
      'POST /api/v1/user/manage/manual/upload?tenantId=1',
    ])
  })

  it('is asked to select a park first if none could be loaded', async () => {
    const { user, network } = await openClient('/cloud/users', {
      as: 'admin',
      prepare: ({ network }) => {
        network.disconnect('/api/v1/tenant/list')
      },
    })
    // The hint stands in two places, one more than a query for a single match would allow.
    expect(await screen.findAllByText('请先在上方选择要管理的景区')).toHaveLength(2)
    await user.click(screen.getByText('新增账号'))
    await screen.findByText('请先选择要管理的景区')
    await user.click(screen.getByText('上传手册'))
    await screen.findByText('请先选择要管理的景区，再上传操作手册')
    // Without a park no list, upload or other manual request may be sent, as there is no tenant to
    // send it for.
    expect(network.calls.filter((call) => /manage\/(list|manual)/.test(call))).toEqual([])
  })
})

it('offers a manual as a file download until it is deleted', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  await rowOf('seller01')
  const chooser = document.querySelector<HTMLInputElement>('input[type="file"]')!
  // Content that a browser would run if it were served as a web page.
  const page = '<script>alert(1)</script>'
  await user.upload(chooser, new File([page], 'manual.txt'))
  const link = (await rowOf('manual.txt')).getByText('下载').closest('a')!
  expect(link.download).toBe('manual.txt')
  // Requests the link as it stands, without an Authorization header, so the address alone has to
  // be enough for the download.
  const open = () => service.fetch(new Request(link.href))
  // With this type a browser saves the file and does not display it, whatever it contains.
  expect((await open()).headers.get('content-type')).toBe('application/octet-stream')
  expect(await (await open()).text()).toBe(page)

  await user.click((await rowOf('manual.txt')).getByText('删除'))
  // The row has a button with the same text, so the dialog is picked by its name.
  await user.click(within(await screen.findByRole('dialog', { name: '删除操作手册' })).getByText('删除'))
  await screen.findByText('操作手册已删除')
  await waitFor(() => expect(screen.queryByText('manual.txt')).toBeNull())
  // The link was copied from the page before the deletion; it must stop working too, not just
  // vanish from the list.
  expect((await open()).status).toBe(400)
})
