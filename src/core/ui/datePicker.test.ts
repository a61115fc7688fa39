import { fireEvent, screen } from '@testing-library/dom'
import { createApp, h, nextTick, ref } from 'vue'
import { expect, it, vi } from 'vitest'

it('takes a typed day though the calendar has not come yet', async () => {
  // A copy of its own, which has never fetched its calendar.
  const fresh = './datePicker?fresh'
  const { default: DatePicker } = await import(/* @vite-ignore */ fresh)
  const day = ref('2027-05-01')
  createApp(() =>
    h(DatePicker, {
      ariaLabel: '游玩日期',
      valueFormat: 'YYYY-MM-DD',
      disabledDate: (at: Date) => at.getDate() === 3,
      modelValue: day.value,
      'onUpdate:modelValue': (next: string) => (day.value = next),
    }),
  ).mount(document.body.appendChild(document.createElement('div')))

  const box = screen.getByRole('combobox', { name: '游玩日期' })
  const typed: string[] = []
  const warnings = vi.spyOn(console, 'warn').mockReturnValue() // The kit says there what it refuses.
  for (const text of ['2027-05-02', '2027-05-03']) {
    await fireEvent.input(box, { target: { value: text } })
    await nextTick()
    fireEvent.keyDown(box, { key: 'Enter', code: 'Enter' })
    typed.push(day.value)
  }
  warnings.mockRestore()
  expect(typed).toEqual(['2027-05-02', '2027-05-02'])
})
