import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** Types in the office. */
export const FACILITY_TYPES = {
  parking: '停车场',
  toilet: '卫生间',
  dining: '餐饮',
  shop: '商店',
  medical: '医务室',
  rest: '休息区',
  information: '咨询台',
} as const

/** Types in the visitors' filter. Restaurants and shops only appear in the unfiltered list. */
export const VISITOR_FACILITY_TYPES = {
  TOILET: '厕所',
  PARKING: '停车场',
  CLINIC: '医务室',
  NURSING: '母婴室',
  CHARGE: '充电桩',
  REST: '休息区',
  INFO: '咨询点',
} as const

export interface ParkingSpotsUpdate {
  totalSpots?: number | null
  availableSpots?: number | null
}

export interface ServiceFacilityWrite extends ParkingSpotsUpdate {
  name: string
  /** A code of `FACILITY_TYPES`, or another one. */
  facilityType: string
  address?: string
  phone?: string
  /** In metres. */
  distanceM?: number | null
  /** Parking fee. */
  priceYuan?: Yuan | null
}

/** A facility as the office edits it. */
export interface ServiceFacility extends ServiceFacilityWrite {
  id: Id
}

/** A facility as visitors see it. */
export interface VisitorFacility {
  facilityId: Id
  facilityName: string
  /** A code of `VISITOR_FACILITY_TYPES`, or another one. */
  facilityType: string
  facilityTypeDesc: string
  address?: string
  openTime?: string
  contactPhone?: string
  feeStandard?: string
  /** How busy it is, like "拥挤" or "一般". */
  queueStatus?: string
  parkingTotal?: number | null
  parkingLeft?: number | null
  distanceMeters?: number | null
}
