import { tellDone, type Said } from '@/core/use/voice'
import { attempt, confirmed } from './actions'
import type { BoxOptions } from './box'

interface Words<Reply> extends Partial<BoxOptions> {
  said?: Said<Reply>
  failed?: string
}

/** Removes a record once somebody has confirmed it. The list is read again in any case: an answer may be lost. */
export async function removeConfirmed<Reply>(
  question: string,
  remove: () => Promise<Reply>,
  reload: () => unknown,
  { said = '已删除', failed = '删除失败', ...box }: Words<Reply> = {},
): Promise<void> {
  if (!(await confirmed(question, { title: '删除确认', confirmButtonText: '删除', ...box }))) return
  const done = await attempt(remove, failed)
  void reload()
  if (done) tellDone(said, done.reply)
}
