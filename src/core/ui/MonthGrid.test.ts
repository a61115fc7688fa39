/*
 * Checks keyboard use of the month grid, with refs in the parent's place for the shown month and
 * the chosen day.
 */
import { screen } from '@testing-library/dom'
import user from '@testing-library/user-event'
import { createApp, h, ref } from 'vue'
import { expect, it } from 'vitest'
import MonthGrid from './MonthGrid.vue'

it('the arrow keys move through the days, also into the next month, and Enter chooses one', async () => {
  const month = ref('2026-08')
  const chosen = ref('2026-08-30')
  createApp(() =>
    h(MonthGrid, {
      month: month.value,
      'onUpdate:month': (next: string) => (month.value = next),
      selected: chosen.value,
      onChoose: (day: string) => (chosen.value = day),
    }),
  ).mount(document.body.appendChild(document.createElement('div')))

  // Right goes from 30 to 31 August, and down adds seven days, which gives 7 September.
  screen.getByRole('gridcell', { name: '30' }).focus()
  await user.keyboard('{ArrowRight}{ArrowDown}{Enter}')
  expect([month.value, chosen.value]).toEqual(['2026-09', '2026-09-07'])
  // The focus must have moved to the new month's cell too, or the next arrow key would go nowhere.
  expect(document.activeElement?.getAttribute('aria-selected')).toBe('true')
})
