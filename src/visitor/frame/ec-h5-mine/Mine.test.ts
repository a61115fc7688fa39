/*
 * Tests the account page in the whole client, for guests and for a signed-in visitor: the daily
 * check-in, the level and coupon badge, the nickname, the avatar and signing out. Most tests open
 * the page through one helper and replace single network answers where they need another state.
 * Texts on the page and the recorded calls serve as proof.
 */
import { expect, it } from 'vitest'
import { fireEvent, loseReply, openClient, screen, waitFor, within } from '#testing'

const PATH = '/ec/h5/mine'
const MEMBER = '/api/v1/ec/member/account'
const COUPONS = '/api/v1/ec/coupon/mine/summary'
/**
 * Makes a network handler that answers with the given data in a successful envelope.
 */
const reply = (data: unknown) => async () => Response.json({ code: 0, data })

/**
 * The options come last, so a test can override the defaults: `as: undefined` opens the page for a
 * guest. The fixed time keeps the week of check-ins predictable.
 */
async function openMine(options: Parameters<typeof openClient>[1] = {}) {
  const client = await openClient(PATH, { as: 'tourist01', now: '2027-03-02 09:00', ...options })
  await screen.findByText('我的订单')
  return client
}
/**
 * Each entry is the day of the month followed by its mark, such as "25✓" for a check-in or "2今"
 * for today without one.
 */
const week = () =>
  within(screen.getByRole('list', { name: '最近七天' }))
    .getAllByRole('listitem')
    .map((day) => day.textContent)
/**
 * Fires the change event directly, so that a file of any type reaches the page's own check.
 */
const pick = (file: File) =>
  fireEvent.change(screen.getByLabelText('头像图片'), { target: { files: [file] } })

it('the account page shows guests the menu and a login button, without loading personal data', async () => {
  const { network } = await openMine({ as: undefined })
  screen.getByText('登录 / 注册')
  await screen.findByText('0574-66180000')
  expect(screen.queryByText('退出登录')).toBeNull()
  expect(network.calls.filter((call) => /member|profile|coupon\/mine/.test(call))).toEqual([])
})

it('the account page checks in once a day, and adds the points to the member account', async () => {
  const { user } = await openMine()
  await screen.findByText('晴天出发')
  // Today is 2 March 2027, so the week starts six days earlier on 24 February and passes from 28
  // to 1.
  await waitFor(() => expect(week()).toEqual(['24', '25✓', '26✓', '27', '28✓', '1✓', '2今']))
  await user.click(screen.getByText('签到 +5'))
  await screen.findByText('签到成功，+5 积分')
  expect(await screen.findByText('已签到')).toHaveProperty('disabled', true)
  await waitFor(() => expect(week().at(-1)).toBe('2✓'))
  expect(screen.getAllByText('865')).toHaveLength(2)
})

it('the account page shows a check-in whose response was lost', async () => {
  const { user, network } = await openMine()
  await screen.findByText('晴天出发')
  network.intercept('/api/v1/ec/member/checkin', async (pass) => {
    // Only the first check-in loses its response; from then on, requests pass normally.
    network.intercept('/api/v1/ec/member/checkin', (next) => next())
    return loseReply(pass)
  })
  await user.click(screen.getByText('签到 +5'))
  await screen.findByText('已签到')
})

// A missing level and SILVER both appear as gold. No unused coupons means no badge, and 120 is cut
// to "99+".
it.each([
  [undefined, 0, '🟡 金级会员', ''],
  ['SILVER', 7, '🟡 金级会员', '7'],
  ['FIRE', 120, '🔴 火级会员', '99+'],
])('the account page shows level %s and %i unused coupons', async (levelCode, unused, level, badge) => {
  await openMine({
    prepare: ({ network }) => {
      network.intercept(MEMBER, reply({ levelCode }))
      network.intercept(COUPONS, reply({ unused }))
    },
  })
  await screen.findByText(level)
  await waitFor(() =>
    expect(screen.getByText('我的优惠券').closest('a')!.textContent).toBe(`我的优惠券${badge}`),
  )
})

it('the account page changes only the nickname, and refuses one that is too short', async () => {
  const { user } = await openMine()
  await screen.findByText(/13900010009/)
  await user.click(screen.getByRole('button', { name: '编辑昵称' }))
  const field = await screen.findByLabelText('设置昵称（2~16 个字）')
  await user.clear(field)
  // Without the outer spaces this is one character, so it's refused although the field holds
  // three.
  await user.type(field, ' 晴 ')
  await user.click(screen.getByText('确定'))
  await screen.findByText('昵称需为 2~16 个字')
  // Typing continues after the refused text, which gives " 晴 天". Trimmed, it has three characters,
  // and the inner space stays.
  await user.type(field, '天{Enter}')
  await screen.findByText('昵称已更新')
  await screen.findByRole('heading', { name: /晴 天/ })
  // The phone number is still there, so saving the nickname left it alone.
  screen.getByText(/13900010009/)
})

it('the account page accepts only a picture as avatar', async () => {
  const { network } = await openMine()
  await screen.findByText('晴天出发')
  pick(new File(['text'], 'note.txt', { type: 'text/plain' }))
  await screen.findByText('请选择图片文件')
  expect(network.calls.filter((call) => call.includes('avatar'))).toEqual([])

  pick(new File([new Uint8Array([0x89, 0x50, 0x4e, 0x47])], 'me.png', { type: 'image/png' }))
  await screen.findByText('头像已更新')
  expect(screen.getByRole('button', { name: '更换头像' }).querySelector('img')!.src).toContain(
    '/api/v1/files/',
  )
})

it('the account page signs out after a confirmation', async () => {
  const { user, auth } = await openMine()
  await screen.findAllByText('叶初晴，欢迎回到澄湾岩汐！')
  await user.click(screen.getByText('退出登录'))
  await user.click(await screen.findByText('确定'))
  await screen.findByText('未登录')
  expect(auth.isLogin).toBe(false)
  expect(screen.queryByText('退出登录')).toBeNull()
  // The greeting must change as well, or the name of the former user would stay on the page.
  await screen.findAllByText('欢迎来到澄湾岩汐国家地质公园')
  expect(screen.queryByText(/叶初晴/)).toBeNull()
})
