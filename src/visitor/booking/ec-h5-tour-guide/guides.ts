import { serviceNow } from '@/core/http/serviceClock'
import { dateOffset, formatDate, formatMinute } from '@/core/lib/dates'
import {
  GUIDE_SERVICE_SLOTS,
  guideHours,
  type GuideOrderWrite,
  type TourGuideProfile,
} from '@/core/records/ec/tourGuides'

export type GuideForm = Omit<GuideOrderWrite, 'guideId'>

/** Some services return a list, others a text with commas. */
export const languagesOf = ({ languageList, languages }: TourGuideProfile): string[] =>
  (languageList?.length ? languageList : (languages ?? '').split(',')).filter((language) => language.trim())

/** The first service time that hasn't begun yet: today if possible, otherwise tomorrow. */
export function nextService(): Pick<GuideForm, 'serviceDate' | 'serviceTime'> {
  const now = formatMinute(serviceNow())
  const today = formatDate()
  const nextSlot = GUIDE_SERVICE_SLOTS.find((slot) => `${today} ${guideHours(slot).from}` > now)
  if (nextSlot) return { serviceDate: today, serviceTime: nextSlot }
  return { serviceDate: dateOffset(1), serviceTime: GUIDE_SERVICE_SLOTS[0] }
}

/** The expected sum in yuan. A missing price counts as 0. */
export const estimateOf = ({ price }: TourGuideProfile, people: number): number =>
  (Number(price) || 0) * people
