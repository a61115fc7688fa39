export type FailureTone = 'error' | 'warning'

/** Shows a toast. */
export type ShowMessage = (sentence: string, tone: FailureTone | 'success') => void

interface Question {
  title: string
  /** The texts of the buttons. */
  yes: string
  no?: string
  /** For a "yes" that loses something: makes `no` the main button. */
  cautious?: boolean
}

/** Toasts and dialogs. The consoles show those of Element Plus, the visitor app its own components. */
export interface Feedback {
  showMessage: ShowMessage
  /** Whether a failed load shows a toast, besides the text on the screen. */
  showsLoadFailures: boolean
  /** Shows a notice that stays until the user closes it. */
  showNotice: (text: string, options?: { title: string }) => Promise<unknown>
  /** Resolves to true only for the button `yes`. */
  ask: (text: string, options: Question) => Promise<boolean>
}

/** The text of the toast after a success. Empty where the screen itself shows the result. */
export type SuccessMessage<Reply> = string | ((reply?: Reply) => string)

export function showSuccess<Reply>(message: SuccessMessage<Reply> = '', reply?: Reply): void {
  const text = typeof message === 'string' ? message : message(reply)
  if (text) feedback.showMessage(text, 'success')
}

/** Empty until `setFeedback` was called. */
export const feedback = {} as Feedback

/** Called by the root of the consoles (`ElementPlusRoot`) and of the visitor app (`EcH5Shell`) when they open. */
export function setFeedback(functions: Feedback): void {
  Object.assign(feedback, functions)
}
