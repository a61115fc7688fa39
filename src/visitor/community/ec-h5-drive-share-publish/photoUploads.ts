import { onScopeDispose, ref, type Ref } from 'vue'
import { ecSkinApi } from '@/core/api/ec/appearance'
import { ApiError, isReloginCode } from '@/core/http'
import { pictureUrl } from '@/core/records/ec/pictures'
import { useAuthStore } from '@/core/session/auth'
import { failureMessage } from '@/core/use/failure'
import { toast } from '@/visitor/ui'
import { smallerPhoto } from '../shared/smallerPhoto'
import type { Photo } from './shareForm'

/** More parallel uploads would time out on a slow mobile connection. */
const PARALLEL_UPLOADS = 2

/** Uploads all photos of the list that have no URL yet, in their order. */
export function usePhotoUploads(photos: Ref<Photo[]>) {
  /** Shown on the page, because the toasts of several photos would hide each other. */
  const failures = ref<string[]>([])
  /** Why the service has stored a photo without processing it. */
  const unprocessedReason = ref('')

  /** The current uploads, by photo. */
  const running = new Map<File, AbortController>()
  let isPaused = false

  function uploadNext(): void {
    while (!isPaused && running.size < PARALLEL_UPLOADS) {
      const next = photos.value.find(({ file }) => file && !running.has(file))
      if (!next) return
      void upload(next, next.file!).finally(uploadNext)
    }
  }

  async function upload(photo: Photo, file: File): Promise<void> {
    const controller = new AbortController()
    running.set(file, controller)
    try {
      const smaller = await smallerPhoto(file)
      if (controller.signal.aborted) return
      const reply = await ecSkinApi.uploadImage(smaller, 'ec-drive-share', { signal: controller.signal })
      const url = pictureUrl(reply, ['CARD', 'DETAIL', 'COVER'])
      if (!url) throw new Error('no address')
      Object.assign(photo, { url, name: reply.fileName || photo.name, file: undefined })
      if (reply.processed === false) unprocessedReason.value = reply.reason || unprocessedReason.value
      toast('照片已上传并自动处理', 'success')
    } catch (error) {
      if (controller.signal.aborted) return
      if (error instanceof ApiError && isReloginCode(error.code)) {
        // The photo stays in the list, and is uploaded after the user has signed in.
        isPaused = true
        return
      }
      failures.value.push(`${file.name}：${failureMessage(error, '照片上传失败')}`)
      remove(photo)
    } finally {
      running.delete(file)
    }
  }

  function add(file: File): void {
    photos.value.push({ name: file.name, file })
    isPaused = false
    uploadNext()
  }

  /** Changes the list itself instead of replacing it, because several uploads may change it at the same time. */
  function remove(photo: Photo): void {
    photos.value.splice(photos.value.indexOf(photo), 1)
    if (photo.file) running.get(photo.file)?.abort()
  }

  onScopeDispose(() => {
    isPaused = true
    running.forEach((controller) => controller.abort())
  })

  // Photos chosen before the sign-in: uploaded now, or removed if the user has not signed in.
  if (useAuthStore().isLogin) uploadNext()
  else photos.value.filter(({ url }) => !url).forEach(remove)

  return { add, remove, failures, unprocessedReason }
}
