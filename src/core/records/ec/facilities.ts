import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** What the office tells apart. */
export const FACILITY_TYPES = {
  parking: '停车场',
  toilet: '卫生间',
  dining: '餐饮',
  shop: '商店',
  medical: '医务室',
  rest: '休息区',
  information: '咨询台',
} as const

/** What visitors look for; they meet dining and shops only in the list of all. */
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
  /** A code of `FACILITY_TYPES`, or one that only the service knows. */
  facilityType: string
  address?: string
  phone?: string
  distanceM?: number | null
  /** What parking costs. */
  priceYuan?: Yuan | null
}

/** A facility as the office keeps it. */
export interface ServiceFacility extends ServiceFacilityWrite {
  id: Id
}

/** The same facility as visitors read it. */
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
  /** How full it is, in a word. */
  queueStatus?: string
  parkingTotal?: number | null
  parkingLeft?: number | null
  distanceMeters?: number | null
}
