/*
 * Holds the state of the share form, checks it and turns it into the record that is sent.
 * `problemOf` reports one problem at a time, in the order title, photos, text. `writeOf` then
 * replaces the photos by a JSON text of their URLs, or by null if there are none.
 */
import type { Id } from '@/core/records/common'
import type { DriveShareType, DriveShareWrite } from '@/core/records/ec/drive'
import type { Problems } from '@/visitor/ui'

export const MAX_PHOTOS = 9
const MIN_GUIDE_LENGTH = 30

/** Has a `file` until it is uploaded, and then a `url`. */
export interface Photo {
  name: string
  file?: File
  url?: string
}

export interface ShareForm {
  shareType: DriveShareType
  title: string
  photos: Photo[]
  content: string
  locationName: string
  lng: number | null
  lat: number | null
  routeId: Id | null
}

export const emptyForm = (): ShareForm => ({
  shareType: 'PHOTO',
  title: '',
  photos: [],
  content: '',
  locationName: '',
  lng: null,
  lat: null,
  routeId: null,
})

export function problemOf({ shareType, title, photos, content }: ShareForm): Problems | undefined {
  if (!title.trim()) return { title: '请填写标题' }
  if (shareType === 'PHOTO' && !photos.length) return { photos: '发布美图请至少上传一张照片' }
  // Blanks at both ends don't count: 29 characters between spaces are too short, 30 pass.
  if (shareType === 'GUIDE' && content.trim().length < MIN_GUIDE_LENGTH)
    return { content: `攻略正文请不少于 ${MIN_GUIDE_LENGTH} 字` }
}

/** Guides keep the photos that were added while the share was a photo post. */
export function writeOf({ photos, ...form }: ShareForm): DriveShareWrite {
  // A photo that is not uploaded yet has no URL, and is left out.
  const urls = photos.map(({ url }) => url).filter((url) => url !== undefined)
  return {
    ...form,
    title: form.title.trim(),
    imagesJson: urls.length ? JSON.stringify(urls) : null,
  }
}
