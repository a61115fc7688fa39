import { defineAsyncComponent, h, type AsyncComponentLoader, type Component } from 'vue'
import type { OpsModuleKey } from '@/core/operations/opsModules'
import LoadFailure from '@/core/ui/LoadFailure.vue'

/** In place of a panel whose code can't be fetched. */
const Unreachable = () =>
  h(LoadFailure, {
    message: '栏目没有加载成功，可能是网络中断，或系统刚刚更新了版本',
    onRetry: () => location.reload(),
  })

const panel = (loader: AsyncComponentLoader): Component =>
  defineAsyncComponent({ loader, errorComponent: Unreachable })

/**
 * What stands behind each tab. A panel is mounted without inputs when its tab opens, loads its own data, and lives
 * until the tab is closed. It may offer `refresh`, made with `refreshing` of `panel.ts`. Its dialogs stand
 * in its own template, or they would be behind the operations centre when that is in full screen.
 */
export const opsPanels: Record<OpsModuleKey, Component> = {
  dashboard: panel(() => import('./dashboard/OpsDashboard.vue')),
  onboard: panel(() => import('./onboard/UserOnboard.vue')),
  assign: panel(() => import('./assign/AccountAssign.vue')),
  ota: panel(() => import('./ota/OtaUpgrade.vue')),
  contract: panel(() => import('./contract/ContractCenter.vue')),
  admin: panel(() => import('./admin/AdminCenter.vue')),
  comfort: panel(() => import('./comfort/ComfortGlobal.vue')),
  trip: panel(() => import('./trip/TripGlobal.vue')),
  llm: panel(() => import('./llm/LlmPlatform.vue')),
  edge: panel(() => import('./edge/EdgeNodes.vue')),
}
