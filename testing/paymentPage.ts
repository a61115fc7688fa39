import { waitFor } from '@testing-library/dom'
import { expect, onTestFinished, vi } from 'vitest'
import { http } from '@/core/http'

/**
 * The payment side's page takes the whole window, which a test's browser doesn't let it. Gives what the visitor
 * does there before coming back, and gives the page's address:
 *
 *     const payThere = paymentPage()
 *     await payThere('paid')
 */
export function paymentPage() {
  const opened = vi.spyOn(location, 'assign').mockReturnValue()
  onTestFinished(() => opened.mockRestore())

  return async (result?: string): Promise<string> => {
    await waitFor(() => expect(opened).toHaveBeenCalled())
    const page = String(opened.mock.lastCall![0])
    opened.mockClear()
    if (result) await http.post(`${page}?result=${result}`)
    window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }))
    return page
  }
}
