import { attempt, showNotice } from '@/core/ui/actions'

/**
 * Checks before a change that a value is still as the list shows it. If a colleague has changed it, informs
 * the user and returns false.
 */
export async function confirmUnchanged<State>(
  shown: State,
  read: () => Promise<State>,
  failed: string,
): Promise<boolean> {
  const now = await attempt(read, failed)
  if (now && now.reply !== shown) {
    await showNotice('这条资料刚被别人修改，本次操作没有执行。请核对后再操作。', { title: '资料有变动' })
  }
  return now?.reply === shown
}
