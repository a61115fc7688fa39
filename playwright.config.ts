import { defineConfig } from '@playwright/test'
import { installedBrowser } from './scripts/browser.mjs'

// Client, service and tests use the same time zone, as in a real park.
process.env.TZ = 'Asia/Shanghai'

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  workers: '100%',
  // Long enough for a busy machine. A test goes on as soon as it finds an element.
  timeout: 240_000,
  expect: { timeout: 30_000 },
  reporter: 'list',
  forbidOnly: !!process.env.CI,
  use: {
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    viewport: { width: 1440, height: 900 },
    // Without transitions: otherwise an old page would still be there beside the next one.
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: { executablePath: installedBrowser() },
    trace: 'retain-on-failure',
  },
})
