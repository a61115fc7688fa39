import { h, render, type Component } from 'vue'
import Question from './Question.vue'

/** Opens a dialog that is in no screen's template. Resolves when it has closed. */
export function showDialog(dialog: Component, props: object): Promise<void> {
  return new Promise((resolve) => {
    // Only a mount point: the dialog teleports itself into the phone panel.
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
  /** Makes `no` the main button, for a question whose yes loses something. */
  cautious?: boolean
}

/** Asks a question before something that can't be undone. Resolves to true only after a click on `yes`. */
export const ask = (
  text: string,
  { title = '提示', yes = '确定', no = '取消', cautious }: QuestionOptions = {},
): Promise<boolean> =>
  new Promise((onAnswer) => void showDialog(Question, { text, title, yes, no, cautious, onAnswer }))

interface NoticeOptions {
  title?: string
  yes?: string
  /** Phone number for help. */
  hotline?: string
}

/** Shows a notice until the visitor confirms it. Resolves to false if the page was left before that. */
export const showNotice = (text: string, { title = '提示', yes = '知道了', hotline }: NoticeOptions = {}) =>
  new Promise<boolean>((onAnswer) => void showDialog(Question, { text, title, yes, hotline, onAnswer }))
