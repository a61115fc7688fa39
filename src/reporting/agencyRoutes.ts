import { page, soon } from '@/core/routes'

export const routes = [page('team', 'agency-team', '团队票预约', soon, 'menu:team:book')]
