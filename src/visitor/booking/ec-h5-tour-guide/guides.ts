import { serviceNow } from '@/core/http/serviceClock'
import { dateOffset, formatDate, formatMinute } from '@/core/lib/dates'
import {
  GUIDE_SERVICE_SLOTS,
  guideHours,
  type GuideOrderWrite,
  type TourGuideProfile,
} from '@/core/records/ec/tourGuides'

export type GuideForm = Omit<GuideOrderWrite, 'guideId'>

/** Some services send a list, some a text with commas. */
export const languagesOf = ({ languageList, languages }: TourGuideProfile): string[] =>
  (languageList?.length ? languageList : (languages ?? '').split(',')).filter((language) => language.trim())

/** The first part of a day that hasn't begun: nobody can book a guide for one that has. */
export function nextService(): Pick<GuideForm, 'serviceDate' | 'serviceTime'> {
  const now = formatMinute(serviceNow())
  const today = formatDate()
  const open = GUIDE_SERVICE_SLOTS.find((part) => `${today} ${guideHours(part).from}` > now)
  return open
    ? { serviceDate: today, serviceTime: open }
    : { serviceDate: dateOffset(1), serviceTime: GUIDE_SERVICE_SLOTS[0] }
}

/** In yuan; a missing price counts as 0. */
export const estimateOf = ({ price }: TourGuideProfile, people: number): number =>
  (Number(price) || 0) * people
