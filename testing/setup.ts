import domConsole from 'node:console'
import { configure } from '@testing-library/dom'
import { disposePinia, getActivePinia } from 'pinia'
import { afterAll, afterEach, beforeEach, vi } from 'vitest'
import { nextTick, render } from 'vue'
import { forgetUnstored } from '@/core/lib/storage'
import { forgetSettings } from '@/core/settings'
import { consoleVoice } from '@/core/ui/consoleVoice'
import { forgetUnanswered } from '@/core/use/once'
import { closeOverlays } from '@/core/use/overlays'
import { speakAs } from '@/core/use/voice'
import { forgetTyping } from '@/visitor/shared/keptTyping'
import { forgetUnderWay } from '@/visitor/shared/payments/startedPayments'

// This DOM has no canvas. `ChartBox.test.ts` brings its own; the descriptions of charts are tested beside them.
vi.mock('@/core/ui/charts', () => ({
  createChart: () => ({ setOption() {}, resize() {}, dispose() {}, on() {} }),
}))

// A call that outlives its test finds no service, instead of one that happens to run on this machine.
globalThis.fetch = () => Promise.reject(new TypeError('no service is connected'))

// Messages outlive their page. Those with one text are grouped, also with those of the test before, and
// one that fades after the last test would miss its document.
async function closeMessages() {
  const toast = document.querySelector('.toast-place')
  if (toast) render(null, toast)
  if (!document.querySelector('.el-message, .el-notification')) return
  const { ElMessage, ElNotification } = await import('element-plus')
  ElMessage.closeAll()
  ElNotification.closeAll()
  await nextTick()
}

afterEach(async () => {
  closeOverlays() // A notice belongs to no screen: left open, it would keep the keyboard of the tests after this one.
  await closeMessages()
  document.body.innerHTML = ''
})

// The modules stay, also for the next file, where another order has the same number.
function forgetPage() {
  forgetUnstored()
  forgetUnanswered()
  forgetUnderWay()
  forgetTyping()
  forgetSettings() // They name the demo accounts, with the passwords of one service.
}
forgetPage() // A file may ask for today before its first test.

// Not at the end of a test: its client is still open then, and would lead to the login page without its session.
beforeEach(async () => {
  await vi.dynamicImportSettled() // What comes late still asks the stores that go below.
  localStorage.clear()
  forgetPage()
  sessionStorage.clear()
  speakAs(consoleVoice) // Until a frame says otherwise.
  // A cart that was left full would still ask before the next client is left, also in another file.
  const stores = getActivePinia()
  if (stores) disposePinia(stores)
})

// So would a page that the last test only began to open, and the second frame of what begins to fade.
afterAll(async () => {
  vi.useRealTimers()
  await vi.dynamicImportSettled()
  await closeMessages()
  await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))
})

// A busy machine may take longer than the usual second; a search ends as soon as it finds.
configure({ asyncUtilTimeout: 15_000 })

// A failed search prints the page; a few lines of it are enough.
process.env.DEBUG_PRINT_LIMIT ??= '2500'

// The control kit turns elements into text while it places popups; this DOM would print the whole page each time.
Element.prototype.toString = () => '[object Element]'

// This DOM opens no pages in frames, and would say so whenever a payment shows one.
domConsole.error = (...words: unknown[]) => {
  if (!String(words[0]).includes('Iframe page loading is disabled')) console.error(...words)
}

// The kit's validator would print each rule of a form that doesn't hold.
Object.assign(globalThis, { ASYNC_VALIDATOR_NO_WARNING: true })
