import { showDialog } from './ask'
import TextPrompt from './TextPrompt.vue'

interface TextOptions {
  title: string
  /** What to type, over the field. */
  label: string
  /** What stands there at first. */
  text?: string
  placeholder?: string
  action?: string
  /** What is wrong with the text, in a sentence. */
  problemOf?: (text: string) => string | undefined
  /** Gets the text without blanks around it; the prompt closes when this is done, as a `FormDialog` does. */
  submit: (text: string) => unknown
}

/** Asks for a short text and does something with it. */
export const askText = ({ text = '', action = '确定', problemOf = () => undefined, ...rest }: TextOptions) =>
  showDialog(TextPrompt, { text, action, problemOf, ...rest })
