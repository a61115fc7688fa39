/*
 * Covers the page for background pictures: upload, opacity, restoring the default, rejected files
 * and read-only access. Each card stands for one surface of the platform and has its own file
 * chooser and slider. Saved backgrounds also go into a cache that useBackground reads, so the
 * tests that leave a picture for the admin surface empty its entry at the end.
 */
import { expect, it } from 'vitest'
import { openClient, screen, removePermission, waitFor, within } from '#testing'
import { setCached, useBackground } from '@/core/use/background'
import { mountComposable } from '#testing/mountComposable'

const PATH = '/admin/ui/theme'
const MB = 1024 * 1024

/**
 * Makes a file of exactly the given size that starts with the PNG signature and is otherwise zero.
 * Name and type stay those of a PNG whatever the start is, so a rejection can be traced to the
 * content.
 */
const picture = (size: number, start = [0x89, 0x50, 0x4e, 0x47]) => {
  const content = new Uint8Array(size)
  content.set(start)
  return new File([content], 'mist.png', { type: 'image/png' })
}

/**
 * Returns the queries bound to the card's section together with its file input, which has no text
 * to find it by.
 */
async function cardOf(name: string) {
  const card = (await screen.findByText(name, { selector: 'h2' })).closest('section')!
  return { ...within(card), chooser: card.querySelector<HTMLInputElement>('input[type=file]')! }
}
const isDisabled = (text: HTMLElement) => text.closest('button')!.disabled

it('uploads a background picture, changes its opacity, and restores the default', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  let card = await cardOf('售票页面')
  card.getByText('尚未上传图片')
  expect(isDisabled(card.getByText('恢复默认'))).toBe(true)

  // Exactly 5 MB is still accepted; the test below adds a single byte and is refused.
  await user.upload(card.chooser, picture(5 * MB))
  await screen.findByText('售票页面 背景图已更新')
  // Looked up again so that the queries work on the section as it is after the upload.
  card = await cardOf('售票页面')
  await card.findByText('mist.png · 5.00 MB')

  await user.type(card.getByRole('slider'), '{ArrowLeft}{ArrowLeft}')
  await screen.findByText('不透明度已调整为 90%')
  expect(card.getByRole('img').style.opacity).toBe('0.9')
  // The seller's page now starts with the cached background.
  network.disconnect('/api/v1/ui/bg/get')
  // The request for the background is cut off, so the value of 0.9 can only come from the cache.
  expect(mountComposable(() => useBackground('seller')).used.style.value?.['--tp-bg-opacity']).toBe('0.9')

  await user.click(card.getByText('恢复默认'))
  await screen.findByText('确定将「售票页面」恢复为默认主题吗？已上传的背景图会被删除。')
  // The card has a button with the same text, so the click is limited to the dialog.
  await user.click(within(screen.getByRole('dialog')).getByText('恢复默认'))
  await card.findByText('未配置背景图')
})

it('rejects files that are too large or not a picture', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  const { chooser, getByText } = await cardOf('自助售票机')
  await user.upload(chooser, picture(5 * MB + 1))
  await screen.findByText('图片大小超出 5 MB 限制')
  expect(network.calls).not.toContain('POST /api/v1/ui/bg/upload')

  // The file is small and claims to be a PNG, but its first bytes are text.
  await user.upload(
    chooser,
    picture(
      20,
      [...'<script>'].map((letter) => letter.charCodeAt(0)),
    ),
  )
  await screen.findByText('不支持的文件格式')
  getByText('未配置背景图')
})

it('saves the last value of a slider that was moved on while saving', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  const card = await cardOf('景区管理平台')
  await user.upload(card.chooser, picture(900))
  // 900 bytes are 900 / 1024 = 0.88 KB, shown as 0.9.
  await card.findByText('mist.png · 0.9 KB')
  // Does nothing until the update request arrives and puts its own resolve function here.
  let sendResponse = () => {}
  const restore = network.intercept('/api/v1/ui/bg/update', async (pass) => {
    await new Promise<void>((resolve) => (sendResponse = resolve))
    return pass()
  })
  // Two steps lead from 100 over 95 to 90. The second happens while the first save is still held
  // back.
  await user.type(card.getByRole('slider'), '{ArrowLeft}{ArrowLeft}')
  // The interception ends before the held request is released; otherwise the save that follows
  // would be held back as well.
  restore()
  sendResponse()
  await screen.findByText('不透明度已调整为 90%')
  expect(card.getByRole('slider').getAttribute('aria-valuenow')).toBe('90')
  setCached('admin', null)
})

it('resets the slider when its value could not be saved, even if nothing can be reloaded', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  const card = await cardOf('景区管理平台')
  await user.upload(card.chooser, picture(900))
  await card.findByText('mist.png · 0.9 KB')
  // The path covers both saving and loading, so the page has to return to the last saved value
  // without help from the service.
  network.disconnect('/api/v1/ui/bg')
  await user.type(card.getByRole('slider'), '{ArrowLeft}')
  await waitFor(() => expect(card.getByRole('slider').getAttribute('aria-valuenow')).toBe('100'))
  // Clears the cached admin background so that it does not carry over to another test.
  setCached('admin', null)
})

it('is read-only without the permission to change it', async () => {
  await openClient(PATH, {
    as: 'manager',
    // The permission is taken away before the page opens, so the page starts without it.
    prepare: ({ service }) => removePermission(service, 'ui:bg:manage'),
  })
  await screen.findByText('当前账号无「界面背景图管理」权限，仅可查看')
  expect(isDisabled((await cardOf('售票页面')).getByText('上传背景图'))).toBe(true)
})
