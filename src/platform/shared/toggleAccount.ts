/*
 * Asks for confirmation, sends the opposite status of an account and then reloads the caller's
 * data.
 */
import { attempt, confirmed } from '@/core/ui/actions'
import { message } from '@/core/ui/message'

interface Account {
  username: string
  status: number
}

/** Disables or enables an account after a confirmation. `consequence` completes "停用后" in the question. */
export async function toggleAccount(
  { username, status }: Account,
  consequence: string,
  send: (status: 0 | 1) => Promise<unknown>,
  reload: () => unknown,
): Promise<void> {
  // Any status other than 1 counts as disabled, so the account would be enabled.
  const disables = status === 1
  const [title, question] = disables
    ? ['停用账号', `确认停用「${username}」？停用后${consequence}。`]
    : ['启用账号', `确认启用「${username}」？`]
  if (!(await confirmed(question, { title, confirmButtonText: '确认' }))) return
  // `send` gets the new status, not the current one: an account with status 1 is sent 0.
  if (await attempt(() => send(disables ? 0 : 1), '操作失败')) message.success(disables ? '已停用' : '已启用')
  // Runs after a failed request as well, so that the list shows the state the service really has.
  // Only a declined confirmation skips it.
  void reload()
}
