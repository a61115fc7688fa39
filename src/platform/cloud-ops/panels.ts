import { defineAsyncComponent, type Component } from 'vue'
import type { OpsModuleKey } from '@/core/operations/opsModules'
import { soon } from '@/core/routes'

const panel = (load: Parameters<typeof defineAsyncComponent>[0]): Component => defineAsyncComponent(load)

/**
 * What stands behind each tab. A panel is mounted without inputs when its tab opens, loads its own data, and lives
 * until the tab is closed. It may offer `refresh`, made with `refreshing` of `panel.ts`. Its dialogs stand
 * in its own template, or they would be behind the operations centre when that is in full screen.
 */
export const opsPanels: Record<OpsModuleKey, Component> = {
  dashboard: panel(soon as never),
  onboard: panel(soon as never),
  assign: panel(soon as never),
  ota: panel(soon as never),
  contract: panel(() => import('./contract/ContractCenter.vue')),
  admin: panel(soon as never),
  comfort: panel(soon as never),
  trip: panel(soon as never),
  llm: panel(soon as never),
  edge: panel(soon as never),
}
