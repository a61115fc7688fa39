/*
 * Lets a new version of the client appear while three pages of the old one are open. The test
 * works on a temporary copy of `dist`, and `deployNext` renames the files in that copy once the
 * pages have reached the states they need. A kiosk that has loaded its later steps must go on
 * undisturbed, one that lacks them must reload itself, and a seller must be asked before a reload.
 */
import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, signInAs, test } from './demo'
import { clickAfterPause } from './clicks'

test.use({
  // eslint-disable-next-line no-empty-pattern -- Playwright requires a destructured parameter here.
  client: async ({}, use) => {
    // The test renames files, so it gets a folder of its own and `dist` stays as it was built.
    // What follows `use` runs after the test and removes the folder.
    const folder = mkdtempSync(join(tmpdir(), 'client-'))
    cpSync('dist', folder, { recursive: true })
    await use(folder)
    rmSync(folder, { recursive: true })
  },
})

/** Replaces the client by a new version, in which every script and style has another file name. */
function deployNext(client: string): void {
  const assets = join(client, 'assets')
  const old = new Set(readdirSync(assets))
  // Puts a 2 before the extension: "app.js" becomes "app2.js". A name that isn't in `old` stays as
  // it is, so texts in the code that merely look like file names aren't changed.
  const nextName = (name: string) => (old.has(name) ? name.replace(/\.\w+$/, '2$&') : name)
  for (const name of old) renameSync(join(assets, name), join(assets, nextName(name)))
  // Reads the folder again, because the files have their new names by now. The references in the
  // page and in the assets must follow, or the new version couldn't load its own parts.
  for (const path of [join(client, 'index.html'), ...readdirSync(assets).map((name) => join(assets, name))]) {
    writeFileSync(path, readFileSync(path, 'utf8').replace(/[\w.-]+\.(js|css)/g, nextName))
  }
}

test('a new version neither interrupts a kiosk nor clears a seller’s cart', async ({
  browser,
  client,
  page: seller,
}) => {
  const kiosk = await browser.newPage()
  // The bundle of `lazyComponents.ts`.
  const laterSteps = kiosk.waitForResponse(/\/lazyComponents-.*\.js$/)
  await kiosk.goto('/kiosk')
  // Importing the same address resolves once the module has loaded and run together with its
  // static imports. After that the kiosk no longer depends on the old file.
  await kiosk.evaluate((url) => import(url), (await laterSteps).url())
  /** A kiosk that couldn't load its later steps before the new version. */
  const incompleteKiosk = await browser.newPage()
  // Blocks only the old version's file: the name of the new one is longer.
  await incompleteKiosk.route(/\/lazyComponents-.{8}\./, (route) => route.abort())
  await incompleteKiosk.goto('/kiosk')

  await signInAs(seller, 'seller01', '/login/seller')
  await seller.getByRole('button', { name: '立即开班' }).click()
  await seller.getByRole('button', { name: /优待票/ }).click()

  deployNext(client)

  await kiosk.getByRole('button', { name: /^购 票/ }).click()
  await kiosk.getByRole('button', { name: '填入演示账号' }).click()
  await kiosk.getByRole('button', { name: '激活', exact: true }).click()
  await clickAfterPause(kiosk, '完成')
  await expect(kiosk.getByRole('button', { name: '下一步：选票型' })).toBeVisible()

  // Listens before the click that causes the reload. The reload brings back the start page, so the
  // button has to be pressed a second time.
  const reloaded = incompleteKiosk.waitForEvent('load')
  await incompleteKiosk.getByRole('button', { name: /^购 票/ }).click()
  await reloaded
  await incompleteKiosk.getByRole('button', { name: /^购 票/ }).click()
  await expect(incompleteKiosk.getByRole('button', { name: '填入演示账号' })).toBeVisible()

  await seller.getByRole('link', { name: '我的班次' }).click()
  const question = seller.waitForEvent('dialog')
  // The click isn't awaited yet, because it can't finish while the dialog is open. The dialog is
  // dismissed first, which keeps the page and its cart.
  const reload = seller.getByRole('button', { name: '重新加载' }).click()
  await (await question).dismiss()
  await reload
  await seller.getByRole('button', { name: '返回', exact: true }).click()
  await seller.getByRole('button', { name: /结算出票/ }).click()
  await seller.getByText('现金', { exact: true }).click()
  await seller.getByRole('button', { name: '¥100', exact: true }).click()
  await seller.getByRole('button', { name: '确认收款并出票' }).click()
  // One ticket is sold, the one put into the cart before the new version came.
  await expect(seller.getByText('收款成功，共出票 1 张')).toBeVisible()
  await seller.getByRole('button', { name: '继续售票' }).click()

  await seller.getByRole('button', { name: '外设' }).click()
  // This time no dialog is awaited, because the cart has been sold. The reload goes through, and
  // the page of the new version opens.
  await seller.getByRole('button', { name: '重新加载' }).click()
  await seller.getByRole('button', { name: '外设' }).click()
  await expect(seller.getByText('售票端外设配置')).toBeVisible()
})
