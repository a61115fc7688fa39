import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'

/*
 * Groups of modules that the build puts into one file each. By default, it makes a small file of each module that two
 * pages share: about sixty for one page. Element Plus is split by what pages need at the same time: login forms,
 * popups, tables. The dependencies of a group are added to it, unless a group with a higher priority has them. So the
 * files never import each other in a circle.
 */
const components = (names: string) =>
  new RegExp(`element-plus/(es/components|theme-chalk)/(el-)?(${names})(/|\\.css)`)

const FORMS = components('base|button|checkbox|config-provider|icon|input|message')
const POPUPS = components(
  'dialog|loading|message-box|notification|option|option-group|overlay|popper|scrollbar|select|tag|tooltip',
)
const TABLES = components('pagination|table|table-column')

export const chunkGroups = {
  groups: [
    { name: 'vue', test: /node_modules\/(@vue|vue|vue-router|pinia)\//, priority: 4 },
    { name: 'element-forms', test: FORMS, priority: 3 },
    // Date pickers also need some of the small functions that tables use.
    { name: 'element-popups', test: (id: string) => POPUPS.test(id) || /lodash-es/.test(id), priority: 2 },
    { name: 'element-tables', test: TABLES, priority: 1 },
    // Modules that every page needs: one file instead of ten.
    {
      name: 'basics',
      test: /core\/(http\/(?!upload)|lib\/(storage|link|money|motion|paging)|records\/common|use\/(busy|clickGuard|failure|interval|load|settings)|settings)/,
    },
    // The visitors' home page needs all of these icons. The consoles need some, and would get a small file for each.
    { name: 'visitor-icons', test: /core\/visitorApp\/(Drawing|colours|frameIcons|moduleIcons)/ },
    // API calls of the visitors' home page: two requests fewer on a phone.
    { name: 'products', test: /core\/api\/ec\/(appearance|products)|visitor\/shared\/yuan/ },
  ],
}

const ICONS = '@element-plus/icons-vue'

const importerId = (importer: string) => createHash('md5').update(importer).digest('hex').slice(0, 8)

/**
 * The icon set is one module, so every page would load the icons of all pages. Here each importing file gets its own
 * copy, in which the build keeps only the icons that this file uses.
 */
export const iconsByUse = (): Plugin => ({
  name: 'icons-by-use',
  apply: 'build',
  enforce: 'pre',
  async resolveId(source, importer, options) {
    if (source !== ICONS || !importer) return null
    const resolved = await this.resolve(source, importer, { ...options, skipSelf: true })
    return resolved && { ...resolved, id: `${resolved.id}?for=${importerId(importer)}` }
  },
})
