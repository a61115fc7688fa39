import { attempt, inform } from '@/core/ui/actions'

/** Whether a state is as its list shows it: a colleague may have stopped since what is to be allowed now. */
export async function isStill<State>(
  shown: State,
  read: () => Promise<State>,
  failed: string,
): Promise<boolean> {
  const now = await attempt(read, failed)
  if (now && now.reply !== shown) {
    await inform('这条资料刚被别人修改，本次操作没有执行。请核对后再操作。', { title: '资料有变动' })
  }
  return now?.reply === shown
}
