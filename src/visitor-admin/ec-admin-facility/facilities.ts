import { ecFacilityApi } from '@/core/api/ec/facilities'
import { pageRows } from '@/core/lib/paging'
import { filled } from '@/core/lib/query'
import type { ServiceFacility, ServiceFacilityWrite } from '@/core/records/ec/facilities'
import type { Catalogue } from '../shared/catalogue'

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

/** Texts that are empty are left out; a figure without a value says so. */
const writeOf = ({ address, phone, ...form }: FacilityForm): ServiceFacilityWrite => ({
  ...form,
  name: form.name.trim(),
  ...filled({ address, phone }),
})

/** Some services answer a bare list, or a page that doesn't count its rows. */
async function page(query: Parameters<typeof ecFacilityApi.adminList>[0]) {
  const reply = await ecFacilityApi.adminList(query)
  const list = pageRows(reply)
  return { list, total: (!Array.isArray(reply) && reply?.total) || list.length }
}

export const facilities: Catalogue<ServiceFacility, FacilityForm, ServiceFacilityWrite> = {
  kind: '设施',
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

/** Less than a fifth of the spaces is free. */
export const isNearlyFull = ({ totalSpots, availableSpots }: ServiceFacility): boolean =>
  !!totalSpots && typeof availableSpots === 'number' && availableSpots / totalSpots < 0.2
