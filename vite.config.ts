import { existsSync, readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { ElementPlusResolver } from 'unplugin-vue-components/resolvers'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { platformService } from './demo-service/vitePlugin.ts'
import { afterBuild } from './scripts/afterBuild.ts'
import { iconsByUse, kitChunks } from './scripts/chunks.ts'
import { vendorScripts } from './scripts/vendor.ts'
import { shellInBrowser } from './testing/shell.ts'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

const KIT = 'element-plus/es/components'
const kitStyles = readdirSync(here(`./node_modules/${KIT}`))
  .map((name) => `${KIT}/${name}/style/css`)
  .filter((path) => existsSync(here(`./node_modules/${path}.mjs`)))

/** Made of the kit's, with less to draw or to say. */
const ownControls: Record<string, { from: string }> = {
  ElAlert: { from: '@/core/ui/alert' },
  ElDatePicker: { from: '@/core/ui/datePicker' },
  ElTag: { from: '@/core/ui/tag' },
}

export default defineConfig({
  plugins: [
    iconsByUse(),
    vue(),
    // Each screen brings only the controls that its template names.
    components({
      dirs: [],
      dts: false,
      resolvers: [
        (name) => ownControls[name],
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
  // Several development servers can run side by side when each has a folder of its own.
  cacheDir: process.env.VITE_CACHE_DIR,
  optimizeDeps: {
    // Named here, the controls are prepared once; found one by one, each would reload the page.
    include: [
      'element-plus',
      'element-plus/es',
      ...kitStyles,
      'element-plus/es/locale/lang/zh-cn.mjs',
      '@element-plus/icons-vue',
      'dayjs',
      'dayjs/locale/zh-cn',
    ],
  },
  server: { host: true, port: 5173 },
  preview: { host: true, port: 5173 },
  build: {
    // The terminals' embedded engines and visitors' old phones. Styles are lowered with the syntax.
    target: ['chrome80', 'safari13.1', 'firefox78'],
    modulePreload: { polyfill: false }, // Engines without it get a plain preload.
    chunkSizeWarningLimit: 1200,
    rolldownOptions: { output: { codeSplitting: kitChunks } },
  },
  test: {
    // Test files of one worker share what they import, which saves two thirds of the work. Each has a document of its own.
    isolate: false,
    environment: 'happy-dom',
    env: { TZ: 'Asia/Shanghai' },
    include: ['{src,demo-service,testing}/**/*.test.ts'],
    setupFiles: ['./testing/setup.ts'],
    environmentOptions: {
      happyDOM: {
        settings: {
          // No page takes its time to leave, beside the next one.
          device: { prefersReducedMotion: 'reduce' },
          // A click on a download would take the document away from the tests after it.
          navigation: { disableMainFrameNavigation: true, disableFallbackToSetURL: true },
        },
      },
    },
    // In its version for Node the control kit finds nothing to call, and every rule of a form would hold.
    alias: { 'async-validator': here('./node_modules/async-validator/dist-web/index.js') },
    // The control kit as one prepared file: its thousand modules would cost seconds in every test file.
    deps: { optimizer: { client: { enabled: true, include: ['element-plus', 'element-plus/es'] } } },
    server: { deps: { inline: ['element-plus'] } },
    testTimeout: 180_000,
    // A file is compiled once, not by every test file and run that needs it.
    experimental: { fsModuleCache: true },
  },
})
