/*
 * Answers the calls for the points on the guide's map. Guests get the list of points and a fixed
 * list of audio formats; the admin list, single records, changes and the import need the right
 * ec:guide:manage. The handlers for points work on the same guidePoints records, so what the
 * office saves is what the next visitor's list is built from.
 */
import { POI_TYPES, type OfferedPoi } from '../../../src/core/records/ec/guide'
import { allow, guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { addTo, by, changeIn, filtered, pageOf, paged, recordOf, removeFrom } from '../../core/lists'
import { point } from './pointFields'
import { importPoints } from './pointImport'
import { guidePoints } from './pointBook'

const inOrder = by('sortOrder')

/** Only the route editor asks for a page. It also gets closed points: a route may be planned before they open. */
function offeredPoints(call: Call) {
  // A guest who sends page isn't refused: the call goes on to the open points below and gets those
  // in pages.
  if ('page' in call.query && call.hasRight('ec:guide:manage'))
    return paged(filtered(guidePoints(call).all(), call, { order: inOrder }), call)
  const open = guidePoints(call).where(({ status }) => status === 1)
  // The visitor app has other field names.
  const pointViews = open.sort(inOrder).map((poi): OfferedPoi => ({
    ...poi,
    poiId: poi.id,
    poiName: poi.name,
    poiType: POI_TYPES[poi.poiType],
  }))
  // Without page the caller gets the bare array of all open points.
  return 'page' in call.query ? paged(pointViews, call) : pointViews
}

export const guideArea: Area = {
  ...guests({
    'GET /api/v1/ec/guide/poi/list': offeredPoints,
    'GET /api/v1/ec/guide/audio/support': () => ['mp3', 'wav'],
  }),
  ...allow('ec:guide:manage', {
    'GET /api/v1/ec/guide/poi/admin/list': pageOf(guidePoints, {
      search: ['name', 'address'],
      filterBy: ['poiType'],
      order: inOrder,
    }),
    'GET /api/v1/ec/guide/poi/{id}': recordOf(guidePoints),
    'POST /api/v1/ec/guide/poi': addTo(guidePoints, point, { coverImage: '' }),
    'PUT /api/v1/ec/guide/poi/{id}': changeIn(guidePoints, point),
    'DELETE /api/v1/ec/guide/poi/{id}': removeFrom(guidePoints),
    'POST /api/v1/ec/guide/poi/import': importPoints,
  }),
}
