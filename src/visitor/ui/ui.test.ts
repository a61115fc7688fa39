/*
 * Tests the visitor components through what a user can reach: roles, labels, the keyboard and the
 * focus. Components that need a parent are mounted by `draw`, with refs that play the parent's
 * state, so an event changes a ref and the ref redraws the component. Dialogs opened by a
 * function, such as `ask` or `showPictures`, mount themselves and need only the panel, which is
 * created before each test. Opening, closing and moving the focus take a moment, hence the many
 * waits.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { createApp, defineComponent, h, ref, type VNode } from 'vue'
import { ask, Button, Field, FormDialog, showNotice, Stepper, Switch, Tabs, toast } from '.'
import { askText } from './askText'
import { showPictures } from './showPictures'
import { PANEL_ID } from './panel'

let panel: HTMLElement

beforeEach(() => {
  // Dialogs are teleported to the element with this id, so it must exist before the first one
  // opens.
  panel = document.body.appendChild(document.createElement('div'))
  panel.id = PANEL_ID
})

/** Renders components inside the phone panel, as a screen does. */
function draw(render: () => VNode | VNode[]) {
  // The inner function is the render function. Vue tracks the refs it reads, so a test only sets a
  // ref to redraw.
  const app = createApp(defineComponent(() => render))
  app.mount(panel.appendChild(document.createElement('div')))
  onTestFinished(() => app.unmount())
  return userEvent.setup()
}

describe('FormDialog', () => {
  // Plays a screen with a button that opens the form. The form is removed only when it emits
  // `closed`, as with `v-if` in a template.
  function drawForm(save: () => unknown = vi.fn()) {
    const open = ref(false)
    const user = draw(() => [
      h(Button, { onClick: () => (open.value = true) }, () => '修改'),
      open.value
        ? h(FormDialog, { title: '修改', submit: save, onClosed: () => (open.value = false) }, () =>
            h(Field, { label: '用户名' }),
          )
        : h('i'),
    ])
    return { user, save, open: () => user.click(screen.getByRole('button', { name: '修改' })) }
  }
  const form = () => screen.findByRole('dialog', { name: '修改' })
  const isGone = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())

  it('keeps the focus while it is open, and returns it afterwards', async () => {
    const { user, open } = drawForm()
    await open()
    const dialog = await form()
    expect(panel.contains(dialog)).toBe(true)
    // The dialog itself has the focus, not its first field.
    await waitFor(() => expect(document.activeElement).toBe(dialog))

    const stops = [
      within(dialog).getByLabelText('用户名'),
      within(dialog).getByText('取消'),
      within(dialog).getByText('保存'),
    ]
    // Three Tabs pass the field and both buttons. The fourth wraps from the last button to the
    // field.
    for (const stop of [...stops, stops[0]]) {
      await user.tab()
      expect(document.activeElement).toBe(stop)
    }
    // Backwards from the field, the focus wraps to the last button.
    await user.tab({ shift: true })
    expect(document.activeElement).toBe(stops[2])

    await user.keyboard('{Escape}')
    await isGone()
    expect(document.activeElement).toBe(screen.getByRole('button', { name: '修改' }))
  })

  it('is sent once by Enter, cannot be closed meanwhile, and stays open after a failure', async () => {
    // Holds the `resolve` of the latest call of `save`, so the test decides when and how saving
    // ends.
    let end = (_done: boolean) => {}
    const { user, save, open } = drawForm(vi.fn(() => new Promise<boolean>((resolve) => (end = resolve))))
    await open()
    // The first Enter starts saving. The second Enter, Escape and the click on cancel all come
    // while it is still running.
    await user.type(await screen.findByLabelText('用户名'), '山海{Enter}{Enter}{Escape}')
    await user.click(screen.getByText('取消'))
    expect(save).toHaveBeenCalledTimes(1)
    await form()

    // False stands for a failed save: the form stays, and its cancel button works again.
    end(false)
    await waitFor(() => expect(screen.getByText<HTMLButtonElement>('取消').disabled).toBe(false))
    await user.click(screen.getByText('保存'))
    // The click before this called `save` again and so replaced `end`. Called any earlier, it
    // would settle the first promise a second time, which does nothing.
    end(true)
    await isGone()
  })

  it('ignores Escape while another dialog is open above it', async () => {
    const { user, open } = drawForm()
    await open()
    await form()
    const answer = ask('放弃修改吗？')
    // Once the question has the focus, it is the last open dialog, and the only one to react to
    // keys.
    await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('dialog', { name: '提示' })))
    await user.keyboard('{Escape}')
    // Escape answers the question with no. The form below it must still be open afterwards.
    expect(await answer).toBe(false)
    await waitFor(() => expect(screen.queryByText('放弃修改吗？')).toBeNull())
    await form()
  })
})

it('ask resolves to true after a click on yes', async () => {
  const user = userEvent.setup()
  const yes = ask('删除该地址？', { yes: '删除' })
  await user.click(await screen.findByRole('button', { name: '删除' }))
  expect(await yes).toBe(true)
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})

it('showNotice shows its text and the hotline until the visitor confirms it', async () => {
  const user = userEvent.setup()
  const confirmed = vi.fn()
  void showNotice('会员扣款 ¥20.00 未能退回', { hotline: '0574-66180000' }).then(confirmed)
  const notice = await screen.findByRole('dialog')
  expect(within(notice).getByRole('link').getAttribute('href')).toBe('tel:0574-66180000')
  // The parent of the dialog is the area around it. A click there must not count as confirmation.
  await user.click(notice.parentElement!)
  expect(confirmed).not.toHaveBeenCalled()
  await user.click(within(notice).getByRole('button', { name: '知道了' }))
  expect(confirmed).toHaveBeenCalledWith(true)

  const closed = showNotice('会员扣款已退回')
  await screen.findByText('会员扣款已退回')
  await user.keyboard('{Escape}')
  // Escape closes the notice and counts as having seen it, so the result is true here as well.
  expect(await closed).toBe(true)
})

