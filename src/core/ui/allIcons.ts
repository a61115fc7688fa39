// The packed copy is a module of its own: through the usual one, every page with a single icon would load all.
import * as icons from '@element-plus/icons-vue/dist/index.min.js'
import type { Component } from 'vue'

/** The whole icon set, with a stand-in for the name that menus use and the set lacks. */
export const allIcons: Record<string, Component> = {
  ...icons,
  Mobile: icons.Iphone,
}
