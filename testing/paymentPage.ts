import { waitFor } from '@testing-library/dom'
import { expect, onTestFinished, vi } from 'vitest'
import { http } from '@/core/http'

/**
 * Simulates the payment provider's page, which replaces the client in its window. The returned function waits until
 * the client opens the page, sends the result of the payment, if there is one, and returns to the client:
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
