import type { TimeslotBatchRequest } from '../../../src/core/records/ec/appointments'
import { clockOf, minutesOf } from '../../core/days'
import { refuse } from '../../core/refusal'
import type { Timeslot } from './appointmentBook'

type Span = Pick<Timeslot, 'startTime' | 'endTime'>

/** Cuts a span into slots; a rest that is too short for one stays free. */
export function cutIntoSlots(
  { startTime, endTime, interval }: Pick<TimeslotBatchRequest, 'startTime' | 'endTime' | 'interval'>,
  existing: Timeslot[],
): Span[] {
  const [first, last] = [minutesOf(startTime), minutesOf(endTime)]
  if (last <= first) refuse('结束时间须晚于开始时间')
  if (last - first < interval) refuse(`${startTime} - ${endTime} 不足一个 ${interval} 分钟的时段`)
  const slots: Span[] = []
  for (let start = first; start + interval <= last; start += interval) {
    slots.push({ startTime: clockOf(start), endTime: clockOf(start + interval) })
  }
  const taken = existing.find((slot) => slots.some((one) => overlap(one, slot)))
  if (taken) refuse(`与已有时段 ${taken.startTime} - ${taken.endTime} 重叠`)
  return slots
}

const overlap = (a: Span, b: Span) => a.startTime < b.endTime && b.startTime < a.endTime
