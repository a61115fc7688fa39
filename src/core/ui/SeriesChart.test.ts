/*
 * Renders the chart into a detached element and checks the SVG points and the labels that come
 * out. Rendering is synchronous, so the results can be read right after `draw`.
 */
import { createApp, h } from 'vue'
import { expect, it } from 'vitest'
import SeriesChart from './SeriesChart.vue'

function draw(props: InstanceType<typeof SeriesChart>['$props']): Element {
  const container = document.createElement('div')
  createApp(() => h(SeriesChart, props)).mount(container)
  return container
}
const linesOf = (container: Element) =>
  [...container.querySelectorAll('polyline')].map((line) => line.getAttribute('points'))

// The points run from x = 0 to 900, with y = 138 at the bottom and 18 at the top. In the first
// case 5 is half of 10, so it lies at 138 - 120 / 2 = 78. 500 of 1000 gives the same height,
// because each line has its own scale.
it.each([
  [
    'each line with a scale up to its largest value',
    [{ values: [0, 5, 10] }, { values: [0, 500, 1000] }],
    ['0,138.0 450,78.0 900,18.0', '0,138.0 450,78.0 900,18.0'],
  ],
  [
    'a single point in the middle, and a missing value as 0',
    [{ values: [3] }, { values: [null] }],
    ['450,18.0', '450,138.0'],
  ],
  ['only zeros at the bottom', [{ values: [0, '0'] }], ['0,138.0 900,138.0']],
  [
    'values below 1 with a smaller scale',
    [{ values: ['0.2', 0.1], minScaleEnd: 0.0001 }],
    ['0,18.0 900,78.0'],
  ],
  ['negative values inside the chart', [{ values: [-1, 1] }], ['0,138.0 900,18.0']],
])('the chart draws %s', (_, series, lines) => {
  const namedSeries = series.map((line, index) => ({ name: `${index}`, ...line }))
  expect(linesOf(draw({ series: namedSeries }))).toEqual(lines)
})

// With 30 points the middle label is 16, at index 30 / 2 = 15. With one or two points the middle
// coincides with another label, which must not appear twice.
it.each([
  [1, ['1']],
  [2, ['1', '2']],
  [7, ['1', '4', '7']],
  [30, ['1', '16', '30']],
])('the chart labels the first, the middle and the last of %i points', (count, shown) => {
  const values = Array.from({ length: count }, (_, index) => index + 1)
  const chart = draw({ series: [{ name: '人数', values }], labels: values.map(String) })
  expect([...chart.querySelectorAll('.labels span')].map((label) => label.textContent)).toEqual(shown)
})
