import { defineAsyncComponent, markRaw, type Component } from 'vue'

const loadedIcons: Record<string, Component> = {}

/** Registers icons whose names are in a page's data, such as its menu. So they are loaded together with the page. */
export function registerIcons(icons: Record<string, Component>): void {
  for (const [name, icon] of Object.entries(icons)) loadedIcons[name] = markRaw(icon)
}

/** Returns an icon by its name. If no page has registered it, all icons are loaded. An unknown name gets `Menu`. */
export const iconNamed = (name: string): Component =>
  (loadedIcons[name] ??= markRaw(
    defineAsyncComponent(async () => {
      const { allIcons } = await import('./allIcons')
      return allIcons[name] ?? allIcons.Menu!
    }),
  ))
