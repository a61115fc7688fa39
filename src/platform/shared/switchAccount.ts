import { attempt, confirmed } from '@/core/ui/actions'
import { message } from '@/core/ui/message'

interface Account {
  username: string
  status: number
}

/** Stops an account or lets it in again, after asking. `loss` is what a stopped one can't do any more. */
export async function switchAccount(
  { username, status }: Account,
  loss: string,
  send: (status: 0 | 1) => Promise<unknown>,
  reload: () => unknown,
): Promise<void> {
  const stops = status === 1
  const [title, question] = stops
    ? ['停用账号', `确认停用「${username}」？停用后${loss}。`]
    : ['启用账号', `确认启用「${username}」？`]
  if (!(await confirmed(question, { title, confirmButtonText: '确认' }))) return
  if (await attempt(() => send(stops ? 0 : 1), '操作失败')) message.success(stops ? '已停用' : '已启用')
  void reload()
}
