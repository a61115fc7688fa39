import { getCurrentScope, reactive, ref } from 'vue'
import { pictureUrl, type ImageUploadResult, type ImageVariant } from '@/core/records/ec/pictures'
import { useBusy } from '@/core/use/busy'
import { attempt } from './actions'
import { message } from './message'

interface Options {
  /** What it says of a picture above 5 MB; without it every size goes. */
  tooLarge?: string
  /** Which of its sizes is kept, the best first. */
  sizes?: readonly ImageVariant[]
  /** What it says of one that has arrived. */
  said?: (reply: ImageUploadResult) => string
}

/**
 * The uploads of one record's form, for its `PictureField` and `PictureList`. Nothing is stored before the
 * form is saved, and it must not be saved while a picture is on its way:
 *
 *     const pictures = usePictureUpload(ecSkinApi.uploadImage)
 *
 *     <FormDialog :disabled="pictures.busy" …>
 *       <PictureField v-model="form.coverImage" :pictures="pictures" action="上传主图" />
 *
 * A form that stays open for another record needs a `:key`, or its picture arrives there.
 */
export function usePictureUpload(
  send: (picture: File) => Promise<ImageUploadResult>,
  { tooLarge, sizes, said = () => '图片已上传，记得点保存' }: Options = {},
) {
  const { busy, busyWhile } = useBusy()
  /** What the service said of the last one. */
  const last = ref<ImageUploadResult>()
  const scope = getCurrentScope()!

  const upload = (picture: File, take: (url: string) => void) =>
    busyWhile(async () => {
      const done = await attempt(() => send(picture), '上传失败')
      if (!done || !scope.active) return
      const url = pictureUrl(done.reply, sizes)
      if (!url) return void message.error('服务端没有返回图片地址')
      take(url)
      last.value = done.reply
      message.success(said(done.reply))
    })

  return reactive({ busy, last, tooLarge, upload })
}

export type PictureUpload = ReturnType<typeof usePictureUpload>
