import { configure } from '@testing-library/dom'
import { disposePinia, getActivePinia } from 'pinia'
import { afterAll, afterEach, beforeEach, vi } from 'vitest'
import { nextTick, render } from 'vue'
import { clearUnstored } from '@/core/lib/storage'
import { clearSettings } from '@/core/settings'
import { consoleFeedback } from '@/core/ui/consoleFeedback'
import { clearUnanswered } from '@/core/use/once'
import { closeOverlays } from '@/core/use/overlays'
import { setFeedback } from '@/core/use/feedback'
import { clearDrafts } from '@/visitor/shared/draft'
import { clearUnderWay } from '@/visitor/shared/payments/startedPayments'

// The test DOM has no canvas. `ChartBox.test.ts` has its own mock; the options of charts have tests of their own.
vi.mock('@/core/ui/charts', () => ({
  createChart: () => ({ setOption() {}, resize() {}, dispose() {}, on() {} }),
}))

// A call that still runs after its test must fail, and not reach a server that happens to run on this machine.
globalThis.fetch = () => Promise.reject(new TypeError('no service is connected'))

// Messages stay open when their page closes. They would be grouped with equal ones of the next test, and one that
// closes after the last test would find no document.
async function closeMessages() {
  const toast = document.querySelector('.toast-container')
  if (toast) render(null, toast)
  if (!document.querySelector('.el-message, .el-notification')) return
  const { ElMessage, ElNotification } = await import('element-plus')
  ElMessage.closeAll()
  ElNotification.closeAll()
  await nextTick()
}

afterEach(async () => {
  // A dialog that is still open would catch the keyboard input of later tests.
  closeOverlays()
  await closeMessages()
  document.body.innerHTML = ''
})

// Modules keep their state also for the next test file, where another order can have the same number.
function resetModules() {
  clearUnstored()
  clearUnanswered()
  clearUnderWay()
  clearDrafts()
  clearSettings() // They contain the demo accounts, whose passwords differ for each service.
}
resetModules() // A file may read the park's date before its first test.

// Not at the end of a test: its client is still open then, and would open the login page without its session.
beforeEach(async () => {
  await vi.dynamicImportSettled() // Lazy components that still load need the stores.
  localStorage.clear()
  resetModules()
  sessionStorage.clear()
  setFeedback(consoleFeedback) // The default, until the visitor app sets its own.
  // The store of a full cart would ask before the next client closes, also in another test file.
  const stores = getActivePinia()
  if (stores) disposePinia(stores)
})

// Also waits for a page that the last test only began to open, and for messages that are still closing.
afterAll(async () => {
  vi.useRealTimers()
  await vi.dynamicImportSettled()
  await closeMessages()
  await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))
})

// A busy machine may need more than the default of one second. A search ends as soon as it finds the element.
configure({ asyncUtilTimeout: 15_000 })

// A failed search prints the page. This limits the output.
process.env.DEBUG_PRINT_LIMIT ??= '2500'

// Element Plus converts elements to text while it places popups. This DOM would print the whole page each time.
Element.prototype.toString = () => '[object Element]'

// Without this, Element Plus's validator prints each rule that a form breaks.
Object.assign(globalThis, { ASYNC_VALIDATOR_NO_WARNING: true })
