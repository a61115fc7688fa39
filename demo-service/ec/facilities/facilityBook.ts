/*
 * Holds the facilities and translates them for the visitor app, which uses other field names and
 * type codes than the office. Records keep the office's form; visitorView converts them on each
 * read and works out how crowded a car park is, so a change to the free spaces shows at once.
 */
import { fromTable } from '../../../src/core/records/common'
import {
  FACILITY_TYPES,
  VISITOR_FACILITY_TYPES,
  type ServiceFacility,
  type VisitorFacility,
} from '../../../src/core/records/ec/facilities'
import { records } from '../../core/world'

/** Adds the fields that the office's form doesn't have. */
export interface Facility extends ServiceFacility {
  openTime?: string
  /** "拥挤", "一般" or "畅通". For a car park it is derived from the free spaces. */
  queueStatus?: string
}

/** The visitor app's type for each type of the office. The office's form doesn't offer the last two yet. */
const VISITOR_TYPES: Record<string, string> = {
  parking: 'PARKING',
  toilet: 'TOILET',
  dining: 'DINING',
  shop: 'SHOP',
  medical: 'CLINIC',
  rest: 'REST',
  information: 'INFO',
  nursing: 'NURSING',
  charge: 'CHARGE',
}

/**
 * The office's form is checked against these keys, so a type added to the table is accepted there
 * too.
 */
export const knownTypes = Object.keys(VISITOR_TYPES)

type Line = [name: string, facilityType: string, address: string, distanceM: number, more?: Partial<Facility>]

/**
 * The order is total, free, price; a price of 0 means free parking.
 */
const spaces = (totalSpots: number, availableSpots: number, priceYuan: number) => ({
  totalSpots,
  availableSpots,
  priceYuan,
})

/* prettier-ignore */
const LINES: Line[] = [
  ['东大门停车场', 'parking', '浙江宁波市澄湾镇望海路 1 号', 120, { openTime: '06:00-21:00', phone: '0574-8120010', ...spaces(420, 63, 10) }],
  ['西停车场', 'parking', '西出口旁', 860, { openTime: '06:00-20:00', phone: '0574-8120011', ...spaces(180, 122, 5) }],
  ['码头生态停车场', 'parking', '码头入口对面', 1450, { openTime: '全天', ...spaces(90, 38, 0) }],
  ['东大门卫生间', 'toilet', '游客中心北侧', 80, { openTime: '全天', queueStatus: '拥挤' }],
  ['潮音洞卫生间', 'toilet', '潮音洞出口 30 米', 940, { openTime: '07:30-18:30', queueStatus: '畅通' }],
  ['游客中心医务室', 'medical', '游客中心一层', 60, { openTime: '08:00-18:00', phone: '0574-8120120' }],
  ['游客中心母婴室', 'nursing', '游客中心一层，服务台右侧', 65, { openTime: '08:00-18:00' }],
  ['西停车场充电桩', 'charge', '西停车场 C 区，快充 8 个', 880, { openTime: '全天', phone: '0574-8120012', queueStatus: '一般' }],
  ['千层岩崖休息亭', 'rest', '千层岩崖观景台下方', 610],
  ['游客中心咨询台', 'information', '游客中心大厅', 0, { openTime: '08:00-18:00', phone: '0574-8120000' }],
  ['望潮食堂', 'dining', '码头街 3 号', 1320, { openTime: '10:30-19:30', phone: '0574-8120033', queueStatus: '一般' }],
  ['地质博物馆商店', 'shop', '地质博物馆出口', 720, { openTime: '09:00-17:30' }],
]

/**
 * Where a line has no extras, spreading undefined adds nothing.
 */
export const facilities = records<Facility>(
  'id',
  () =>
    LINES.map(([name, facilityType, address, distanceM, more]) => ({
      name,
      facilityType,
      address,
      distanceM,
      ...more,
    })),
  '设施不存在或已删除',
)

function crowdOf({ totalSpots, availableSpots }: Facility): string | undefined {
  // Without a total there is no share to work out, and a total of 0 would divide by zero. 0 free
  // spaces is a valid number and goes on to give 拥挤.
  if (!totalSpots || typeof availableSpots !== 'number') return undefined
  // 63 of 420 is 0.15, so 拥挤; 38 of 90 is about 0.42, so 一般; 122 of 180 is about 0.68, so 充足.
  // Exactly 0.2 already counts as 一般 and exactly 0.5 as 充足.
  const free = availableSpots / totalSpots
  if (free < 0.2) return '拥挤'
  return free < 0.5 ? '一般' : '充足'
}

/** A facility with the field names of the visitor app. */
export function visitorView(facility: Facility): VisitorFacility {
  const { facilityType, priceYuan } = facility
  // A type missing from the table is passed on unchanged, and serves as its own description if no
  // table has one.
  const type = fromTable(VISITOR_TYPES, facilityType) ?? facilityType
  const freeText = priceYuan === 0 ? '免费' : undefined
  // For other types this is false, and spreading false adds no fields. A price of 10 gives "10
  // 元/次"; 0 and null are both falsy and fall to freeText, which tells them apart.
  const parking = facilityType === 'parking' && {
    parkingTotal: facility.totalSpots,
    parkingLeft: facility.availableSpots,
    feeStandard: priceYuan ? `${priceYuan} 元/次` : freeText,
  }
  // A car park's queueStatus comes from its spaces alone, so a stored value is ignored and unknown
  // counts leave it undefined.
  return {
    facilityId: facility.id,
    facilityName: facility.name,
    facilityType: type,
    facilityTypeDesc:
      fromTable(VISITOR_FACILITY_TYPES, type) ?? fromTable(FACILITY_TYPES, facilityType) ?? type,
    address: facility.address,
    openTime: facility.openTime,
    contactPhone: facility.phone,
    queueStatus: parking ? crowdOf(facility) : facility.queueStatus,
    distanceMeters: facility.distanceM,
    ...parking,
  }
}
