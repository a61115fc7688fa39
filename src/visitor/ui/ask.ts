import { h, render, type Component } from 'vue'
import Question from './Question.vue'
import TextPrompt from './TextPrompt.vue'

/** Shows a dialog that belongs to no screen, until it is `closed`. */
export function showDialog(dialog: Component, props: object): Promise<void> {
  return new Promise((resolve) => {
    // The dialog draws itself into the phone panel; this only holds its place.
    const holder = document.createElement('div')
    const onClosed = () => {
      render(null, holder)
      resolve()
    }
    render(h(dialog, { ...props, onClosed }), holder)
  })
}

interface QuestionOptions {
  title?: string
  yes?: string
  no?: string
}

/** Asks before something that cannot be undone. Closing the question in any way means no. */
export const ask = (
  text: string,
  { title = '提示', yes = '确定', no = '取消' }: QuestionOptions = {},
): Promise<boolean> =>
  new Promise((onAnswer) => void showDialog(Question, { text, title, yes, no, onAnswer }))

interface NoticeOptions {
  title?: string
  yes?: string
  /** A number to call about it. */
  hotline?: string
}

/** Says what must not fade before it was read. False when its page was left before that. */
export const inform = (text: string, { title = '提示', yes = '知道了', hotline }: NoticeOptions = {}) =>
  new Promise<boolean>((onAnswer) => void showDialog(Question, { text, title, yes, hotline, onAnswer }))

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
