import { h, render } from 'vue'
import Question from './Question.vue'

/** Asks before something that cannot be undone. Closing the question in any way means no. */
export function ask(
  question: string,
  { title = '提示', yes = '确定', no = '取消' }: { title?: string; yes?: string; no?: string } = {},
): Promise<boolean> {
  return new Promise((resolve) => {
    // The dialog draws itself into the phone panel; this only holds its place.
    const holder = document.createElement('div')
    render(
      h(Question, { question, title, yes, no, onAnswer: resolve, onGone: () => render(null, holder) }),
      holder,
    )
  })
}
