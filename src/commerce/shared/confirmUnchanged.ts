import { attempt, showNotice } from '@/core/ui/actions'

/**
 * Checks before a change that a value is still as the list shows it. Returns false after telling the user if a
 * colleague has changed it, or if it can't be read.
 */
export async function confirmUnchanged<State>(
  shown: State,
  read: () => Promise<State>,
  failed: string,
): Promise<boolean> {
  const now = await attempt(read, failed)
  if (!now) return false
  if (now.reply === shown) return true
  await showNotice('这条资料刚被别人修改，本次操作没有执行。请核对后再操作。', { title: '资料有变动' })
  return false
}
