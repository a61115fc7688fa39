import { page } from '@/core/routes'

export const routes = [
  page(
    'dashboard',
    'admin-dashboard',
    '首页看板',
    () => import('./admin-dashboard/Dashboard.vue'),
    'menu:dashboard',
  ),
  page('agency', 'admin-agency', '旅行社管理', () => import('./admin-agency/Agencies.vue'), 'menu:agency'),
  page('ota', 'admin-ota', 'OTA 渠道配置', () => import('./admin-ota/OtaChannels.vue'), 'menu:ota'),
  page(
    'team-review',
    'admin-team-review',
    '团队票审核',
    () => import('./admin-team-review/TeamReview.vue'),
    'menu:team:review',
  ),
  page('report', 'admin-report', '报表管理', () => import('./admin-report/Reports.vue'), 'menu:report'),
  page(
    'sentiment',
    'admin-sentiment',
    '舆情研判',
    () => import('./admin-sentiment/Sentiment.vue'),
    'menu:sentiment',
  ),
]
