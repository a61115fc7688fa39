import { inConsole, page } from '@/core/routes'

/** Made for phones, so it has no frame with a menu. */
export const routes = [
  inConsole(
    'repair',
    page('/repair', 'repair', '设备检修', () => import('./repair/Repair.vue')),
  ),
]
