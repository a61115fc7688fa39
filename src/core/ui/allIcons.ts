// Imported from the bundled file. With the usual import, every page with a single icon would load all of them.
import * as icons from '@element-plus/icons-vue/dist/index.min.js'
import type { Component } from 'vue'

/** All icons of Element Plus. Menus also use the name `Mobile`, which the set doesn't have. */
export const allIcons: Record<string, Component> = {
  ...icons,
  Mobile: icons.Iphone,
}
