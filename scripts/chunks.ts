import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'

/*
 * How the control kit is cut. Left alone, the build makes a small file of every control that two
 * screens share, some sixty for one page. These groups are what pages need at once: a login form, what
 * pops up, and what a table brings. Each takes along what it stands on, unless an earlier one has it:
 * so a file only ever imports earlier ones, never in a circle.
 */
const controls = (names: string) =>
  new RegExp(`element-plus/(es/components|theme-chalk)/(el-)?(${names})(/|\\.css)`)

const FORMS = controls('base|button|checkbox|config-provider|icon|input|message')
const POPUPS = controls(
  'dialog|loading|message-box|notification|option|option-group|overlay|popper|scrollbar|select|tag|tooltip',
)
const TABLES = controls('pagination|table|table-column')

export const kitChunks = {
  groups: [
    { name: 'vue', test: /node_modules\/(@vue|vue|vue-router|pinia)\//, priority: 4 },
    { name: 'kit-forms', test: FORMS, priority: 3 },
    // Date pickers, too, need some of the small functions that tables stand on.
    { name: 'kit-popups', test: (id: string) => POPUPS.test(id) || /lodash-es/.test(id), priority: 2 },
    { name: 'kit-tables', test: TABLES, priority: 1 },
    // What every page stands on, however small: one file in place of ten.
    {
      name: 'basics',
      test: /core\/(http\/(?!upload)|lib\/(storage|link|money|motion|paging)|records\/common|use\/(busy|failure|interval|load|press|settings)|settings)/,
    },
    // The visitors' first page needs all of them; the office shows some, and would leave a small file of each.
    { name: 'drawings', test: /core\/visitorApp\/(Drawing|colours|frameIcons|moduleIcons)/ },
    // Its calls for goods and looks: two requests fewer on a phone.
    { name: 'wares', test: /core\/api\/ec\/(appearance|products)|visitor\/shared\/yuan/ },
  ],
}

const ICONS = '@element-plus/icons-vue'

const userOf = (importer: string) => createHash('md5').update(importer).digest('hex').slice(0, 8)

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
