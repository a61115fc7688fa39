/*
 * Types into a searchable Element Plus select and presses Enter without any arrow key, with
 * `ElementPlusRoot` around the select as its host. `gate` holds the model value, so it shows
 * whether Enter has taken an option or left "east".
 */
import { ElOption, ElSelect } from 'element-plus'
import { expect, it, onTestFinished } from 'vitest'
import { createApp, h, ref, withCtx, type VNode } from 'vue'
import userEvent from '@testing-library/user-event'
import { screen, waitFor } from '#testing'
import ElementPlusRoot from './ElementPlusRoot.vue'

it.each([
  ['南', 'south'],
  ['门', 'east'], // Several options match, so the old one stays.
])('after typing %s, Enter selects %s', async (typed, selected) => {
  const gate = ref('east')
  const select = () =>
    h(
      ElSelect,
      {
        filterable: true,
        modelValue: gate.value,
        'onUpdate:modelValue': (value: string) => (gate.value = value),
      },
      withCtx(() => [
        h(ElOption, { value: 'east', label: '东门' }),
        h(ElOption, { value: 'south', label: '南门' }),
        h(ElOption, { value: 'west', label: '西门' }),
      ]) as () => VNode[],
    )
  const app = createApp(() => h(ElementPlusRoot, null, select))
  app.mount(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => app.unmount())

  const user = userEvent.setup()
  await user.click(screen.getByRole('combobox'))
  await user.keyboard(typed)
  const shown = () => screen.queryAllByRole('option').map(({ textContent }) => textContent)
  // Enter must wait for the filter, since it acts on the options that are visible at that moment.
  // 南 is only in 南门, which leaves one; 门 is in all three labels, which leaves three.
  await waitFor(() => expect(shown()).toHaveLength(typed === '南' ? 1 : 3))
  await user.keyboard('{Enter}')
  expect(gate.value).toBe(selected)
})
