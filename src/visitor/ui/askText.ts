import { showDialog } from './ask'
import TextPrompt from './TextPrompt.vue'

interface TextOptions {
  title: string
  /** Label of the field. */
  label: string
  /** Initial text. */
  text?: string
  placeholder?: string
  action?: string
  /** Returns an error message if the text is invalid. */
  problemOf?: (text: string) => string | undefined
  /** Called with the trimmed text. The dialog closes if this returns something truthy. */
  submit: (text: string) => unknown
}

/** Opens a dialog with one text field. */
export const askText = ({ text = '', action = '确定', problemOf = () => undefined, ...rest }: TextOptions) =>
  showDialog(TextPrompt, { text, action, problemOf, ...rest })
