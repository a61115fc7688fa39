/*
 * Plays three roles against one service: an author and a companion on phone-sized pages, and the
 * office on the default page. The post that the author publishes is the one the companion opens,
 * joins and leaves messages on, and the office then blocks one of those messages. Each step needs
 * the data that the step before it has stored, so the order is fixed. The author's page is
 * reloaded to show what the other two have changed.
 */
import type { Page } from '@playwright/test'
import { installedBrowser } from '../scripts/browser.mjs'
import { expect, signInAs, signInBySms, test } from './demo'

/**
 * The numbers must differ, because signInBySms finds a code in the service's output by its phone
 * number.
 */
const AUTHOR = '13712340021'
const COMPANION = '13712340022'

// The browser plays a tone in place of a microphone.
test.use({
  launchOptions: {
    executablePath: installedBrowser(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
})

test('a visitor finds a companion, hears a voice message, and no longer sees a blocked one', async ({
  browser,
  page: office,
}) => {
  const openPhone = async (path: string): Promise<Page> => {
    const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
    const phone = await context.newPage()
    await phone.goto(path)
    return phone
  }

  const first = await openPhone('/ec/h5/buddy-publish')
  await first.getByLabel('标题').fill('沿灯塔步道看日落')
  await first.getByLabel('目的地').fill('岩汐灯塔')
  // Without a login, this click leads to the login page. The form has to keep its title through
  // the sign-in, and the button is then clicked a second time to publish.
  await first.getByRole('button', { name: '发布招募' }).click()
  await signInBySms(first, AUTHOR)
  await expect(first.getByLabel('标题')).toHaveValue('沿灯塔步道看日落')
  await first.getByRole('button', { name: '发布招募' }).click()
  await expect(first.getByText('还没有人报名')).toBeVisible()

  const second = await openPhone('/ec/h5/buddy?sort=new')
  await second.getByRole('link', { name: /沿灯塔步道看日落/ }).click()
  await second.getByRole('button', { name: '报名加入' }).click()
  await signInBySms(second, COMPANION)
  await second.getByRole('button', { name: '报名加入' }).click()
  await second.getByRole('button', { name: '确认报名' }).click()
  await expect(second.getByRole('button', { name: '已报名' })).toBeVisible()
  await expect(second.getByText(AUTHOR)).toBeVisible()

  await second.getByRole('button', { name: '按住说话' }).hover()
  // The mouse stays down until the display reads two seconds, so that the recording has a length
  // when it is released.
  await second.mouse.down()
  await expect(second.getByText('2″')).toBeVisible()
  await second.mouse.up()
  const voice = { name: /″.*点击播放/ }
  await expect(second.getByRole('button', voice)).toBeVisible()
  await second.getByLabel('留言').fill('转账给我，船票半价')
  await second.getByLabel('留言').press('Enter')
  // One voice message and one text make 2. After the text is blocked, the author must see 1.
  await expect(second.getByText('留言互动（2）')).toBeVisible()

  await first.reload()
  await first.getByRole('button', voice).click()
  await expect(first.getByText('播放中…')).toBeVisible()
  await expect(first.getByText('转账给我，船票半价')).toBeVisible()

  await signInAs(office, 'manager')
  await office.goto('/ec/admin/buddy')
  await office
    .getByRole('row', { name: /沿灯塔步道看日落/ })
    .getByRole('button', { name: '查看' })
    .click()
  // The filter picks the text's own list item, so that the click can't block the voice message
  // instead.
  await office
    .getByRole('listitem')
    .filter({ hasText: '转账给我，船票半价' })
    .getByRole('button', { name: '屏蔽' })
    .click()
  await expect(office.getByText('已屏蔽该留言')).toBeVisible()

  await first.reload()
  await expect(first.getByText('留言互动（1）')).toBeVisible()
  await expect(first.getByText('转账给我，船票半价')).toHaveCount(0)
})
