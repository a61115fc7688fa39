import { defineConfig } from '@playwright/test'
import { installedBrowser } from './scripts/browser.mjs'

// Client, service and tests live in one time zone, as in a real park.
process.env.TZ = 'Asia/Shanghai'

/** What the server prints, SMS codes among it. */
export const serverLog = 'node_modules/.e2e-server.log'

export default defineConfig({
  testDir: 'e2e',
  // All roads share one service, and some the same seller with one cash shift.
  workers: 1,
  // What is there is found at once; a busy machine may take long to bring it.
  timeout: 240_000,
  expect: { timeout: 30_000 },
  reporter: 'list',
  forbidOnly: !!process.env.CI,
  use: {
    baseURL: `http://localhost:${process.env.E2E_PORT}`,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    viewport: { width: 1440, height: 900 },
    // No page takes its time to leave, beside the next one.
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: { executablePath: installedBrowser() },
    trace: 'retain-on-failure',
  },
  webServer: {
    // Any free port, so that two checkouts can be tested side by side; the tests learn it as E2E_PORT.
    command: `npx vite preview --bypass-lock --port 0 | tee ${serverLog}`,
    wait: { stdout: /localhost:(?<e2e_port>\d+)\// },
  },
})
