/*
 * Injects markup with inline and foreign scripts into the login page, and expects the browser to
 * refuse each one.
 */
import { expect, test } from './demo'

// Needs a browser, because only there the Content Security Policy applies.
test('scripts in markup that was injected into a page don’t run', async ({ page }) => {
  await page.goto('/login')
  await page.getByText('忘记密码').waitFor()
  for (const markup of [
    '<img src="nowhere:" onerror="document.title = 1">',
    '<iframe srcdoc="<script>parent.document.title = 1</script>"></iframe>',
    '<iframe srcdoc="<script src=http://127.0.0.1:9/foreign.js></script>"></iframe>',
  ]) {
    // The wait starts before the markup is inserted, or the message could be missed.
    const refused = page.waitForEvent('console', (line) => line.text().includes('Content Security Policy'))
    await page.evaluate((html) => document.body.insertAdjacentHTML('beforeend', html), markup)
    await refused
  }
  // The first two scripts would have changed the title to 1.
  await expect(page).toHaveTitle(/^登录/)
})
