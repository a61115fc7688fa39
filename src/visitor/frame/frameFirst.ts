import { h, type Component } from 'vue'
import { late } from '@/core/lib/late'
import { PANEL_ID } from '@/visitor/ui/panel'

/**
 * For the page that links from outside lead to: the frame shows while the page itself is still on its
 * way. Inside the app, the page before it stays until the next one is there.
 */
export const frameFirst = (load: () => Promise<{ default: Component }>) => async () => {
  const loading = load()
  if (document.getElementById(PANEL_ID)) return loading
  const Page = late(() => loading)
  // By itself, the router would take it for a mistake and warn each time.
  return { default: { render: () => h(Page) } }
}
