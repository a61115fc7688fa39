/*
 * Lists the admin pages for the assistant, comfort model, trip planning and nearby shops. Each
 * view is behind a dynamic import, so it loads on demand.
 */
import { pagesOf } from '@/core/routes'

const page = pagesOf('ec-admin')

export const routes = [
  page('ai', 'AI 小助手', () => import('./ec-admin-ai/Assistant.vue'), 'ec:ai:manage'),
  page('comfort', '舒适度模型', () => import('./ec-admin-comfort/ComfortModel.vue'), 'ec:comfort:manage'),
  page('trip', '行程规划', () => import('./ec-admin-trip/TripModel.vue'), 'ec:trip:manage'),
  page('ai-nearby', 'AI周边商家库', () => import('./ec-admin-ai-nearby/AiNearby.vue'), 'menu:ec:ai:nearby'),
]
