/*
 * Opens one admin page, moves to another with the transition switched on, and compares the
 * headings at the first request for orders with those at the end.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

it('the next page loads its data while the old page is still visible', async () => {
  // The test setup reduces motion, which would switch the transition off.
  const noMatch = Object.assign(new EventTarget(), { matches: false }) as MediaQueryList
  const media = vi.spyOn(window, 'matchMedia').mockReturnValue(noMatch)
  onTestFinished(() => media.mockRestore())
  const titles = () => screen.queryAllByRole('heading', { level: 1 }).map(({ textContent }) => textContent)
  const { router, network } = await openClient('/admin/ticket/type', { as: 'manager' })
  await waitFor(() => expect(titles()).toEqual(['票型设置']))

  // Set up before the navigation, or the request could be missed. The headings are read inside the
  // interceptor, before the request goes on.
  const titlesAtRequest = new Promise((resolve) => {
    network.intercept('/api/v1/order/page', (pass) => {
      resolve(titles())
      return pass()
    })
  })
  await router.push('/admin/order/list')
  // `toContain`, because the heading of the new page may be there as well.
  expect(await titlesAtRequest).toContain('票型设置')
  await waitFor(() => expect(titles()).toEqual(['订单查询']))
})
