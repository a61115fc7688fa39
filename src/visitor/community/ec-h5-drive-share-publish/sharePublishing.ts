import { ecDriveApi } from '@/core/api/ec/drive'
import { isRefusal } from '@/core/http'
import type { DriveShareWrite } from '@/core/records/ec/drive'
import { failureSentence } from '@/core/use/failure'
import { isLastWord, useRequestKeys } from '@/core/use/idempotency'
import { holdPressed } from '@/core/use/press'
import { ask, inform, toast } from '@/visitor/ui'

const NO_ANSWER = { title: '结果未知' }

/**
 * Publishes a share once, though its answer may get lost. Its author can't read it before it is approved, so
 * only its key tells the service that it comes again, and that holds for the same words alone.
 */
export function useSharePublishing() {
  const { withKey } = useRequestKeys()
  let unanswered: string | undefined

  return async function publish(share: DriveShareWrite): Promise<{ tip?: string } | undefined> {
    const content = JSON.stringify(share)
    if (unanswered && unanswered !== content && !(await maySendOther())) return undefined
    const send = (key: string) => ecDriveApi.publishShare(share, key)
    try {
      return (await holdPressed(() => withKey(content, share, send))) ?? {}
    } catch (error) {
      const sentence = failureSentence(error, '发布失败')
      if (unanswered === content && isLastWord(error)) unanswered = undefined
      if (isRefusal(error)) return void toast(sentence, 'error')
      unanswered = content
      await inform(
        '没有收到答复，内容可能已经提交。请再按一次「发布」：内容不变，就不会重复提交。',
        NO_ANSWER,
      )
    }
  }
}

const maySendOther = () =>
  ask('刚才的内容没有收到答复，可能已经提交。现在发布修改后的内容，可能会出现两篇。', {
    ...NO_ANSWER,
    yes: '仍要发布',
  })
