import { screen } from '@testing-library/dom'
import user from '@testing-library/user-event'
import { createApp, h, ref } from 'vue'
import { expect, it } from 'vitest'
import MonthGrid from './MonthGrid.vue'

it('is walked by the arrow keys, over the end of the month, and a day chosen with Enter', async () => {
  const month = ref('2026-08')
  const chosen = ref('2026-08-30')
  createApp(() =>
    h(MonthGrid, {
      month: month.value,
      'onUpdate:month': (next: string) => (month.value = next),
      chosen: chosen.value,
      onChoose: (day: string) => (chosen.value = day),
    }),
  ).mount(document.body.appendChild(document.createElement('div')))

  screen.getByRole('gridcell', { name: '30' }).focus()
  await user.keyboard('{ArrowRight}{ArrowDown}{Enter}')
  expect([month.value, chosen.value]).toEqual(['2026-09', '2026-09-07'])
  expect(document.activeElement?.getAttribute('aria-selected')).toBe('true')
})
