import { getCurrentScope, reactive, ref } from 'vue'
import { pictureUrl, type ImageUploadResult, type ImageVariant } from '@/core/records/ec/pictures'
import { useBusy } from '@/core/use/busy'
import { attempt } from './actions'
import { message } from './message'

interface Options {
  /** The message for pictures above 5 MB. Without it, all sizes are accepted. */
  tooLarge?: string
  /** The sizes that the form can store, the preferred one first. The service returns a picture in several sizes. */
  sizes?: readonly ImageVariant[]
  /** The message after an upload. */
  successMessage?: (reply: ImageUploadResult) => string
}

/**
 * Uploads the pictures of a form, for its `PictureField` or `PictureList`. The record gets them only when the form is
 * saved, so the form must be disabled during an upload:
 *
 *     const pictures = usePictureUpload(ecSkinApi.uploadImage)
 *
 *     <FormDialog :disabled="pictures.busy" …>
 *       <PictureField v-model="form.coverImage" :pictures="pictures" action="上传主图" />
 *
 * If the same form shows another record without being closed, give it a `:key`. Otherwise that record could get the
 * picture.
 */
export function usePictureUpload(
  send: (picture: File) => Promise<ImageUploadResult>,
  { tooLarge, sizes, successMessage = () => '图片已上传，记得点保存' }: Options = {},
) {
  const { busy, busyWhile } = useBusy()
  /** The reply to the last upload. */
  const last = ref<ImageUploadResult>()
  const scope = getCurrentScope()!

  const upload = (picture: File, setUrl: (url: string) => void) =>
    busyWhile(async () => {
      const done = await attempt(() => send(picture), '上传失败')
      if (!done || !scope.active) return
      const url = pictureUrl(done.reply, sizes)
      if (!url) {
        message.error('服务端没有返回图片地址')
        return
      }
      setUrl(url)
      last.value = done.reply
      message.success(successMessage(done.reply))
    })

  return reactive({ busy, last, tooLarge, upload })
}

export type PictureUpload = ReturnType<typeof usePictureUpload>
