import { page, soon } from '@/core/routes'

export const routes = [
  page('device-offline', 'admin-device-offline', '手持机离线', soon, 'menu:device:offline'),
]
