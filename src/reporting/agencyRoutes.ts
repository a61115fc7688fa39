import { page } from '@/core/routes'

export const routes = [
  page('team', 'agency-team', '团队票预约', () => import('./agency-team/Teams.vue'), 'menu:team:book'),
]
