/*
 * Builds the `admin` route for offline handhelds, importing its component on demand.
 */
import { pagesOf } from '@/core/routes'

const page = pagesOf('admin')

export const routes = [
  page(
    'device-offline',
    '手持机离线',
    () => import('./admin-device-offline/DeviceOffline.vue'),
    'menu:device:offline',
  ),
]
