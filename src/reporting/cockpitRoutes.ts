import { inConsole, page } from '@/core/routes'

/** The leaders' dashboard for a wall screen. */
export const routes = [
  inConsole(
    'cockpit',
    page('/cockpit', 'cockpit', '领导驾驶舱', () => import('./cockpit/Cockpit.vue')),
  ),
]
