import { expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { waitFor } from '#testing'
import { inScreen } from '#testing/inScreen'
import { useLoad } from './load'

it('shows nothing of an area that was left, and asks for none as long as there is none', async () => {
  const area = ref<string>()
  const replies: Array<(spots: string[]) => void> = []
  const load = vi.fn((_: string) => new Promise<string[]>((resolve) => replies.push(resolve)))
  const { used } = inScreen(() => useLoad(load, { initial: [], of: () => area.value }))
  expect([load.mock.calls, used.busy.value]).toEqual([[], false])

  area.value = '主景区'
  await nextTick()
  replies[0]!(['观景台'])
  await waitFor(() => expect(used.data.value).toEqual(['观景台']))

  area.value = '栈道'
  await nextTick()
  expect([used.data.value, used.busy.value, load.mock.lastCall?.[0]]).toEqual([[], true, '栈道'])

  area.value = undefined
  await nextTick()
  replies[1]!(['海蚀洞'])
  await nextTick()
  expect([used.data.value, used.busy.value]).toEqual([[], false])
})
