import { defineConfig } from '@playwright/test'
import { installedBrowser } from './scripts/browser.mjs'

// Client, service and tests live in one time zone, as in a real park.
process.env.TZ = 'Asia/Shanghai'

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  workers: '100%',
  // What is there is found at once; a busy machine may take long to bring it.
  timeout: 240_000,
  expect: { timeout: 30_000 },
  reporter: 'list',
  forbidOnly: !!process.env.CI,
  use: {
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    viewport: { width: 1440, height: 900 },
    // No page takes its time to leave, beside the next one.
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: { executablePath: installedBrowser() },
    trace: 'retain-on-failure',
  },
})
