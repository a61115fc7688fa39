import { POI_TYPES, type OfferedPoi } from '../../../src/core/records/ec/guide'
import { allow, guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { addTo, by, changeIn, filtered, pageOf, paged, recordOf, removeFrom } from '../../core/kept'
import { point } from './pointFields'
import { importPoints } from './pointImport'
import { points } from './pointBook'

const inOrder = by('sortOrder')

/** Only the editor asks for a page; a route may be laid out before its points are open to visitors. */
function offeredPoints(call: Call) {
  if ('page' in call.query && call.may('ec:guide:manage'))
    return paged(filtered(points(call).all(), call, { order: inOrder }), call)
  const open = points(call).where(({ status }) => status === 1)
  // The phone has names of its own for a point.
  const shown = open.sort(inOrder).map((poi): OfferedPoi => ({
    ...poi,
    ...{ poiId: poi.id, poiName: poi.name, poiType: POI_TYPES[poi.poiType] },
  }))
  return 'page' in call.query ? paged(shown, call) : shown
}

export const guideArea: Area = {
  ...guests({
    'GET /api/v1/ec/guide/poi/list': offeredPoints,
    'GET /api/v1/ec/guide/audio/support': () => ['mp3', 'wav'],
  }),
  ...allow('ec:guide:manage', {
    'GET /api/v1/ec/guide/poi/admin/list': pageOf(points, {
      search: ['name', 'address'],
      same: ['poiType'],
      order: inOrder,
    }),
    'GET /api/v1/ec/guide/poi/{id}': recordOf(points),
    'POST /api/v1/ec/guide/poi': addTo(points, point, { coverImage: '' }),
    'PUT /api/v1/ec/guide/poi/{id}': changeIn(points, point),
    'DELETE /api/v1/ec/guide/poi/{id}': removeFrom(points),
    'POST /api/v1/ec/guide/poi/import': importPoints,
  }),
}
