import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'

/*
 * How the control kit is cut. Left alone, the build makes a small file of every control that two
 * screens share, some sixty for one page. These groups are what pages need at once: what pops up, and
 * what a table brings.
 */
const controls = (names: string) =>
  new RegExp(`element-plus/(es/components|theme-chalk)/(el-)?(${names})(/|\\.css)`)

const POPUPS = controls(
  'dialog|focus-trap|loading|message-box|notification|option|option-group|overlay|popper|progress|scrollbar|select|select-v2|slot|tag|tooltip',
)
const TABLES = controls('pagination|table|table-column')

/*
 * Helpers that need one of the groups and are needed by it. In a file of their own they would import
 * each other in a circle, and a page that enters it at the wrong end fails to load: `npm run weigh`
 * looks for such circles.
 */
const POPUP_HELPERS =
  /@popperjs|@floating-ui|icons-vue.*\?for=popups|element-plus\/es\/(directives\/trap-focus|hooks\/use-popper|utils\/vue\/validator)\b/
const TABLE_HELPERS = /normalize-wheel|icons-vue.*\?for=tables|element-plus\/es\/directives\/mousewheel\b/

export const kitChunks = {
  groups: [
    { name: 'vue', test: /node_modules\/(@vue|vue|vue-router|pinia)\//, priority: 3 },
    {
      name: 'kit-popups',
      test: (id: string) => POPUPS.test(id) || POPUP_HELPERS.test(id),
      priority: 2,
    },
    {
      name: 'kit-tables',
      test: (id: string) => TABLES.test(id) || TABLE_HELPERS.test(id),
      priority: 1,
    },
  ],
  includeDependenciesRecursively: false,
}

const ICONS = '@element-plus/icons-vue'

function userOf(importer: string): string {
  if (POPUPS.test(importer)) return 'popups'
  if (TABLES.test(importer)) return 'tables'
  return createHash('md5').update(importer).digest('hex').slice(0, 8)
}

/**
 * The icon set is one module, so every page would load the icons of all pages. Here each importing
 * file gets a copy of its own, of which the build keeps the icons that this file names.
 */
export const iconsByUse = (): Plugin => ({
  name: 'icons-by-use',
  apply: 'build',
  enforce: 'pre',
  async resolveId(source, importer, options) {
    if (source !== ICONS || !importer) return null
    const resolved = await this.resolve(source, importer, { ...options, skipSelf: true })
    return resolved && { ...resolved, id: `${resolved.id}?for=${userOf(importer)}` }
  },
})
