import type { Id } from '@/core/records/common'
import { attempt, inform } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { useBusy } from '@/core/use/busy'

type Decision = 1 | 2

interface Decided {
  id: Id
  status: number
  statusDesc: string
}

interface Decisions<Row> {
  /** The list as the service has it now. */
  read: (row: Row) => Promise<Row[]>
  send: (id: Id, decision: Decision) => Promise<unknown>
  said: Record<Decision, string>
  reload: () => Promise<void>
}

/**
 * What the office says to what visitors have sent. The list may be old: a colleague has decided the other way
 * since, or the visitor has withdrawn. Then nothing is sent before somebody has seen it.
 */
export function useDecisions<Row extends Decided>({ read, send, said, reload }: Decisions<Row>) {
  const { busy: deciding, busyWhile } = useBusy()

  /** Gives the status that it has now when that isn't what was decided about. */
  async function settle(row: Row, decision: Decision): Promise<string | undefined> {
    const { id, status } = row
    const now = (await read(row)).find((one) => one.id === id)
    if (now?.status === status) await send(id, decision)
    else if (now?.status !== decision) return now?.statusDesc ?? '已不在名单中'
  }

  const decide = (row: Row, decision: Decision) =>
    busyWhile(async () => {
      const done = await attempt(() => settle(row, decision), '操作失败')
      void reload()
      if (!done) return
      if (done.reply)
        await inform(`这条记录的状态刚刚有变动（现为「${done.reply}」），您的操作没有提交。请核对后再处理。`)
      else message.success(said[decision])
    })

  return { deciding, decide }
}
