import { ecDriveApi } from '@/core/api/ec/drive'
import { isRefusal } from '@/core/http'
import type { DriveShareWrite } from '@/core/records/ec/drive'
import { failureSentence } from '@/core/use/failure'
import { holdPressed } from '@/core/use/press'
import { ask, inform, toast } from '@/visitor/ui'

const NO_ANSWER = { title: '结果未知' }

/**
 * Publishes a share. Its author can't read it before it is approved: when the answer got lost, nobody knows whether
 * it is there, and only they can decide to send it once more.
 */
export function useSharePublishing() {
  let isUnsure = false

  return async function publish(share: DriveShareWrite): Promise<{ tip?: string } | undefined> {
    if (isUnsure && !(await maySendAgain())) return undefined
    try {
      return (await holdPressed(() => ecDriveApi.publishShare(share))) ?? {}
    } catch (error) {
      const sentence = failureSentence(error, '发布失败')
      if (isRefusal(error)) return void toast(sentence, 'error')
      isUnsure = true
      await inform('没有收到答复，内容可能已经提交。再发布一次，可能会出现两篇。', NO_ANSWER)
    }
  }
}

const maySendAgain = () =>
  ask('上次发布没有收到答复，内容可能已经提交。再发布一次，可能会出现两篇。', {
    ...NO_ANSWER,
    yes: '仍要发布',
  })
