/*
 * Checks the scrolling welcome texts in the manager's preview and on the visitors' home page,
 * which use the same markup and so the same helper. The other tests cover a failed load and a save
 * that reaches the service after the page has given it up as failed.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'

const PATH = '/ec/admin/welcome'

const rowOf = async (text: string | RegExp) =>
  within((await screen.findByText(text, { selector: 'td *' })).closest('tr')!)
/** The scrolling texts, without their second copy. */
const scrollingTexts = () =>
  [...document.querySelectorAll('.marquee ul:first-child li')].map((text) => text.textContent.trim())

it('the welcome texts page shows visitors the enabled texts as edited', async () => {
  const { user, router } = await openClient(PATH, { as: 'manager' })
  await user.click((await rowOf(/^当前舒适度/)).getByText('停用'))
  await screen.findByText('已停用')

  await user.click((await rowOf('欢迎来到澄湾岩汐国家地质公园')).getByText('编辑'))
  const dialog = within(await screen.findByRole('dialog', { name: '编辑文案' }))
  const content = dialog.getByLabelText('文案内容')
  await user.clear(content)
  await user.type(content, '今日有雨，栈道慢行')
  await user.click(dialog.getByText('保存'))
  // The preview shows the placeholder as written. On the home page below, the same text has 沈知远 in
  // place of {nickname}.
  await waitFor(() =>
    expect(scrollingTexts()).toEqual([
      '{nickname}，欢迎回到澄湾岩汐！',
      '今日有雨，栈道慢行',
      '今日低潮 15:20，赶海区 14:00 起开放',
    ]),
  )

  await router.push('/ec/h5/home')
  await waitFor(() =>
    expect(scrollingTexts()).toEqual([
      '沈知远，欢迎回到澄湾岩汐！',
      '今日有雨，栈道慢行',
      '今日低潮 15:20，赶海区 14:00 起开放',
    ]),
  )
})

it('the welcome texts page offers "重新加载" after a failed load instead of showing an empty list', async () => {
  let reconnect = () => {}
  const { user } = await openClient(PATH, {
    as: 'manager',
    prepare: ({ network }) => {
      reconnect = network.disconnect('/api/v1/ec/welcome/admin/list')
    },
  })
  const reloadButton = await screen.findByText('重新加载')
  // The reload button shows that loading has already failed, so these absences aren't just those
  // of a page still loading.
  expect(screen.queryByText('还没有配置欢迎语')).toBeNull()
  expect(screen.queryByText(/前 0 条/)).toBeNull()
  reconnect()
  await user.click(reloadButton)
  // Nothing was disabled here, so there are four texts, one more than in the test above.
  await waitFor(() => expect(scrollingTexts()).toHaveLength(4))
})

it('the welcome texts page tells the user when an earlier version of a text was saved without the last change', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  const save = () => screen.getByText('保存')
  await user.click(await screen.findByText('新增文案'))
  const content = await screen.findByLabelText('文案内容')
  await user.type(content, '今日有雨')
  // Replaced when the request is intercepted. The page sees a failure at once, while the request
  // itself is held back until the test calls this.
  let deliver = () => {}
  const restore = network.intercept('/api/v1/ec/welcome/admin/save', (pass) => {
    deliver = () => {
      void pass()
    }
    return Promise.reject(new TypeError('no response'))
  })
  await user.click(save())
  await user.click(await screen.findByText('知道了'))
  await waitFor(() => expect(save().closest('button')!.disabled).toBe(false))
  // Normal service returns first, then the delayed request arrives. It stores 今日有雨 before the
  // second save starts.
  restore()
  deliver()

  await user.type(content, '，栈道慢行')
  await user.click(save())
  // The form now holds a longer text than the stored one. The page must say that the change wasn't
  // submitted instead of reporting success.
  await screen.findByText(/修改后的内容没有提交/)
})
