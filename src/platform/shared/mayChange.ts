import { attempt } from '@/core/ui/actions'
import { feedback } from '@/core/use/feedback'

export interface ChangeWarning {
  title: string
  text: string
  /** Text of the button that goes on with the change. */
  yes: string
}

/**
 * Whether a change may be sent. If it would undo what a colleague has done since the list was loaded, the user is asked
 * first: `warningFor` gets the current record, and returns the question if there is one. False also if the record can't
 * be loaded.
 */
export async function mayChange<Row>(
  loadCurrent: () => Promise<Row | undefined>,
  warningFor: (current: Row) => ChangeWarning | undefined,
  failed: string,
): Promise<boolean> {
  const loaded = await attempt(loadCurrent, failed)
  if (!loaded) return false
  const warning = loaded.reply && warningFor(loaded.reply)
  return !warning || feedback.ask(warning.text, warning)
}
