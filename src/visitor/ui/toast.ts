import { h, reactive, render } from 'vue'
import type { FailureTone } from '@/core/use/voice'
import Toast from './Toast.vue'

export type ToastTone = FailureTone | 'success' | 'info'

const SHORT_MS = 2200
const MS_PER_CHARACTER = 90

const shown = reactive({ text: '', tone: 'info' as ToastTone })
let timer: ReturnType<typeof setTimeout> | undefined

/**
 * Says something in passing; a new sentence takes the place of the last. It stays while the page
 * changes, so it may be said right before leaving.
 */
export function toast(text: string, tone: ToastTone = 'info'): void {
  if (!document.querySelector('.toast-place')) {
    const place = document.body.appendChild(document.createElement('div'))
    place.className = 'toast-place'
    render(h(Toast, { shown }), place)
  }
  Object.assign(shown, { text, tone })
  clearTimeout(timer)
  timer = setTimeout(() => (shown.text = ''), Math.max(SHORT_MS, text.length * MS_PER_CHARACTER))
}
