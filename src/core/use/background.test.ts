import { expect, it } from 'vitest'
import { inScreen } from '#testing/inScreen'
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
  ['a picture without an opacity', {}, '1'],
  ['a faint picture', { opacity: 35 }, '0.35'],
  ['a picture that is switched off', { enabled: false }, undefined],
  ['no picture', { url: '' }, undefined],
])('%s', async (_, reply, opacity) => {
  setCached('admin', null)
  const network = answer(reply)
  const { used } = inScreen(() => useBackground('admin'))
  await waitFor(() => expect(network.calls).toHaveLength(1))
  await waitFor(() => expect(used.style.value?.['--tp-bg-opacity']).toBe(opacity))
})

it('starts with the last known picture, and forgets it when the service fails', async () => {
  setCached('admin', picture)
  const network = answer({})
  network.disconnect('/api/')
  const { used } = inScreen(() => useBackground('admin'))
  expect(used.bg.value).toEqual(picture)

  await waitFor(() => expect(used.bg.value).toBeUndefined())
  expect(inScreen(() => useBackground('admin')).used.bg.value).toBeUndefined()
})

it('lets no picture address end the style value', () => {
  answer({})
  setCached('admin', { ...picture, url: '/a.png"); color: red; --x: url("' })
  const { used } = inScreen(() => useBackground('admin'))
  expect(used.style.value?.['--tp-bg-image']).toBe('url("/a.png\\"); color: red; --x: url(\\"")')
})
