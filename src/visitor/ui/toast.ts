import { h, reactive, render } from 'vue'
import type { FailureTone } from '@/core/use/feedback'
import Toast from './Toast.vue'

export type ToastTone = FailureTone | 'success' | 'info'

const MIN_SHOWN_MS = 2200
const MS_PER_CHARACTER = 90

/** The text is empty while no toast is shown. */
const message = reactive({ text: '', tone: 'info' as ToastTone })
let timer: ReturnType<typeof setTimeout> | undefined

/**
 * Shows a short message that disappears by itself. A new one replaces the last. It stays visible during a
 * change of pages, so it can be shown right before one.
 */
export function toast(text: string, tone: ToastTone = 'info'): void {
  if (!document.querySelector('.toast-container')) {
    const container = document.body.appendChild(document.createElement('div'))
    container.className = 'toast-container'
    render(h(Toast, { message }), container)
  }
  Object.assign(message, { text, tone })
  clearTimeout(timer)
  const shownForMs = Math.max(MIN_SHOWN_MS, text.length * MS_PER_CHARACTER)
  timer = setTimeout(() => (message.text = ''), shownForMs)
}
