/*
 * Mounts the real picker in the page and drives it as a user would, through its labelled
 * comboboxes and its detail field. The `ref` in `open` plays the parent's model: what the picker
 * emits is written back to it, and a test can also assign it to imitate a change from outside. The
 * last mounted app is kept in `app`, so that it can be unmounted before the next test looks for
 * fields by name.
 */
import { findByRole, getByPlaceholderText, getByRole, waitFor } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test } from 'vitest'
import { createApp, h, nextTick, ref, type App } from 'vue'
import type { AddressParts } from '@/core/lib/address'
import AddressPicker from './AddressPicker.vue'

let app: App | undefined
afterEach(() => app?.unmount())

function open(start: string | Partial<AddressParts>, settings: object = {}) {
  const value = ref(start)
  const changes: AddressParts[] = []
  app = createApp(() =>
    h(AddressPicker, {
      modelValue: value.value,
      'onUpdate:modelValue': (next) => (value.value = next),
      onChange: (parts) => changes.push(parts),
      preview: true,
      ...settings,
    }),
  )
  app.mount(document.body.appendChild(document.createElement('div')))
  return { value, changes }
}

const user = userEvent.setup()
const field = (name: string) => getByRole(document.body, 'combobox', { name })
const detail = () => getByPlaceholderText<HTMLInputElement>(document.body, '详细地址（门牌号、楼栋等）')

/**
 * The option is awaited because the list may appear only after the click. `hidden: true` also
 * finds it where the DOM counts it as inaccessible.
 */
async function choose(name: string, option: string) {
  await user.click(field(name))
  await user.click(await findByRole(document.body, 'option', { name: option, hidden: true }))
}

test('a new address is split into its parts, but not while the user types in the detail field', async () => {
  const { value, changes } = open('浙江省杭州市西湖区')
  await user.type(detail(), '古镇路1号')
  expect(value.value).toBe('浙江杭州市西湖区古镇路1号')
  // "古镇路" contains 镇, so splitting the text on each key would cut off "古镇" as a town. The town
  // must stay empty.
  expect(changes.at(-1)).toMatchObject({ town: '', detail: '古镇路1号' })

  // A value from outside is split again: everything up to 周庄镇 goes to the other parts, and 全福路 is
  // left.
  value.value = '江苏省苏州市昆山市周庄镇全福路'
  await nextTick()
  expect(detail().value).toBe('全福路')
})

test('a new province clears the city, but not the district', async () => {
  const { value } = open({ province: '浙江', city: '杭州市', district: '西湖区' }, { mode: 'object' })
  await choose('省份', '江苏')
  expect(value.value).toEqual({ province: '江苏', city: '', district: '西湖区', town: '', detail: '' })
  await choose('地市', '苏州市')
  expect(value.value).toMatchObject({ city: '苏州市' })
})

test('a typed district is chosen with or without Enter, and stored for other address pickers', async () => {
  const { value } = open('')
  await user.type(field('县区'), '滨江区{Enter}')
  expect(value.value).toBe('滨江区')
  await user.type(field('县区'), '萧山区')
  // No Enter this time: leaving the field has to store the typed text.
  await user.tab()
  await waitFor(() => expect(value.value).toBe('萧山区'))
  // The latest choice comes first.
  expect(JSON.parse(localStorage.getItem('tp_addr_hints_v1')!).district).toEqual(['萧山区', '滨江区'])
})

test('the town is among the options for the district when it has no field of its own', async () => {
  open({ town: '周庄镇' }, { mode: 'object', withTown: false })
  await choose('县区/乡镇', '周庄镇')
})
