/*
 * Gives platform administrators the platform's sums and its edge nodes, both computed from the
 * scope of the call.
 */
import { allow, type Area } from '../core/access'
import { edgeNodes } from './edgeNodes'
import { platformSums } from './platformSums'

export const dashboardArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/cloud/center/dashboard': ({ scope }) => platformSums(scope),
  'GET /api/v1/cloud/edge/nodes': ({ scope }) => edgeNodes(scope),
})
