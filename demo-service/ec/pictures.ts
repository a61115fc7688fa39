import type { ImageUploadResult } from '../../src/core/records/ec/pictures'
import { signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { keepFile } from '../core/files'
import { refuse } from '../core/refusal'

const MOST_BYTES = 20 * 1024 * 1024

/** Keeps an uploaded picture as it came: it serves as all of its sizes. */
export async function keepPicture(call: Call): Promise<ImageUploadResult> {
  const { url, name, size } = await keepFile(call, ['picture'])
  if (size > MOST_BYTES) refuse('图片不能超过 20MB')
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
