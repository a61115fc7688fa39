import { ecDriveApi } from '@/core/api/ec/drive'
import { isRefusal } from '@/core/http'
import type { DriveShareWrite } from '@/core/records/ec/drive'
import { failureMessage } from '@/core/use/failure'
import { withClickLock } from '@/core/use/clickGuard'
import { ask, showNotice, toast } from '@/visitor/ui'

const UNKNOWN_RESULT = { title: '结果未知' }

/**
 * Returns a function that publishes a share. After a lost response the client can't check whether the share was saved,
 * because it can't be read before its approval. So the user decides whether to send it again.
 */
export function createPublishShare() {
  let hasLostResponse = false

  return async function publishShare(share: DriveShareWrite): Promise<{ tip?: string } | undefined> {
    if (hasLostResponse && !(await maySendAgain())) return undefined
    try {
      return (await withClickLock(() => ecDriveApi.publishShare(share))) ?? {}
    } catch (error) {
      const sentence = failureMessage(error, '发布失败')
      if (isRefusal(error)) {
        toast(sentence, 'error')
        return undefined
      }
      hasLostResponse = true
      await showNotice('没有收到答复，内容可能已经提交。再发布一次，可能会出现两篇。', UNKNOWN_RESULT)
      return undefined
    }
  }
}

const maySendAgain = () =>
  ask('上次发布没有收到答复，内容可能已经提交。再发布一次，可能会出现两篇。', {
    ...UNKNOWN_RESULT,
    yes: '仍要发布',
  })
