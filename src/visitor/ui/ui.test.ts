import { screen, waitFor, within } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { createApp, defineComponent, h, ref, type VNode } from 'vue'
import { ask, Button, Dialog, Field, Stepper, Tabs, toast } from '.'
import { PANEL_ID } from './panel'

let panel: HTMLElement

beforeEach(() => {
  panel = document.body.appendChild(document.createElement('div'))
  panel.id = PANEL_ID
})

/** Draws pieces as a screen inside the phone panel would. */
function draw(render: () => VNode | VNode[]) {
  const app = createApp(defineComponent(() => render))
  app.mount(panel.appendChild(document.createElement('div')))
  onTestFinished(() => app.unmount())
  return userEvent.setup()
}

describe('a dialog', () => {
  function drawForm() {
    const open = ref(false)
    const save = vi.fn()
    const user = draw(() => [
      h(Button, { onClick: () => (open.value = true) }, () => '修改'),
      h(
        Dialog,
        {
          modelValue: open.value,
          'onUpdate:modelValue': (to) => (open.value = to),
          title: '修改',
          onSubmit: save,
        },
        {
          default: () => h(Field, { label: '用户名' }),
          actions: () => [h(Button, () => '取消'), h(Button, { submit: true }, () => '确定')],
        },
      ),
    ])
    return { user, save }
  }

  it('keeps the keyboard while it is open, and gives it back', async () => {
    const { user } = drawForm()
    const opener = screen.getByRole('button', { name: '修改' })
    await user.click(opener)
    const dialog = await screen.findByRole('dialog', { name: '修改' })
    expect(panel.contains(dialog)).toBe(true)
    await waitFor(() => expect(document.activeElement).toBe(dialog))

    const stops = [
      within(dialog).getByLabelText('用户名'),
      within(dialog).getByText('取消'),
      within(dialog).getByText('确定'),
    ]
    for (const stop of [...stops, stops[0]]) {
      await user.tab()
      expect(document.activeElement).toBe(stop)
    }
    await user.tab({ shift: true })
    expect(document.activeElement).toBe(stops[2])

    await user.keyboard('{Escape}')
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
    expect(document.activeElement).toBe(opener)
  })

  it('is sent by Enter in a field', async () => {
    const { user, save } = drawForm()
    await user.click(screen.getByRole('button', { name: '修改' }))
    await user.type(await screen.findByLabelText('用户名'), '山海{Enter}')
    expect(save).toHaveBeenCalledTimes(1)
  })

  it('answers Escape alone when it lies over another', async () => {
    const { user } = drawForm()
    await user.click(screen.getByRole('button', { name: '修改' }))
    await screen.findByRole('dialog', { name: '修改' })
    const answer = ask('放弃修改吗？')
    await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('dialog', { name: '提示' })))
    await user.keyboard('{Escape}')
    expect(await answer).toBe(false)
    await waitFor(() => expect(screen.queryByText('放弃修改吗？')).toBeNull())
    screen.getByRole('dialog', { name: '修改' })
  })
})

it('takes only a yes for a yes', async () => {
  const user = userEvent.setup()
  const yes = ask('删除该地址？', { yes: '删除' })
  await user.click(await screen.findByRole('button', { name: '删除' }))
  expect(await yes).toBe(true)
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})

it('says one thing at a time, and each for long enough', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  toast('已加入购物车', 'success')
  await vi.advanceTimersByTimeAsync(2000)
  toast('库存不足，请减少数量', 'warning')
  await vi.advanceTimersByTimeAsync(1000)
  expect(screen.getByRole('status').textContent.trim()).toBe('库存不足，请减少数量')
  await vi.advanceTimersByTimeAsync(2000)
  expect(screen.getByRole('status').textContent.trim()).toBe('')
})

it('ignores a busy button without taking the keyboard from it', async () => {
  const pressed = vi.fn()
  const user = draw(() => h(Button, { busy: true, onClick: pressed }, () => '保存'))
  await user.click(screen.getByText('保存'))
  expect(pressed).not.toHaveBeenCalled()
  expect(document.activeElement).toBe(screen.getByText('保存'))
})

it('lets the keyboard reach and choose a tab, also while none is chosen', async () => {
  const chosen = ref('GONE')
  const tabs = [
    { key: 'TICKET', title: '门票' },
    { key: 'FOOD', title: '美食' },
  ]
  const user = draw(() =>
    h(Tabs<string>, {
      tabs,
      modelValue: chosen.value,
      'onUpdate:modelValue': (to: string) => (chosen.value = to),
    }),
  )
  await user.tab()
  expect(document.activeElement).toBe(screen.getByRole('tab', { name: '门票' }))
  await user.keyboard('{Enter}{ArrowRight}')
  await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('tab', { name: '美食' })))
  expect(chosen.value).toBe('FOOD')
})

describe('a stepper', () => {
  function drawStepper(start: number, max: number) {
    const value = ref(start)
    const user = draw(() =>
      h(Stepper, {
        label: '数量',
        max,
        modelValue: value.value,
        'onUpdate:modelValue': (to) => (value.value = to),
      }),
    )
    return { value, user }
  }

  it('stops at its limits', async () => {
    const { value, user } = drawStepper(2, 3)
    const [less, more] = [screen.getByLabelText('减少'), screen.getByLabelText('增加')]
    await user.click(more)
    await user.click(more)
    expect(value.value).toBe(3)
    for (let i = 0; i < 4; i++) await user.click(less)
    expect(value.value).toBe(1)
  })

  it.each([
    ['99', 5],
    ['0', 1],
    ['2.6', 3],
    ['', 4],
    ['many', 4],
  ])('makes of a typed "%s" %i', async (typed, expected) => {
    const { value, user } = drawStepper(4, 5)
    const input = screen.getByRole<HTMLInputElement>('textbox', { name: '数量' })
    await user.clear(input)
    if (typed) await user.type(input, typed)
    await user.tab()
    expect(value.value).toBe(expected)
    expect(input.value).toBe(String(expected))
  })
})
