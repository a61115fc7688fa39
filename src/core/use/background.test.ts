/*
 * Checks how a background gets from the service's reply, through the cache, into the CSS variables
 * of `useBackground`. The cache belongs to the module and outlives a test, so each test first sets
 * it; mounting then reads it at once and starts a load that replaces it.
 */
import { expect, it } from 'vitest'
import { mountComposable } from '#testing/mountComposable'
import { connect, waitFor } from '#testing'
import { createDemoService } from '#demo/index'
import type { SurfaceBackground } from '@/core/records/backgrounds'
import { setCached, useBackground } from './background'

const picture: SurfaceBackground = { surface: 'admin', surfaceName: '', url: '/a.png', enabled: true }

function answer(reply: Partial<SurfaceBackground>) {
  const network = connect(createDemoService())
  network.intercept('/api/v1/ui/bg/get', async () =>
    Response.json({ code: 0, data: { ...picture, ...reply } }),
  )
  return network
}

it.each([
  ['is opaque without an opacity', {}, '1'],
  ['has the opacity that the service sends, in percent', { opacity: 35 }, '0.35'],
  ['is not shown while it is disabled', { enabled: false }, undefined],
  ['is not shown without an address', { url: '' }, undefined],
])('the background %s', async (_, reply, opacity) => {
  // Without this, a picture cached by the case before would be shown until the load ends.
  setCached('admin', null)
  const network = answer(reply)
  const { used } = mountComposable(() => useBackground('admin'))
  // The style is also undefined before the load, so the cases that expect undefined would pass
  // without any request.
  await waitFor(() => expect(network.calls).toHaveLength(1))
  await waitFor(() => expect(used.style.value?.['--tp-bg-opacity']).toBe(opacity))
})

it('the background is the last loaded one at first, and none after the service has failed', async () => {
  setCached('admin', picture)
  const network = answer({})
  network.disconnect('/api/')
  const { used } = mountComposable(() => useBackground('admin'))
  expect(used.bg.value).toEqual(picture)

  await waitFor(() => expect(used.bg.value).toBeUndefined())
  // The failed load has deleted the cache entry too, so a second mount starts with nothing.
  expect(mountComposable(() => useBackground('admin')).used.bg.value).toBeUndefined()
})

it('an address with quotation marks can’t add styles', () => {
  answer({})
  setCached('admin', { ...picture, url: '/a.png"); color: red; --x: url("' })
  const { used } = mountComposable(() => useBackground('admin'))
  // Read before the load can replace the cached picture. The quotes are escaped, so the whole text
  // stays inside `url("…")`.
  expect(used.style.value?.['--tp-bg-image']).toBe('url("/a.png\\"); color: red; --x: url(\\"")')
})
