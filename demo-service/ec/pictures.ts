import type { ImageUploadResult } from '../../src/core/records/ec/pictures'
import { signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { keepFile } from '../core/files'
import { matching, saying } from '../core/input'

const MOST_MB = 10

const OWN_PICTURE = /^\/api\/v1\/files\/(scenery\/)?[\w%-]{1,400}$/

/**
 * Where a picture of this service is. Any other address would make the browser of whoever looks at it ask a
 * stranger's server, for a picture that can change after it was approved.
 */
export const pictureAddress = saying('图片地址无效，请重新上传', matching(OWN_PICTURE))

/** For what is worth having without its picture, too: any other address counts as none. */
export const ownPictureOrNone = (address: unknown): string =>
  typeof address === 'string' && OWN_PICTURE.test(address) ? address : ''

/** Keeps an uploaded picture as it came: it serves as all of its sizes. */
export async function keepPicture(call: Call): Promise<ImageUploadResult> {
  const { url, name } = await keepFile(call, ['picture'], { most: MOST_MB })
  return {
    original: { url },
    fileName: name,
    processed: false,
    reason: '演示服务按原图保存，不生成各档尺寸',
  }
}

export const pictureArea: Area = {
  'POST /api/v1/ec/image/upload': signedIn(keepPicture),
}
