/*
 * Lists admin pages with their path, title and menu key. Each component is behind a dynamic
 * import, so its code is loaded only when that function is called.
 */
import { pagesOf } from '@/core/routes'

const page = pagesOf('admin')

export const routes = [
  page('dashboard', '首页看板', () => import('./admin-dashboard/Dashboard.vue'), 'menu:dashboard'),
  page('agency', '旅行社管理', () => import('./admin-agency/Agencies.vue'), 'menu:agency'),
  page('ota', 'OTA 渠道配置', () => import('./admin-ota/OtaChannels.vue'), 'menu:ota'),
  page('team-review', '团队票审核', () => import('./admin-team-review/TeamReview.vue'), 'menu:team:review'),
  page('report', '报表管理', () => import('./admin-report/Reports.vue'), 'menu:report'),
  page('sentiment', '舆情研判', () => import('./admin-sentiment/Sentiment.vue'), 'menu:sentiment'),
]
