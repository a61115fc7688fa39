export type FailureTone = 'error' | 'warning'

/** Shows a sentence in passing. */
export type Tell = (sentence: string, tone: FailureTone | 'success') => void

interface Question {
  title: string
  yes: string
  no?: string
  /** A yes loses something: the main button is the one that says no. */
  cautious?: boolean
}

/** How a frame speaks to its user: the consoles with the control kit, the visitor app with pieces of its own. */
export interface Voice {
  tell: Tell
  /** Whether a failed load is told in passing; else the screen alone shows it. */
  tellsLoads: boolean
  /** Stays until it is confirmed. */
  inform: (text: string, options?: { title: string }) => Promise<unknown>
  ask: (text: string, options: Question) => Promise<boolean>
}

/** What is said once something is done; nothing where the screen goes on to show it. */
export type Said<Reply> = string | ((reply?: Reply) => string)

export function tellDone<Reply>(said: Said<Reply> = '', reply?: Reply): void {
  const words = typeof said === 'string' ? said : said(reply)
  if (words) voice.tell(words, 'success')
}

/** That of the frame on the screen. */
export const voice = {} as Voice

/** Each frame says how it speaks, before anything in it does. */
export const speakAs = (own: Voice) => void Object.assign(voice, own)