it('askText shows the problem at the field until the text is valid', async () => {
  const user = userEvent.setup()
  const submit = vi.fn(() => true)
  const problemOf = (text: string) => (text.length < 2 ? '昵称需为 2~16 个字' : undefined)
  void askText({ title: '编辑昵称', label: '昵称', text: '海', problemOf, submit })
  const field = await screen.findByLabelText('昵称')
  // Unlike the form above, this dialog puts the focus straight into its field.
  await waitFor(() => expect(document.activeElement).toBe(field))
  // The click moves the focus to the button. The second round proves that the same problem, shown
  // again, brings it back to the field.
  for (let again = 0; again < 2; again++) {
    await user.click(screen.getByText('确定'))
    await screen.findByText('昵称需为 2~16 个字')
    expect(document.activeElement).toBe(field)
  }
  // Typing makes the text "海风 " and removes the message at once. `submit` then gets it without the
  // space.
  await user.type(field, '风 ')
  expect(screen.queryByText('昵称需为 2~16 个字')).toBeNull()
  await user.click(screen.getByText('确定'))
  expect(submit.mock.calls).toEqual([['海风']])
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})

it('Switch shows the value of its parent, also when the parent rejects a change', async () => {
  const isAllowed = ref(false)
  const on = ref(false)
  const user = draw(() =>
    h(
      Switch,
      { modelValue: on.value, 'onUpdate:modelValue': (to) => (on.value = to && isAllowed.value) },
      () => '接收通知',
    ),
  )
  const toggle = screen.getByRole<HTMLInputElement>('switch', { name: '接收通知' })
  await user.click(toggle)
  await waitFor(() => expect(toggle.checked).toBe(false))
  isAllowed.value = true
  await user.click(toggle)
  expect([toggle.checked, on.value]).toEqual([true, true])
})

it('showPictures focuses the pictures for the arrow keys, and closes by Escape', async () => {
  const user = userEvent.setup()
  const closed = showPictures(['/a.jpg', '/b.jpg'], 1)
  const pictures = await screen.findByRole('group', { name: '图片' })
  await waitFor(() => expect(document.activeElement).toBe(pictures))
  // Both pictures are in the group, although it starts at the second one.
  expect(pictures.querySelectorAll('img')).toHaveLength(2)
  await user.keyboard('{Escape}')
  // This resolves once the dialog has closed, so the next check needs no wait.
  await closed
  expect(screen.queryByRole('dialog')).toBeNull()
})

it('toast shows one message at a time, each for its full time', async () => {
  // With the fake clock, the test can step through seconds without waiting for them.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  toast('已加入购物车', 'success')
  await vi.advanceTimersByTimeAsync(2000)
  toast('库存不足，请减少数量', 'warning')
  // 3000 ms after the start. The first toast's timer would have ended at 2200 ms and cleared the
  // new text, had it not been cancelled.
  await vi.advanceTimersByTimeAsync(1000)
  expect(screen.getByRole('status').textContent.trim()).toBe('库存不足，请减少数量')
  // The second toast has 10 characters, or 900 ms, so the minimum of 2200 ms applies. It ends at
  // 4200 ms, and now it is 5000 ms.
  await vi.advanceTimersByTimeAsync(2000)
  expect(screen.getByRole('status').textContent.trim()).toBe('')
})

it('Button ignores clicks while it is busy, and keeps the focus', async () => {
  const onClick = vi.fn()
  const user = draw(() => h(Button, { busy: true, onClick }, () => '保存'))
  await user.click(screen.getByText('保存'))
  expect(onClick).not.toHaveBeenCalled()
  // A button with the `disabled` attribute could not take the focus, so being busy must work
  // without it.
  expect(document.activeElement).toBe(screen.getByText('保存'))
})

it('Tabs can be reached and changed with the keyboard, also while none is chosen', async () => {
  // Matches none of the tabs below. The first one must still be reachable by Tab.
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
  // Enter chooses the first tab, and the arrow key moves to the second and chooses it too.
  await user.keyboard('{Enter}{ArrowRight}')
  await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('tab', { name: '美食' })))
  expect(chosen.value).toBe('FOOD')
})

describe('Stepper', () => {
  // The value lives in a ref out here, as with `v-model` in a screen, and returns to the Stepper
  // with each change.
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
    // Already at 3, so this click changes nothing. Below, four clicks from 3 stop at 1.
    await user.click(more)
    expect(value.value).toBe(3)
    for (let i = 0; i < 4; i++) await user.click(less)
    expect(value.value).toBe(1)
  })

  // Numbers outside 1 to 5 move to the nearest limit, and 2.6 is rounded. An empty field or a word
  // brings back the 4 from before.
  it.each([
    ['99', 5],
    ['0', 1],
    ['2.6', 3],
    ['', 4],
    ['many', 4],
  ])('changes a typed "%s" to %i', async (typed, expected) => {
    const { value, user } = drawStepper(4, 5)
    const input = screen.getByRole<HTMLInputElement>('textbox', { name: '数量' })
    await user.clear(input)
    if (typed) await user.type(input, typed)
    // The typed text is checked after leaving the field. Both the value and the text in the field
    // must then be corrected.
    await user.tab()
    expect(value.value).toBe(expected)
    expect(input.value).toBe(String(expected))
  })
})
