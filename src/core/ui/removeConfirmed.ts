import { showSuccess, type SuccessMessage } from '@/core/use/feedback'
import { attempt, confirmed } from './actions'
import type { MessageBoxOptions } from './messageBox'

interface RemoveOptions<Reply> extends Partial<MessageBoxOptions> {
  successMessage?: SuccessMessage<Reply>
  failed?: string
}

/**
 * Deletes a record after the user has confirmed it. The list is loaded again even after a failure: if only the response
 * was lost, the record is deleted.
 */
export async function removeConfirmed<Reply>(
  question: string,
  remove: () => Promise<Reply>,
  reload: () => unknown,
  { successMessage = '已删除', failed = '删除失败', ...dialog }: RemoveOptions<Reply> = {},
): Promise<void> {
  if (!(await confirmed(question, { title: '删除确认', confirmButtonText: '删除', ...dialog }))) return
  const done = await attempt(remove, failed)
  void reload()
  if (done) showSuccess(successMessage, done.reply)
}
