import { attempt } from '@/core/ui/actions'
import { voice } from '@/core/use/voice'

export interface Loss {
  title: string
  text: string
  yes: string
}

/**
 * Whether something may be sent from a list that is hours old: asks where it would take back what a colleague
 * has done since.
 */
export async function mayChange<Now>(
  read: () => Promise<Now | undefined>,
  lossOf: (now: Now) => Loss | false | undefined | '',
  failed: string,
): Promise<boolean> {
  const found = await attempt(read, failed)
  const loss = found?.reply && lossOf(found.reply)
  return loss ? voice.ask(loss.text, loss) : !!found
}
