import type { Voice } from '@/core/use/voice'
import { message } from './message'

/** Boxes bring much of the control kit. A login page is usable without them. */
export const loadBoxes = () => import('./actions')

export const consoleVoice: Voice = {
  /** Several calls that fail for one reason, such as a lost line, show one message. */
  tell: (sentence, tone) => void message({ message: sentence, type: tone, grouping: true }),
  tellsLoads: true,
  inform: async (text, options) => (await loadBoxes()).inform(text, options),
  ask: async (text, { title, yes, no = '取消', cautious }) =>
    (await loadBoxes()).confirmed(text, {
      title,
      confirmButtonText: yes,
      cancelButtonText: no,
      cautious,
      autofocus: !!cautious,
    }),
}
