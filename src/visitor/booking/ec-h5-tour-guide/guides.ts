import type { GuideOrderWrite, TourGuideProfile } from '@/core/records/ec/tourGuides'

export type GuideForm = Omit<GuideOrderWrite, 'guideId'>

/** Some services send a list, some a text with commas. */
export const languagesOf = ({ languageList, languages }: TourGuideProfile): string[] =>
  (languageList?.length ? languageList : (languages ?? '').split(',')).filter((language) => language.trim())

/** In yuan; a missing price counts as 0. */
export const estimateOf = ({ price }: TourGuideProfile, people: number): number =>
  (Number(price) || 0) * people
