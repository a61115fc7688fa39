import { defineAsyncComponent, h, type AsyncComponentLoader, type Component } from 'vue'
import type { OpsModuleKey } from '@/core/operations/opsModules'
import LoadFailure from '@/core/ui/LoadFailure.vue'

/** Shown when the code of a panel can't be loaded. */
const Unreachable = () =>
  h(LoadFailure, {
    message: '栏目没有加载成功，可能是网络中断，或系统刚刚更新了版本',
    onRetry: () => location.reload(),
  })

const panel = (loader: AsyncComponentLoader): Component =>
  defineAsyncComponent({ loader, errorComponent: Unreachable })

/**
 * The component of each panel. It is mounted without props when its tab opens, loads its own data, and is unmounted
 * when the tab closes. It can expose `refresh`, made with `createRefresh`. Its dialogs must be in its own template:
 * elsewhere the operations centre would cover them in full screen.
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
