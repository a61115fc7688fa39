import { computed, reactive } from 'vue'
import { safeLink } from '@/core/lib/link'
import { storageGet, storageSet } from '@/core/lib/storage'
import { message } from '@/core/ui/message'
import { useBackground } from '@/core/use/background'

const PICTURE_KEY = 'tp_kiosk_idle_img'
const VIDEO_KEY = 'tp_kiosk_idle_video'

/** The background of the start screen: a video or, without one, a picture. Without both, it shows a drawing. */
export function useIdleMedia() {
  const stored = reactive({ picture: storageGet(PICTURE_KEY), video: storageGet(VIDEO_KEY) })
  const failed = reactive({ picture: false, video: false })
  const { bg, load: loadBackground } = useBackground('kiosk')

  const video = computed(() => (failed.video ? undefined : safeLink(stored.video)))
  const pictureLink = computed(() => safeLink(stored.picture) || safeLink(bg.value?.url))
  const picture = computed(() => (failed.picture ? undefined : pictureLink.value))

  function videoFailed(): void {
    failed.video = true
    message.warning('待机视频加载失败，已回退为景区大图')
  }

  /** The park may have replaced its picture. Its address is loaded again, and the drawing is shown meanwhile. */
  async function pictureFailed(): Promise<void> {
    const failedLink = pictureLink.value
    failed.picture = true
    if (stored.picture) return
    await loadBackground()
    failed.picture = pictureLink.value === failedLink
  }

  function save(form: typeof stored): void {
    stored.picture = form.picture.trim()
    stored.video = form.video.trim()
    storageSet(PICTURE_KEY, stored.picture)
    storageSet(VIDEO_KEY, stored.video)
    Object.assign(failed, { picture: false, video: false })
    message.success('待机屏媒体已更新')
  }

  return reactive({ stored, video, picture, videoFailed, pictureFailed, save })
}
