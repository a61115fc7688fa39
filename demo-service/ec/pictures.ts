import type { ImageUploadResult } from '../../src/core/records/ec/pictures'
import { signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { saveFile } from '../core/files'
import { matching, withMessage } from '../core/input'

const MAX_MB = 10

const OWN_PICTURE = /^\/api\/v1\/files\/(scenery\/)?[\w%-]{1,400}$/

/**
 * The address of a picture that this service stores. Pictures from other servers are refused: those servers
 * would see every visitor who opens the page, and could change the picture after its approval.
 */
export const pictureAddress = withMessage('图片地址无效，请重新上传', matching(OWN_PICTURE))

/** For records that are also useful without a picture: any other address is stored as empty. */
export const ownPictureOrNone = (address: unknown): string =>
  typeof address === 'string' && OWN_PICTURE.test(address) ? address : ''

/** Stores the uploaded picture unchanged; the client uses the original for all sizes. */
export async function savePicture(call: Call): Promise<ImageUploadResult> {
  const { url, name } = await saveFile(call, ['picture'], { maxMb: MAX_MB })
  return {
    original: { url },
    fileName: name,
    processed: false,
    reason: '演示服务按原图保存，不生成各档尺寸',
  }
}

export const pictureArea: Area = {
  'POST /api/v1/ec/image/upload': signedIn(savePicture),
}
