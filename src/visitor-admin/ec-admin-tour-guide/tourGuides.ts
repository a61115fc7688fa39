/*
 * Supplies a catalogue with what is particular to guides: their id, the conversions to and from
 * the form, and the service calls. A loaded profile becomes a form through formOf, and writeOf
 * turns the form into the body for create or update, so 英语 and 泰语 are sent as one text joined by a
 * comma.
 */
import { ecTourGuideApi } from '@/core/api/ec/tourGuides'
import { withoutEmptyFields } from '@/core/lib/query'
import { GUIDE_CERT_TYPES, type TourGuideProfile, type TourGuideWrite } from '@/core/records/ec/tourGuides'
import type { Catalogue } from '../shared/catalogue'

/**
 * The languages are copied, so editing doesn't change the loaded record. An empty certificate type
 * falls back to the first one, while a status or price of 0 is kept.
 */
const formOf = (guide?: TourGuideProfile) => ({
  name: guide?.name ?? '',
  staffNo: guide?.staffNo ?? '',
  certType: guide?.certType || GUIDE_CERT_TYPES[0],
  certNo: guide?.certNo ?? '',
  languages: [...(guide?.languageList ?? [])],
  phone: guide?.phone ?? '',
  price: guide?.price ?? 200,
  rating: guide?.rating ?? 4.9,
  serviceCount: guide?.serviceCount ?? 0,
  status: guide?.status ?? 1,
  avatar: guide?.avatar ?? '',
  certImage: guide?.certImage ?? '',
  intro: guide?.intro ?? '',
})

type GuideForm = ReturnType<typeof formOf>

/** Empty texts are left out. */
const writeOf = ({
  name,
  staffNo,
  price,
  rating,
  serviceCount,
  status,
  ...more
}: GuideForm): TourGuideWrite => ({
  name: name.trim(),
  staffNo: staffNo.trim(),
  price,
  rating,
  serviceCount,
  status,
  ...withoutEmptyFields({ ...more, languages: more.languages.join() }),
})

export const tourGuides: Catalogue<TourGuideProfile, GuideForm, TourGuideWrite> = {
  recordName: '导游',
  idOf: ({ guideId }) => guideId,
  formOf,
  writeOf,
  // Names the four filters, so other fields of the query aren't passed on.
  page: ({ page, size, keyword, status }) => ecTourGuideApi.managePage({ page, size, keyword, status }),
  create: ecTourGuideApi.create,
  update: ecTourGuideApi.update,
  remove: ecTourGuideApi.remove,
}
