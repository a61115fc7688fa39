/*
 * Builds the one `agency` route, importing its component only on demand.
 */
import { pagesOf } from '@/core/routes'

const page = pagesOf('agency')

export const routes = [page('team', '团队票预约', () => import('./agency-team/Teams.vue'), 'menu:team:book')]
