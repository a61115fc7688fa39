import { h, render, type Component } from 'vue'
import Question from './Question.vue'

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
  /** The main button is the one that says no. */
  cautious?: boolean
}

/** Asks before something that cannot be undone. Closing the question in any way means no. */
export const ask = (
  text: string,
  { title = '提示', yes = '确定', no = '取消', cautious }: QuestionOptions = {},
): Promise<boolean> =>
  new Promise((onAnswer) => void showDialog(Question, { text, title, yes, no, cautious, onAnswer }))

interface NoticeOptions {
  title?: string
  yes?: string
  /** A number to call about it. */
  hotline?: string
}

/** Says what must not fade before it was read. False when its page was left before that. */
export const inform = (text: string, { title = '提示', yes = '知道了', hotline }: NoticeOptions = {}) =>
  new Promise<boolean>((onAnswer) => void showDialog(Question, { text, title, yes, hotline, onAnswer }))
