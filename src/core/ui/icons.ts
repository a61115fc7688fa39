import { defineAsyncComponent, markRaw, type Component } from 'vue'

const known: Record<string, Component> = {}

/** A page names here the icons that its data mentions; they then come with the page itself. */
export function offerIcons(icons: Record<string, Component>): void {
  for (const [name, icon] of Object.entries(icons)) known[name] = markRaw(icon)
}

/** Any icon of the set by its name. One that no page has offered is fetched with the whole set. */
export const iconNamed = (name: string): Component =>
  (known[name] ??= markRaw(
    defineAsyncComponent(async () => {
      const { allIcons } = await import('./allIcons')
      return allIcons[name] ?? allIcons.Menu!
    }),
  ))
