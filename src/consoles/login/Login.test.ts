/*
 * Runs the login pages of several consoles against the demo service: signing in by password, demo
 * card or SMS code, resetting a password, and where the focus starts. The tests type into the real
 * form and then check the route, the session in `auth` and the messages. Some hold back, lose or
 * block requests to reach states that a quick reply would hide.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { loseReply, openClient, passwordOf, screen, waitFor, within } from '#testing'
import { authApi } from '@/core/api/accounts'

/**
 * The text can occur more than once and sits inside the button, so this takes the first match and
 * climbs to its button.
 */
const signInButton = async () => (await screen.findAllByText('登 录'))[0]!.closest('button')!

async function typeAccount(user: Awaited<ReturnType<typeof openClient>>['user'], username: string) {
  await signInButton()
  // Waits for the demo account that the page fills in by itself. If it came later, it could
  // overwrite the typed name.
  await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>('用户名').value).not.toBe(''))
  await user.clear(screen.getByLabelText('用户名'))
  await user.type(screen.getByLabelText('用户名'), username)
  await user.clear(screen.getByLabelText('密码'))
  await user.type(screen.getByLabelText('密码'), `${passwordOf(username)}{Enter}`)
}

describe('the login page', () => {
  it('leads back to the requested page if it belongs to this console', async () => {
    const { router, user } = await openClient('/seller/orders?day=1')
    // The requested address is kept with its own query, so "day=1" survives the login.
    expect(router.currentRoute.value.fullPath).toBe('/login/seller?redirect=/seller/orders?day=1')

    await typeAccount(user, 'seller01')
    await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/seller/orders?day=1'))
  })

  it('opens the console’s home page if the requested page is on another host', async () => {
    // The address starts with a slash like a local path, but two slashes make a browser read
    // "other.host" as the host.
    const { router, user } = await openClient('/login/seller?redirect=//other.host/seller')
    await typeAccount(user, 'seller01')
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/seller/sell'))
  })

  it('refuses a role of another console, and stores no session', async () => {
    const { auth, router, user } = await openClient('/login/seller')
    await typeAccount(user, 'gate01')

    await screen.findByText(
      '「PC 售票端」仅限 售票员 登录；当前账号角色为「检票员」，请改用「手持机 / 闸机核销端」入口。',
    )
    expect(auth.isLogin).toBe(false)
    // Checks the storage as well as `auth`, because a stored token would sign the user in after a
    // reload.
    expect(localStorage.getItem('tp_access_token')).toBeNull()
    expect(router.currentRoute.value.path).toBe('/login/seller')
  })

  it('signs in with a demo account by one click on its card', async () => {
    const { router, user } = await openClient('/login')
    await user.click(await screen.findByText('leader01'))
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/cockpit'))
  })

  it('sends the company code, because accounts of different companies can have the same name', async () => {
    // The spy only records the call. The request still reaches the service, so the login really
    // completes.
    const login = vi.spyOn(authApi, 'login')
    onTestFinished(() => login.mockRestore())
    const { user } = await openClient('/login')
    await user.click(await screen.findByText('企业代码 / 高级'))
    // The spaces around the code must be gone in the request, which the last line checks.
    await user.type(screen.getByLabelText(/^企业代码/), ' CWYX ')
    await typeAccount(user, 'manager')
    await screen.findByText(/^欢迎回来/)
    expect(login.mock.lastCall![0]).toMatchObject({ username: 'manager', tenantCode: 'CWYX' })
  })

  it('keeps the input when the service is not available', async () => {
    const { network, user } = await openClient('/login/cockpit')
    const reconnect = network.disconnect('/api/')
    await typeAccount(user, 'leader01')

    await screen.findByText('无法连接到服务，请确认后端已启动')
    expect(screen.getByLabelText<HTMLInputElement>('用户名').value).toBe('leader01')
    reconnect()
    // Nothing is typed again, so this succeeds only if the password was kept too.
    await user.click(await signInButton())
    await screen.findByText('欢迎回来，顾长风')
  })

  it('opens no page if the user has opened another one before the response', async () => {
    const { auth, network, router, user } = await openClient('/login')
    let sendReply = () => {}
    const replySent = new Promise<void>((resolve) => (sendReply = resolve))
    // The request goes on only after `sendReply`, so the user can open another page in the
    // meantime.
    network.intercept('/api/v1/auth/login', (pass) => replySent.then(pass))
    await user.click(await screen.findByText('leader01'))
    await user.click(screen.getByText('以游客身份浏览前端 H5 →'))
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/h5/home'))
    // Watches from here on, so that the navigation to the guest page doesn't count.
    const replacePage = vi.spyOn(router, 'replace')
    sendReply()
    // The greeting shows that the login has finished. Only then does it mean something that no
    // page was opened.
    await screen.findByText('欢迎回来，顾长风')
    expect(auth.isLogin).toBe(true)
    expect(replacePage).not.toHaveBeenCalled()
  })

  it('copies the typed phone number into the dialog for forgotten passwords', async () => {
    const { user } = await openClient('/login/h5')
    await user.type(await screen.findByLabelText('手机号'), '13800138000')
    await user.click(screen.getByText('忘记密码'))
    const dialog = await screen.findByRole('dialog')
    expect(within(dialog).getByPlaceholderText<HTMLInputElement>('手机号').value).toBe('13800138000')
  })

  it('tells the user that the new password may be valid when its request gets no response', async () => {
    const { messages, network, user } = await openClient('/login/cloud')
    await user.click(await screen.findByText('忘记密码'))
    const dialog = within(await screen.findByRole('dialog', { name: '忘记密码' }))
    await user.type(dialog.getByPlaceholderText('手机号'), '13900010001')
    await user.click(dialog.getByText('获取验证码'))
    // The countdown appears once the code has been requested, so the SMS can be read after it.
    await dialog.findByText(/^\d+s$/)
    // Takes the six digits before the Chinese comma, without the comma.
    await user.type(dialog.getByPlaceholderText('短信验证码'), messages[0]!.match(/\d{6}(?=，)/)![0])
    await user.type(dialog.getByPlaceholderText('新密码'), 'Kvr60718')
    network.intercept('/api/v1/auth/recover-password', loseReply)
    await user.click(dialog.getByText('重置密码'))
    await screen.findByText(/新密码可能已经生效/)
    await user.click(screen.getByText('知道了'))
    // Waits for the outstanding requests, so that a late success message would be noticed.
    await network.answered()
    expect(screen.queryByText(/^密码已重置/)).toBeNull()
  })

  it('signs in with an SMS code, which is valid only once', async () => {
    const { messages, router, service, user } = await openClient('/login/h5')
    await user.type(await screen.findByLabelText('手机号'), '13800138000')
    await user.click(screen.getByText('获取验证码'))
    await screen.findByText(/^\d+s$/)

    const code = messages[0]!.match(/\d{6}(?=，)/)![0]
    await user.type(screen.getByLabelText('短信验证码'), `${code}{Enter}`)
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/h5/home'))

    // Sends the used code straight to the service, so the refusal comes from there and not from
    // the page.
    const again = await service.fetch(
      new Request('http://localhost/api/v1/auth/loginBySms', {
        method: 'POST',
        body: JSON.stringify({ phone: '13800138000', smsCode: code }),
      }),
    )
    expect(await again.json()).toMatchObject({ msg: '验证码错误或已过期' })
  })

  it('works when the browser forbids storage', async () => {
    const forbidden = () => {
      throw new DOMException('denied', 'SecurityError')
    }
    // Reading, writing and removing all throw, as in a browser that blocks storage. `clear` does
    // nothing instead.
    vi.stubGlobal('localStorage', {
      getItem: forbidden,
      setItem: forbidden,
      removeItem: forbidden,
      clear() {},
    })
    const { auth, router, user } = await openClient('/login/seller')
    await typeAccount(user, 'seller01')
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/seller/sell'))
    // The sales page gets its tickets, so the session works from memory although it could not be
    // stored.
    expect(await screen.findAllByText('成人票')).not.toEqual([])
    // Signing out removes stored values, so it must also cope with the exception.
    await auth.logout()
  })
})

describe('the focus on the login page', () => {
  it('is on the first empty field', async () => {
    const { user } = await openClient('/login/h5')
    await waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText('手机号')))
    await user.click(screen.getByLabelText('用户名'))
    // Leaving the field that was focused automatically must not report it as empty, since the user
    // never chose it.
    expect(screen.queryByText('请输入手机号')).toBeNull()
  })

  it('is on the button when a demo account fills both fields', async () => {
    const { router, user } = await openClient('/login/seller')
    // With both fields filled there is no empty one to focus, so Enter alone signs in.
    await waitFor(() => expect(document.activeElement?.textContent).toBe('登 录'))
    await user.keyboard('{Enter}')
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/seller/sell'))
  })
})
