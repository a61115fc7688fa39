/*
 * Follows one `useLoad` through a changing selection, with replies that the test sends by hand, so
 * it can check the state while a request is still open.
 */
import { expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { waitFor } from '#testing'
import { mountComposable } from '#testing/mountComposable'
import { useLoad } from './load'

it('data of an area is removed when another one is chosen, and not loaded while none is chosen', async () => {
  const area = ref<string>()
  const sendReply: Array<(spots: string[]) => void> = []
  const load = vi.fn((_: string) => new Promise<string[]>((resolve) => sendReply.push(resolve)))
  const { used } = mountComposable(() => useLoad(load, { initial: [], params: () => area.value }))
  expect([load.mock.calls, used.busy.value]).toEqual([[], false])

  area.value = '主景区'
  await nextTick()
  sendReply[0]!(['观景台'])
  await waitFor(() => expect(used.data.value).toEqual(['观景台']))

  area.value = '栈道'
  await nextTick()
  expect([used.data.value, used.busy.value, load.mock.lastCall?.[0]]).toEqual([[], true, '栈道'])

  area.value = undefined
  await nextTick()
  // This reply comes after the choice was emptied. `reload` has raised the request count by then,
  // so `isNewest` is false and the list stays empty.
  sendReply[1]!(['海蚀洞'])
  await nextTick()
  expect([used.data.value, used.busy.value]).toEqual([[], false])
})
