/*
 * Goes from the ticket types to the orders with animations allowed, and records which headings
 * exist when the order data is requested.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

it('asks for the data of the next page while the one before still leaves', async () => {
  // Other tests run with reduced motion: there no page has to leave first.
  const wide = Object.assign(new EventTarget(), { matches: false }) as MediaQueryList
  const media = vi.spyOn(window, 'matchMedia').mockReturnValue(wide)
  onTestFinished(() => media.mockRestore())
  const titles = () => screen.queryAllByRole('heading', { level: 1 }).map(({ textContent }) => textContent)
  const { router, network } = await openClient('/admin/ticket/type', { as: 'manager' })
  await waitFor(() => expect(titles()).toEqual(['票型设置']))

  // A promise keeps only its first result, so later requests for the same address don't change the
  // recorded headings.
  const asked = new Promise((resolve) => {
    network.intercept('/api/v1/order/page', (pass) => (resolve(titles()), pass()))
  })
  await router.push('/admin/order/list')
  expect(await asked).toContain('票型设置')
  // The exact list also proves that the old page is removed once its exit has ended.
  await waitFor(() => expect(titles()).toEqual(['订单查询']))
})
