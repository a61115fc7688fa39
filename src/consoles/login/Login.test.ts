import { describe, expect, it, vi } from 'vitest'
import { loseReply, openClient, passwordOf, screen, waitFor, within } from '#testing'

const signInButton = async () => (await screen.findAllByText('登 录'))[0]!.closest('button')!

async function typeAccount(user: Awaited<ReturnType<typeof openClient>>['user'], username: string) {
  await signInButton()
  await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>('用户名').value).not.toBe(''))
  await user.clear(screen.getByLabelText('用户名'))
  await user.type(screen.getByLabelText('用户名'), username)
  await user.clear(screen.getByLabelText('密码'))
  await user.type(screen.getByLabelText('密码'), `${passwordOf(username)}{Enter}`)
}

describe('signing in', () => {
  it('leads back to the page that was asked for, when it belongs to this console', async () => {
    const { router, user } = await openClient('/seller/orders?day=1')
    expect(router.currentRoute.value.fullPath).toBe('/login/seller?redirect=/seller/orders?day=1')

    await typeAccount(user, 'seller01')
    await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/seller/orders?day=1'))
  })

  it('goes home when the page asked for lies on another host', async () => {
    const { router, user } = await openClient('/login/seller?redirect=//other.host/seller')
    await typeAccount(user, 'seller01')
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/seller/sell'))
  })

  it('turns a foreign role away without leaving a session behind', async () => {
    const { auth, router, user } = await openClient('/login/seller')
    await typeAccount(user, 'gate01')

    await screen.findByText(
      '「PC 售票端」仅限 售票员 登录；当前账号角色为「检票员」，请改用「手持机 / 闸机核销端」入口。',
    )
    expect(auth.isLogin).toBe(false)
    expect(localStorage.getItem('tp_access_token')).toBeNull()
    expect(router.currentRoute.value.path).toBe('/login/seller')
  })

  it('opens a demo account with one click on its card', async () => {
    const { router, user } = await openClient('/login')
    await user.click(await screen.findByText('leader01'))
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/cockpit'))
  })

  it('keeps what was typed when the service is away', async () => {
    const { network, user } = await openClient('/login/cockpit')
    const reconnect = network.disconnect('/api/')
    await typeAccount(user, 'leader01')

    await screen.findByText('无法连接到服务，请确认后端已启动')
    expect(screen.getByLabelText<HTMLInputElement>('用户名').value).toBe('leader01')
    reconnect()
    await user.click(await signInButton())
    await screen.findByText('欢迎回来，顾长风')
  })

  it('leaves somebody where they went on without waiting for the answer', async () => {
    const { auth, network, router, user } = await openClient('/login')
    let answer = () => {}
    const late = new Promise<void>((resolve) => (answer = resolve))
    network.intercept('/api/v1/auth/login', (pass) => late.then(pass))
    await user.click(await screen.findByText('leader01'))
    await user.click(screen.getByText('以游客身份浏览前端 H5 →'))
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/h5/home'))
    const leave = vi.spyOn(router, 'replace')
    answer()
    await screen.findByText('欢迎回来，顾长风')
    expect(auth.isLogin).toBe(true)
    expect(leave).not.toHaveBeenCalled()
  })

  it('takes a phone number that was typed already over into the recovery', async () => {
    const { user } = await openClient('/login/h5')
    await user.type(await screen.findByLabelText('手机号'), '13800138000')
    await user.click(screen.getByText('忘记密码'))
    const dialog = await screen.findByRole('dialog')
    expect(within(dialog).getByPlaceholderText<HTMLInputElement>('手机号').value).toBe('13800138000')
  })

  it('says that a new password may count when nobody answered, for its code is used by then', async () => {
    const { messages, network, user } = await openClient('/login/cloud')
    await user.click(await screen.findByText('忘记密码'))
    const dialog = within(await screen.findByRole('dialog', { name: '忘记密码' }))
    await user.type(dialog.getByPlaceholderText('手机号'), '13900010001')
    await user.click(dialog.getByText('获取验证码'))
    await dialog.findByText(/^\d+s$/)
    await user.type(dialog.getByPlaceholderText('短信验证码'), messages[0]!.match(/\d{6}(?=，)/)![0])
    await user.type(dialog.getByPlaceholderText('新密码'), 'Kvr60718')
    network.intercept('/api/v1/auth/recover-password', loseReply)
    await user.click(dialog.getByText('重置密码'))
    await screen.findByText(/新密码可能已经生效/)
  })

  it('accepts a code sent by SMS, once', async () => {
    const { messages, router, service, user } = await openClient('/login/h5')
    await user.type(await screen.findByLabelText('手机号'), '13800138000')
    await user.click(screen.getByText('获取验证码'))
    await screen.findByText(/^\d+s$/)

    const code = messages[0]!.match(/\d{6}(?=，)/)![0]
    await user.type(screen.getByLabelText('短信验证码'), `${code}{Enter}`)
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/h5/home'))

    const again = await service.fetch(
      new Request('http://localhost/api/v1/auth/loginBySms', {
        method: 'POST',
        body: JSON.stringify({ phone: '13800138000', smsCode: code }),
      }),
    )
    expect(await again.json()).toMatchObject({ msg: '验证码错误或已过期' })
  })

  it('works where the browser stores nothing', async () => {
    const forbidden = () => {
      throw new DOMException('denied', 'SecurityError')
    }
    vi.stubGlobal('localStorage', {
      getItem: forbidden,
      setItem: forbidden,
      removeItem: forbidden,
      clear() {},
    })
    const { auth, router, user } = await openClient('/login/seller')
    await typeAccount(user, 'seller01')
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/seller/sell'))
    expect(await screen.findAllByText('成人票')).not.toEqual([])
    await auth.logout()
  })
})

describe('the first key', () => {
  it('goes to the first empty field', async () => {
    const { user } = await openClient('/login/h5')
    await waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText('手机号')))
    await user.click(screen.getByLabelText('用户名'))
    expect(screen.queryByText('请输入手机号')).toBeNull()
  })

  it('signs in when a demo account fills both fields', async () => {
    const { router, user } = await openClient('/login/seller')
    await waitFor(() => expect(document.activeElement?.textContent).toBe('登 录'))
    await user.keyboard('{Enter}')
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/seller/sell'))
  })
})
