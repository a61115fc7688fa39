import { allow, type Area } from '../../core/access'
import { asAdded, listOf } from '../../core/kept'
import { plans } from './packageBook'

export const packageArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/ec/package/plan/list': listOf(plans, { order: asAdded }),
})
