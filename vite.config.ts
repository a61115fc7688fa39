import { existsSync, readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { ElementPlusResolver } from 'unplugin-vue-components/resolvers'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { platformService } from './demo-service/vitePlugin.ts'
import { afterBuild } from './scripts/afterBuild.ts'
import { iconsByUse, chunkGroups } from './scripts/chunks.ts'
import { vendorScripts } from './scripts/vendor.ts'
import { shellInBrowser } from './testing/shell.ts'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

const ELEMENT_PLUS = 'element-plus/es/components'
const componentStyles = readdirSync(here(`./node_modules/${ELEMENT_PLUS}`))
  .map((name) => `${ELEMENT_PLUS}/${name}/style/css`)
  .filter((path) => existsSync(here(`./node_modules/${path}.mjs`)))

/** Our own versions of these Element Plus components. The files say what is different. */
const ownComponents: Record<string, { from: string }> = {
  ElAlert: { from: '@/core/ui/alert' },
  ElDatePicker: { from: '@/core/ui/datePicker' },
  ElTag: { from: '@/core/ui/tag' },
}

export default defineConfig({
  plugins: [
    iconsByUse(),
    vue(),
    // Each screen loads only the components that its template uses.
    components({
      dirs: [],
      dts: false,
      resolvers: [
        (name) => ownComponents[name],
        ElementPlusResolver({ importStyle: !process.env.VITEST && 'css' }),
      ],
    }),
    platformService(),
    vendorScripts(),
    afterBuild(),
    shellInBrowser(),
  ],
  resolve: {
    alias: {
      '@': here('./src'),
      '#demo': here('./demo-service'),
      '#testing': here('./testing'),
    },
  },
  // Several development servers can run at the same time if each has its own folder.
  cacheDir: process.env.VITE_CACHE_DIR,
  optimizeDeps: {
    // Prepares all components at the start. Otherwise the page would reload for each new one that it loads.
    include: [
      'element-plus',
      'element-plus/es',
      ...componentStyles,
      'element-plus/es/locale/lang/zh-cn.mjs',
      '@element-plus/icons-vue',
      'dayjs',
      'dayjs/locale/zh-cn',
    ],
  },
  server: { host: true, port: 5173 },
  preview: { host: true, port: 5173 },
  build: {
    // For the built-in browsers of the terminals, and visitors' old phones. Applies to CSS as well.
    target: ['chrome80', 'safari13.1', 'firefox78'],
    modulePreload: { polyfill: false }, // Browsers without modulepreload get a plain preload.
    chunkSizeWarningLimit: 1200,
    rolldownOptions: { output: { codeSplitting: chunkGroups } },
  },
  test: {
    // Test files of one worker share their imports, which saves two thirds of the time. Each has its own document.
    isolate: false,
    environment: 'happy-dom',
    env: { TZ: 'Asia/Shanghai' },
    include: ['{src,demo-service,testing}/**/*.test.ts'],
    setupFiles: ['./testing/setup.ts'],
    environmentOptions: {
      happyDOM: {
        settings: {
          // Without transitions: otherwise an old page would still be there beside the next one.
          device: { prefersReducedMotion: 'reduce' },
          // A click on a download must not leave the page: later tests need the document.
          navigation: { disableMainFrameNavigation: true, disableFallbackToSetURL: true },
        },
      },
    },
    // Element Plus can't use the Node build of its validator: every form rule would pass.
    alias: { 'async-validator': here('./node_modules/async-validator/dist-web/index.js') },
    // Bundles Element Plus into one file: its thousand modules would take seconds in every test file.
    deps: { optimizer: { client: { enabled: true, include: ['element-plus', 'element-plus/es'] } } },
    server: { deps: { inline: ['element-plus'] } },
    testTimeout: 180_000,
    // Caches compiled files on disk, for all test files and later runs.
    experimental: { fsModuleCache: true },
  },
})
