/*
 * Runs the chart component with the real chart library on a fake canvas, and compares what the
 * library holds with the option that was passed in. `open` keeps the option in a `ref`, so that a
 * test can change it and wait for the chart to follow. The chart is created some time after
 * mounting, which is why the tests wait for it.
 */
import { waitFor } from '@testing-library/dom'
import { getInstanceByDom } from 'echarts/core'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref, type App } from 'vue'
import ChartBox from './ChartBox.vue'
import type { ChartOption } from './charts'

// The assertions read a real chart instance, so a mock of this module would leave them nothing to
// look at.
vi.unmock('./charts')

let app: App | undefined

/** Accepts every drawing command. The tests check the chart's options, not its pixels. */
const canvasContext: object = new Proxy(() => canvasContext, {
  // Each property is the context again, so chains of calls and reads of any depth work. Where a
  // number is needed, it converts to 0.
  get: (_, name) => (name === Symbol.toPrimitive ? () => 0 : canvasContext),
  // Without `true`, assigning a property such as `fillStyle` would throw in strict code.
  set: () => true,
})

beforeEach(() => {
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(canvasContext as never)
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(600)
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(300)
})

afterEach(() => {
  app?.unmount()
  vi.restoreAllMocks()
})

function open(start: ChartOption) {
  const option = ref(start)
  const host = document.body.appendChild(document.createElement('div'))
  app = createApp(() => h(ChartBox, { option: option.value }))
  app.mount(host)
  const canvas = host.querySelector<HTMLElement>('.canvas')!
  // `chart` is a function because no instance exists yet at this point.
  return { option, host, canvas, chart: () => getInstanceByDom(canvas) }
}

const line = (...data: number[]) => ({ type: 'line' as const, data })
const axes: ChartOption = { xAxis: { type: 'category' }, yAxis: {} }

test('the chart is drawn again after every change of its option, and disposed when the screen is left', async () => {
  const { option, canvas, chart } = open({ ...axes, series: [line(1, 2), line(3, 4)] })
  await waitFor(() => expect(chart()).toBeDefined())
  // Reads the data back from the chart, not from the `ref`, so it shows what was really applied.
  const drawn = () => (chart()!.getOption().series as { data: number[] }[]).map(({ data }) => data)
  expect(drawn()).toEqual([
    [1, 2],
    [3, 4],
  ])

  const series = option.value.series as { data: number[] }[]
  // Both changes are made inside the same option object, so a watcher of its identity alone would
  // miss them. The removed series must also vanish: merging the new option into the old one would
  // keep [3, 4].
  series[0]!.data[1] = 9
  series.pop()
  await waitFor(() => expect(drawn()).toEqual([[1, 9]]))

  const instance = chart()!
  app!.unmount()
  // Keeps `afterEach` from unmounting the same app again.
  app = undefined
  expect(instance.isDisposed()).toBe(true)
  expect(getInstanceByDom(canvas)).toBeUndefined()
})

test('the chart shows a text while it has no data', async () => {
  const { option, host, chart } = open({ ...axes, series: [line()] })
  expect(host.textContent).toContain('暂无数据')
  option.value = { ...axes, series: [line(1)] }
  await nextTick()
  expect(host.textContent).not.toContain('暂无数据')
  await waitFor(() => expect(chart()).toBeDefined())
})
