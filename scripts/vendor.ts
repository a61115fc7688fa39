import { copyFileSync, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

/** The spreadsheet library. The few pages that need it load it as a separate script. */
const SCRIPT = 'node_modules/@e965/xlsx/dist/xlsx.full.min.js'

export const vendorScripts = (): Plugin => ({
  name: 'vendor-scripts',
  configResolved({ root, publicDir }) {
    mkdirSync(join(publicDir, 'vendor'), { recursive: true })
    copyFileSync(join(root, SCRIPT), join(publicDir, 'vendor/xlsx.full.min.js'))
  },
})
