/*
 * Checks in the opened client, with its router, that overlays close by themselves when another
 * page opens, and one at a time on "back". A question closed in this way resolves to false.
 */
import { expect, it } from 'vitest'
import { nextTick, ref } from 'vue'
import { openClient, screen, waitFor } from '#testing'
import { mountComposable } from '#testing/mountComposable'
import { confirmed } from '@/core/ui/actions'
import { useOverlay } from './overlays'

const open = () => openClient('/admin/modules', { as: 'manager' })

it('a question is answered with no when another page opens', async () => {
  const { router } = await open()
  const question = confirmed('删除「成人票」？')
  await screen.findByText('删除「成人票」？')
  await router.push('/admin/profile')
  expect(await question).toBe(false)
  await waitFor(() => expect(screen.queryByText('删除「成人票」？')).toBeNull())
})

it('"back" closes the topmost dialog first, and leaves the page when none is open', async () => {
  const { router } = await open()
  await router.push('/admin/profile')
  const dialog = ref(true)
  mountComposable(() => useOverlay(dialog))
  const question = confirmed('放弃修改？')
  await nextTick()

  router.back()
  expect([await question, dialog.value]).toEqual([false, true])
  // The extra step is added again in a timeout, because the dialog is still open. Without this
  // wait the next "back" would leave the page.
  await new Promise((resolve) => setTimeout(resolve))
  router.back()
  expect(dialog.value).toBe(false)
  expect(router.currentRoute.value.path).toBe('/admin/profile')
  // Gives the router time to listen again before the last "back".
  await new Promise((resolve) => setTimeout(resolve))
  router.back()
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/admin/modules'))
})
