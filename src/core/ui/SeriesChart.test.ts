import { createApp, h } from 'vue'
import { expect, it } from 'vitest'
import SeriesChart from './SeriesChart.vue'

function drawn(props: InstanceType<typeof SeriesChart>['$props']): Element {
  const place = document.createElement('div')
  createApp(() => h(SeriesChart, props)).mount(place)
  return place
}
const linesOf = (place: Element) =>
  [...place.querySelectorAll('polyline')].map((line) => line.getAttribute('points'))

it.each([
  [
    'each line by its own largest value',
    [{ values: [0, 5, 10] }, { values: [0, 500, 1000] }],
    ['0,138.0 450,78.0 900,18.0', '0,138.0 450,78.0 900,18.0'],
  ],
  ['one point in the middle, none missing', [{ values: [3] }, { values: [null] }], ['450,18.0', '450,138.0']],
  ['nothing but zeros along the foot', [{ values: [0, '0'] }], ['0,138.0 900,138.0']],
  [
    'figures below 1 by a scale of their own',
    [{ values: ['0.2', 0.1], leastTop: 0.0001 }],
    ['0,18.0 900,78.0'],
  ],
  ['figures below zero above the foot', [{ values: [-1, 1] }], ['0,138.0 900,18.0']],
])('draws %s', (_, series, lines) => {
  expect(linesOf(drawn({ series: series.map((one, at) => ({ name: `${at}`, ...one })) }))).toEqual(lines)
})

it.each([
  [1, ['1']],
  [2, ['1', '2']],
  [7, ['1', '4', '7']],
  [30, ['1', '16', '30']],
])('names the first, the middle and the last of %i points', (count, shown) => {
  const values = Array.from({ length: count }, (_, at) => at + 1)
  const place = drawn({ series: [{ name: '人数', values }], labels: values.map(String) })
  expect([...place.querySelectorAll('.labels span')].map((label) => label.textContent)).toEqual(shown)
})
