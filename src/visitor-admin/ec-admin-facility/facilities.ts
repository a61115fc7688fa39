/*
 * Describes service facilities to the shared catalogue: how a record becomes form values, how
 * these become the data to write, and which API calls load and change records. A record passes
 * through `formOf` into the form and through `writeOf` back to the service. The two helpers at the
 * end judge a facility by its type and free spaces.
 */
import { ecFacilityApi } from '@/core/api/ec/facilities'
import { pageRows } from '@/core/lib/paging'
import { withoutEmptyFields } from '@/core/lib/query'
import type { ServiceFacility, ServiceFacilityWrite } from '@/core/records/ec/facilities'
import type { Catalogue } from '../shared/catalogue'

/**
 * Missing numbers become null, not 0, so that an unknown price stays distinct from a free one.
 * Without a facility this is the form for a new one.
 */
const formOf = (facility?: ServiceFacility) => ({
  name: facility?.name ?? '',
  facilityType: facility?.facilityType ?? '',
  address: facility?.address ?? '',
  phone: facility?.phone ?? '',
  distanceM: facility?.distanceM ?? null,
  totalSpots: facility?.totalSpots ?? null,
  availableSpots: facility?.availableSpots ?? null,
  priceYuan: facility?.priceYuan ?? null,
})

type FacilityForm = ReturnType<typeof formOf>

/** Empty texts are left out; empty numbers are sent as null. */
const writeOf = ({ address, phone, ...form }: FacilityForm): ServiceFacilityWrite => ({
  ...form,
  name: form.name.trim(),
  ...withoutEmptyFields({ address, phone }),
})

/** Adds the missing `total`: some services return an array, or a page without it. */
async function page(query: Parameters<typeof ecFacilityApi.adminList>[0]) {
  const reply = await ecFacilityApi.adminList(query)
  const list = pageRows(reply)
  const total = Array.isArray(reply) ? undefined : reply?.total
  // A total of 0 is replaced as well. An array of 12 rows gives 12, the count of the rows in this
  // reply.
  return { list, total: total || list.length }
}

export const facilities: Catalogue<ServiceFacility, FacilityForm, ServiceFacilityWrite> = {
  recordName: '设施',
  idOf: ({ id }) => id,
  formOf,
  writeOf,
  page,
  create: ecFacilityApi.create,
  update: ecFacilityApi.update,
  remove: ecFacilityApi.remove,
}

export const isParking = ({ facilityType }: Pick<ServiceFacility, 'facilityType'>): boolean =>
  facilityType === 'parking'

/** Whether less than a fifth of the spaces are free. */
export const isNearlyFull = ({ totalSpots, availableSpots }: ServiceFacility): boolean =>
  !!totalSpots && typeof availableSpots === 'number' && availableSpots / totalSpots < 0.2
