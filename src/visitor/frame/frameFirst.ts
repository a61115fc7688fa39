import { h, type Component } from 'vue'
import { lazy } from '@/core/lib/lazy'
import { PANEL_ID } from '@/visitor/ui/panel'

/**
 * Loads a page that visitors mostly open from outside. If the client starts with it, the frame is shown while the
 * page loads. Inside the app, the current page stays until the next one has loaded, as the router always does.
 */
export const frameFirst = (load: () => Promise<{ default: Component }>) => async () => {
  const loading = load()
  if (document.getElementById(PANEL_ID)) return loading
  const Page = lazy(() => loading)
  // Wrapped, because the router warns about async components in routes.
  return { default: { render: () => h(Page) } }
}
