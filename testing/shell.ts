import type { Plugin } from 'vite'

interface ShellOptions {
  versionName?: string
  /** 0 for an app that doesn't tell its version. */
  versionCode?: number
  position?: { lng: number; lat: number }
}

/**
 * Simulates the native app that hosts the page; returns a function that removes it. Data that the page stores in the
 * app survives a reload. End-to-end tests run this function in the browser, so it can't use anything from outside:
 * `page.addInitScript(pretendShell, { versionCode: 3 })`.
 */
export function pretendShell({ versionName = '1.0.0', versionCode = 1, position }: ShellOptions = {}) {
  const inStore = (key: string) => `pretended-shell:${key}`
  const agent = `${navigator.userAgent} VantairApp/${versionName}`
  Object.defineProperty(navigator, 'userAgent', { value: agent, configurable: true })
  Object.assign(window, {
    __APP_VERSION_NAME__: versionName,
    __APP_VERSION_CODE__: versionCode,
    VantairApp: {
      dbQuery: (key: string) => localStorage.getItem(inStore(key)),
      dbUpsert: (key: string, text: string) => localStorage.setItem(inStore(key), text),
      getLocation: () => JSON.stringify(position ?? { lng: 0, lat: 0 }),
    },
  })
  return () => {
    Reflect.deleteProperty(navigator, 'userAgent')
    for (const name of ['VantairApp', '__APP_VERSION_NAME__', '__APP_VERSION_CODE__'])
      Reflect.deleteProperty(window, name)
  }
}

/** `APP_SHELL=1 npm run dev` opens every page as if the native app hosted it. */
export const shellInBrowser = (): Plugin => ({
  name: 'shell-in-browser',
  apply: (_config, { command }) => command === 'serve' && !!process.env.APP_SHELL,
  transformIndexHtml: {
    order: 'pre',
    handler: () => [
      { tag: 'script', attrs: { type: 'module', src: '/testing/shellPage.ts' }, injectTo: 'head-prepend' },
    ],
  },
})
