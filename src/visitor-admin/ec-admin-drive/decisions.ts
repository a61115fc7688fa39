import type { Id } from '@/core/records/common'
import { attempt, showNotice } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { useBusy } from '@/core/use/busy'

/** The new status: 1 approves the record, 2 rejects or cancels it. */
type Decision = 1 | 2

interface Reviewable {
  id: Id
  status: number
  statusDesc: string
}

interface Decisions<Row> {
  /** Loads the list again. */
  read: (row: Row) => Promise<Row[]>
  send: (id: Id, decision: Decision) => Promise<unknown>
  successMessage: Record<Decision, string>
  reload: () => Promise<void>
}

/**
 * Approves or rejects what visitors have sent. Since the list was loaded, a colleague may have decided differently, or
 * the visitor may have cancelled. Then the decision isn't sent, and a notice shows the new status.
 */
export function useDecisions<Row extends Reviewable>({ read, send, successMessage, reload }: Decisions<Row>) {
  const { busy: deciding, busyWhile } = useBusy()

  /** If the status has changed meanwhile, nothing is sent, and the text of the new status is returned. */
  async function sendIfUnchanged(row: Row, decision: Decision): Promise<string | undefined> {
    const current = (await read(row)).find(({ id }) => id === row.id)
    if (current?.status === row.status) {
      await send(row.id, decision)
      return undefined
    }
    const hasSameResult = current?.status === decision
    return hasSameResult ? undefined : (current?.statusDesc ?? '已不在名单中')
  }

  const decide = (row: Row, decision: Decision) =>
    busyWhile(async () => {
      const done = await attempt(() => sendIfUnchanged(row, decision), '操作失败')
      void reload()
      if (!done) return
      const newStatus = done.reply
      if (newStatus) {
        await showNotice(
          `这条记录的状态刚刚有变动（现为「${newStatus}」），您的操作没有提交。请核对后再处理。`,
        )
      } else {
        message.success(successMessage[decision])
      }
    })

  return { deciding, decide }
}
