import type { ParkingSpotsUpdate, ServiceFacilityWrite } from '../../../src/core/records/ec/facilities'
import { allow, guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { oneOf, optional, saying, text, whole, yuan, type Fields } from '../../core/input'
import { addTo, changeIn, pageOf, removeFrom } from '../../core/kept'
import { facilities, knownTypes, visitorView } from './facilityBook'

const spaces: Fields<ParkingSpotsUpdate> = {
  totalSpots: optional(whole(), null),
  availableSpots: optional(whole(), null),
}

const facility: Fields<ServiceFacilityWrite> = {
  name: saying('请输入设施名称', text(60)),
  facilityType: saying('请选择设施类型', oneOf(knownTypes)),
  address: optional(text(200)),
  phone: optional(text(40)),
  distanceM: optional(whole(), null),
  priceYuan: optional(yuan, null),
  ...spaces,
}

/** The nearest first; where the distance isn't known, at the end. */
const forVisitors = ({ scope, query }: Call) =>
  facilities(scope)
    .all()
    .map(visitorView)
    .filter(({ facilityType }) => !query.facilityType || facilityType === query.facilityType)
    .sort((a, b) => (a.distanceMeters ?? Infinity) - (b.distanceMeters ?? Infinity) || 0)

export const facilityArea: Area = {
  'GET /api/v1/ec/facility/list': guests(forVisitors),
  ...allow('ec:facility:manage', {
    'GET /api/v1/ec/facility/admin/list': pageOf(facilities, { search: ['name'], same: ['facilityType'] }),
    'POST /api/v1/ec/facility': addTo(facilities, facility),
    'PUT /api/v1/ec/facility/{id}': changeIn(facilities, facility),
    'PUT /api/v1/ec/facility/{id}/parking': changeIn(facilities, spaces),
    'DELETE /api/v1/ec/facility/{id}': removeFrom(facilities),
  }),
}
