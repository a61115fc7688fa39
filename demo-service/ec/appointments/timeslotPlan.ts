/*
 * Plans the slots of a period: checks its length, cuts it into equal spans and refuses the whole
 * batch if one overlaps an existing slot.
 */
import type { TimeslotBatchRequest } from '../../../src/core/records/ec/appointments'
import { clockOf, minutesOf } from '../../core/days'
import { refuse } from '../../core/refusal'
import type { Timeslot } from './appointmentBook'

type Span = Pick<Timeslot, 'startTime' | 'endTime'>

/** Cuts a period into slots. A remainder that is too short for a slot stays unused. */
export function cutIntoSlots(
  { startTime, endTime, interval }: Pick<TimeslotBatchRequest, 'startTime' | 'endTime' | 'interval'>,
  existing: Timeslot[],
): Span[] {
  const first = minutesOf(startTime)
  const last = minutesOf(endTime)
  if (last <= first) refuse('结束时间须晚于开始时间')
  if (last - first < interval) refuse(`${startTime} - ${endTime} 不足一个 ${interval} 分钟的时段`)
  const slots: Span[] = []
  // 09:00 - 10:40 with 30 minutes gives slots at 09:00, 09:30 and 10:00. The interval must be
  // above 0 for the loop to end.
  for (let start = first; start + interval <= last; start += interval) {
    slots.push({ startTime: clockOf(start), endTime: clockOf(start + interval) })
  }
  // Dates aren't compared, so the caller must pass slots of the matching day.
  const overlappingSlot = existing.find((slot) => slots.some((one) => overlap(one, slot)))
  if (overlappingSlot) refuse(`与已有时段 ${overlappingSlot.startTime} - ${overlappingSlot.endTime} 重叠`)
  return slots
}

/**
 * Strict comparisons let slots touch: 09:00 - 10:00 and 10:00 - 11:00 don't overlap.
 */
const overlap = (a: Span, b: Span) => a.startTime < b.endTime && b.startTime < a.endTime
