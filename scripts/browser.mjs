// Finds the browser for the end-to-end tests: CHROME_PATH, an installed Chromium or Chrome, else installs one.
import { execSync, spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

export function installedBrowser() {
  if (process.env.CHROME_PATH) return process.env.CHROME_PATH
  for (const folder of (process.env.PATH ?? '').split(':')) {
    const browserPath = names.map((name) => `${folder}/${name}`).find((path) => existsSync(path))
    if (browserPath) return browserPath
  }
  const onMac = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'
  return existsSync(onMac) ? onMac : undefined
}

const run = (command) => spawnSync(command, { shell: true, stdio: 'inherit' }).status === 0

if (process.argv[1] === fileURLToPath(import.meta.url) && !installedBrowser()) {
  const asRoot = process.getuid?.() === 0 && run('command -v apt-get > /dev/null')
  const fromDebian = asRoot && run('apt-get update -qq && apt-get install -y -qq chromium fonts-noto-cjk')
  // Playwright finds a browser that it has installed.
  if (!fromDebian) execSync('npx playwright install chromium', { stdio: 'inherit' })
}
