import { page } from '@/core/routes'

export const routes = [
  page(
    'device-offline',
    'admin-device-offline',
    '手持机离线',
    () => import('./admin-device-offline/DeviceOffline.vue'),
    'menu:device:offline',
  ),
]
