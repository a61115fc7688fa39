import { onScopeDispose, ref, type Ref } from 'vue'
import { ecSkinApi } from '@/core/api/ec/appearance'
import { ApiError, isReloginCode } from '@/core/http'
import { pictureUrl } from '@/core/records/ec/pictures'
import { useAuthStore } from '@/core/session/auth'
import { failureSentence } from '@/core/use/failure'
import { toast } from '@/visitor/ui'
import { smallerPhoto } from '../shared/smallerPhoto'
import type { Photo } from './shareForm'

/** More would share a phone's line until the time of each runs out. */
const AT_ONCE = 2

/** Uploads every photo of the list that has no address yet, in their order. */
export function usePhotoUploads(photos: Ref<Photo[]>) {
  /** Passing words would hide each other when several photos come at once. */
  const failures = ref<string[]>([])
  /** Why the service has kept a picture as it came. */
  const note = ref('')

  const underWay = new Map<File, AbortController>()
  let paused = false

  function goOn(): void {
    while (!paused && underWay.size < AT_ONCE) {
      const next = photos.value.find(({ file }) => file && !underWay.has(file))
      if (!next) return
      void upload(next, next.file!).finally(goOn)
    }
  }

  async function upload(photo: Photo, file: File): Promise<void> {
    const stop = new AbortController()
    underWay.set(file, stop)
    try {
      const smaller = await smallerPhoto(file)
      if (stop.signal.aborted) return
      const reply = await ecSkinApi.uploadImage(smaller, 'ec-drive-share', { signal: stop.signal })
      const url = pictureUrl(reply, ['CARD', 'DETAIL', 'COVER'])
      if (!url) throw new Error('no address')
      Object.assign(photo, { url, name: reply.fileName || photo.name, file: undefined })
      if (reply.processed === false) note.value = reply.reason || note.value
      toast('照片已上传并自动处理', 'success')
    } catch (error) {
      if (stop.signal.aborted) return
      // It waits until its visitor has signed in.
      if (error instanceof ApiError && isReloginCode(error.code)) return void (paused = true)
      failures.value.push(`${file.name}：${failureSentence(error, '照片上传失败')}`)
      remove(photo)
    } finally {
      underWay.delete(file)
    }
  }

  function add(file: File): void {
    photos.value.push({ name: file.name, file })
    paused = false
    goOn()
  }

  /** In place, for another one may be going at the same moment. */
  function remove(photo: Photo): void {
    photos.value.splice(photos.value.indexOf(photo), 1)
    if (photo.file) underWay.get(photo.file)?.abort()
  }

  onScopeDispose(() => {
    paused = true
    underWay.forEach((stop) => stop.abort())
  })

  // Chosen before their visitor went to sign in; who came back without has to choose again.
  if (useAuthStore().isLogin) goOn()
  else photos.value.filter(({ url }) => !url).forEach(remove)

  return { add, remove, failures, note }
}
