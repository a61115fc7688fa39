import { defineConfig } from '@playwright/test'
import { installedBrowser } from './scripts/browser.mjs'

// Client, service and tests live in one time zone, as in a real park.
process.env.TZ = 'Asia/Shanghai'
const port = Number(process.env.E2E_PORT ?? 5180)

/** What the server prints, SMS codes among it. */
export const serverLog = 'node_modules/.e2e-server.log'

export default defineConfig({
  testDir: 'e2e',
  timeout: 60_000,
  reporter: 'list',
  forbidOnly: !!process.env.CI,
  use: {
    baseURL: `http://localhost:${port}`,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    viewport: { width: 1440, height: 900 },
    launchOptions: { executablePath: installedBrowser() },
    trace: 'retain-on-failure',
  },
  webServer: {
    command: `npx vite preview --bypass-lock --port ${port} --strictPort > ${serverLog}`,
    url: `http://localhost:${port}/`,
    reuseExistingServer: false,
  },
})
