import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, signInAs, test } from './demo'
import { pressOn } from './hand'

test.use({
  // eslint-disable-next-line no-empty-pattern -- It must take its parts by name, and needs none.
  client: async ({}, use) => {
    const folder = mkdtempSync(join(tmpdir(), 'client-'))
    cpSync('dist', folder, { recursive: true })
    await use(folder)
    rmSync(folder, { recursive: true })
  },
})

/** Puts a version in the place of the old one in which every script and style has changed, and so its name. */
function deployNext(client: string): void {
  const assets = join(client, 'assets')
  const old = new Set(readdirSync(assets))
  const nextName = (name: string) => (old.has(name) ? name.replace(/\.\w+$/, '2$&') : name)
  for (const name of old) renameSync(join(assets, name), join(assets, nextName(name)))
  for (const path of [join(client, 'index.html'), ...readdirSync(assets).map((name) => join(assets, name))]) {
    writeFileSync(path, readFileSync(path, 'utf8').replace(/[\w.-]+\.(js|css)/g, nextName))
  }
}

test('a new version neither stops a kiosk nor takes away what a seller has picked', async ({
  browser,
  client,
  page: seller,
}) => {
  const kiosk = await browser.newPage()
  const furtherSteps = kiosk.waitForResponse(/\/later-.*\.js$/)
  await kiosk.goto('/kiosk')
  await kiosk.evaluate((url) => import(url), (await furtherSteps).url())
  const incomplete = await browser.newPage()
  // Of the old version: the next one's names are longer.
  await incomplete.route(/\/later-.{8}\./, (route) => route.abort())
  await incomplete.goto('/kiosk')

  await signInAs(seller, 'seller01', '/login/seller')
  await seller.getByRole('button', { name: '立即开班' }).click()
  await seller.getByRole('button', { name: /优待票/ }).click()

  deployNext(client)

  await kiosk.getByRole('button', { name: /^购 票/ }).click()
  await kiosk.getByRole('button', { name: '填入演示账号' }).click()
  await kiosk.getByRole('button', { name: '激活', exact: true }).click()
  await pressOn(kiosk, '完成')
  await expect(kiosk.getByRole('button', { name: '下一步：选票型' })).toBeVisible()

  const loadsAnew = incomplete.waitForEvent('load')
  await incomplete.getByRole('button', { name: /^购 票/ }).click()
  await loadsAnew
  await incomplete.getByRole('button', { name: /^购 票/ }).click()
  await expect(incomplete.getByRole('button', { name: '填入演示账号' })).toBeVisible()

  await seller.getByRole('link', { name: '我的班次' }).click()
  const question = seller.waitForEvent('dialog')
  const reload = seller.getByRole('button', { name: '重新加载' }).click()
  await (await question).dismiss()
  await reload
  await seller.getByRole('button', { name: '返回', exact: true }).click()
  await seller.getByRole('button', { name: /结算出票/ }).click()
  await seller.getByText('现金', { exact: true }).click()
  await seller.getByRole('button', { name: '¥100', exact: true }).click()
  await seller.getByRole('button', { name: '确认收款并出票' }).click()
  await expect(seller.getByText('收款成功，共出票 1 张')).toBeVisible()
  await seller.getByRole('button', { name: '继续售票' }).click()

  await seller.getByRole('button', { name: '外设' }).click()
  await seller.getByRole('button', { name: '重新加载' }).click()
  await seller.getByRole('button', { name: '外设' }).click()
  await expect(seller.getByText('售票端外设配置')).toBeVisible()
})
