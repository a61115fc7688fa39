/*
 * Serves the list of facilities to guests and lets the office maintain them. Visitors get all
 * matches at once, nearest first; two facilities without a distance subtract to NaN, which the
 * sort turns into a tie.
 */
import type { ParkingSpotsUpdate, ServiceFacilityWrite } from '../../../src/core/records/ec/facilities'
import { allow, guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { oneOf, optional, withMessage, text, integer, yuan, type Fields } from '../../core/input'
import { addTo, changeIn, pageOf, removeFrom } from '../../core/lists'
import { facilities, knownTypes, visitorView } from './facilityBook'

/**
 * A count that is left out becomes null, which is different from 0 free spaces.
 */
const spaces: Fields<ParkingSpotsUpdate> = {
  totalSpots: optional(integer(), null),
  availableSpots: optional(integer(), null),
}

/**
 * A missing price is stored as null and shows no fee, whereas 0 is shown as free.
 */
const facility: Fields<ServiceFacilityWrite> = {
  name: withMessage('请输入设施名称', text(60)),
  facilityType: withMessage('请选择设施类型', oneOf(knownTypes)),
  address: optional(text(200)),
  phone: optional(text(40)),
  distanceM: optional(integer(), null),
  priceYuan: optional(yuan, null),
  ...spaces,
}

/** The nearest first, those without a distance last. */
const forVisitors = ({ scope, query }: Call) =>
  facilities(scope)
    .all()
    .map(visitorView)
    .filter(({ facilityType }) => !query.facilityType || facilityType === query.facilityType)
    .sort((a, b) => (a.distanceMeters ?? Infinity) - (b.distanceMeters ?? Infinity) || 0)

/**
 * The visitors' filter compares the visitor app's types, such as PARKING, because it runs on the
 * finished view; the office's filter uses stored ones, such as parking.
 */
export const facilityArea: Area = {
  'GET /api/v1/ec/facility/list': guests(forVisitors),
  ...allow('ec:facility:manage', {
    'GET /api/v1/ec/facility/admin/list': pageOf(facilities, {
      search: ['name'],
      filterBy: ['facilityType'],
    }),
    'POST /api/v1/ec/facility': addTo(facilities, facility),
    'PUT /api/v1/ec/facility/{id}': changeIn(facilities, facility),
    'PUT /api/v1/ec/facility/{id}/parking': changeIn(facilities, spaces),
    'DELETE /api/v1/ec/facility/{id}': removeFrom(facilities),
  }),
}
