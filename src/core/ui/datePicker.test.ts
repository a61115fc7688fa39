/*
 * Types dates into a freshly loaded picker and presses Enter, to check the parsing that works
 * without the calendar. The model is a `ref` that the picker updates, and its value is noted after
 * each Enter.
 */
import { fireEvent, screen } from '@testing-library/dom'
import { createApp, h, nextTick, ref } from 'vue'
import { expect, it, vi } from 'vitest'

it('a typed date is accepted before the calendar is loaded, but not a disabled one', async () => {
  // A new copy of the module, because other tests have already loaded the calendar of the usual one.
  const freshCopy = './datePicker?fresh'
  const { default: DatePicker } = await import(/* @vite-ignore */ freshCopy)
  const day = ref('2027-05-01')
  createApp(() =>
    h(DatePicker, {
      ariaLabel: '游玩日期',
      valueFormat: 'YYYY-MM-DD',
      // Disables the 3rd of each month, so the second typed date is refused.
      disabledDate: (at: Date) => at.getDate() === 3,
      modelValue: day.value,
      'onUpdate:modelValue': (next: string) => (day.value = next),
    }),
  ).mount(document.body.appendChild(document.createElement('div')))

  const input = screen.getByRole('combobox', { name: '游玩日期' })
  const daysAfterEnter: string[] = []
  const warnings = vi.spyOn(console, 'warn').mockReturnValue() // Element Plus logs refused dates.
  for (const text of ['2027-05-02', '2027-05-03']) {
    await fireEvent.input(input, { target: { value: text } })
    // Lets the picker take in the typed text before Enter confirms it.
    await nextTick()
    fireEvent.keyDown(input, { key: 'Enter', code: 'Enter' })
    daysAfterEnter.push(day.value)
  }
  warnings.mockRestore()
  // The second entry repeats the first, because a refused date leaves the model as it was.
  expect(daysAfterEnter).toEqual(['2027-05-02', '2027-05-02'])
})
