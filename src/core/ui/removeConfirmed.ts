import { attempt, confirmed } from './actions'
import { message } from './message'

/** Removes a record once somebody has confirmed it. The list is read again in any case: an answer may be lost. */
export async function removeConfirmed(
  question: string,
  remove: () => Promise<unknown>,
  reload: () => unknown,
  confirmButtonText = '删除',
): Promise<void> {
  if (!(await confirmed(question, { title: '删除确认', confirmButtonText }))) return
  const done = await attempt(remove, '删除失败')
  void reload()
  if (done) message.success('已删除')
}
