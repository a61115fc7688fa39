import type { Id } from '@/core/records/common'
import type { DriveShareType, DriveShareWrite } from '@/core/records/ec/drive'
import type { Problems } from '@/visitor/ui'

export const MOST_PHOTOS = 9
const LEAST_OF_A_GUIDE = 30

/** Stands in its place from the moment it is chosen, and has an address in place of its file once it has arrived. */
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
  if (shareType === 'GUIDE' && content.trim().length < LEAST_OF_A_GUIDE)
    return { content: `攻略正文请不少于 ${LEAST_OF_A_GUIDE} 字` }
}

/** A guide takes along the pictures that were added before it became one. */
export function writeOf({ photos, ...form }: ShareForm): DriveShareWrite {
  const addresses = photos.flatMap(({ url }) => url ?? [])
  return {
    ...form,
    title: form.title.trim(),
    imagesJson: addresses.length ? JSON.stringify(addresses) : null,
  }
}
