import { inConsole, page } from '@/core/routes'

/** The maintainer's console fills the screen of a phone. */
export const routes = [
  inConsole(
    'repair',
    page('/repair', 'repair', '设备检修', () => import('./repair/Repair.vue')),
  ),
]
