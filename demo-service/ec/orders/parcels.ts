/* Parcels. Their progress is simulated: it follows from the time of shipping. */
import { formatDateTime } from '../../../src/core/lib/dates'
import type { CourierCompany, ShippingTrace } from '../../../src/core/records/ec/orders'

export interface Receiver {
  name: string
  phone: string
  address: string
}

/**
 * `time` is the moment of shipping in milliseconds. No progress is stored, so a parcel never has
 * to be updated on its way.
 */
export interface Parcel {
  company: string
  trackingNo: string
  receiver?: Receiver
  time: number
}

/**
 * `Required` demands a phone for each courier, so one without a number has an empty text.
 */
export const COURIERS: readonly Required<CourierCompany>[] = [
  { code: 'HAXING', name: '海星速运', phone: '400-800-1101' },
  { code: 'LUDAO', name: '鹭岛快递', phone: '400-800-1102' },
  { code: 'YUNFAN', name: '云帆物流', phone: '400-800-1103' },
  { code: 'PARK', name: '景区自送', phone: '' },
]

const HOUR_MS = 3600_000

/**
 * Hours count from shipping and must rise, because the last entry is taken as the arrival.
 */
const STEPS = [
  { hours: 0, status: '已揽收', desc: '包裹已由商家交给快递员' },
  { hours: 6, status: '运输中', desc: '已离开澄湾转运中心' },
  { hours: 25, status: '运输中', desc: '已到达目的地城市' },
  { hours: 30, status: '派送中', desc: '快递员正在派送，请保持电话畅通' },
  { hours: 34, status: '已签收', desc: '包裹已送达收货地址' },
]

/**
 * With 34 hours for the last step, a parcel sent at 09:00 arrives at 19:00 the next day.
 */
const arrivalOf = ({ time }: Parcel): number => time + STEPS.at(-1)!.hours * HOUR_MS

/**
 * The exact moment of arrival counts, as it does in the tracking, so both change together.
 */
export const hasArrived = (parcel: Parcel, now: number): boolean => arrivalOf(parcel) <= now

/** Tracking of all parcels of an order, the latest event first. Several merchants may have sent one. */
export function traceOf(orderNo: string, parcels: Parcel[], now: number): ShippingTrace {
  // After 26 hours three of the five events have happened. With several parcels, the tracking
  // number tells whose event it is.
  const traces = parcels
    .flatMap(({ time, trackingNo }) =>
      STEPS.map(({ hours, status, desc }) => ({
        at: time + hours * HOUR_MS,
        status,
        desc: parcels.length > 1 ? `${desc}（${trackingNo}）` : desc,
      })),
    )
    .filter(({ at }) => at <= now)
    .sort((a, b) => b.at - a.at)
    .map(({ at, ...point }) => ({ ...point, time: formatDateTime(at), timeText: formatDateTime(at) }))
  // The newest event of any parcel gives the status. Without events it stays undefined.
  return { orderNo, ...labelsOf(parcels), statusDesc: traces[0]?.status, traces }
}

/** Courier and tracking numbers, as an order shows them. */
export const labelsOf = (parcels: Parcel[]) => ({
  companyName: [...new Set(parcels.map(({ company }) => company))].join('、'),
  trackingNo: parcels.map(({ trackingNo }) => trackingNo).join('、'),
})
