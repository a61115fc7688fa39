/*
 * Checks how the console talks to its user around calls: the result and messages of `attempt`, the
 * answers of dialogs, and the lock of a busy button. Some dialogs are opened directly; others are
 * reached by clicking through real screens, with the recorded network calls showing whether
 * anything was sent. Several tests wait for a fixed time, since the absence of an effect can't be
 * awaited.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import user from '@testing-library/user-event'
import { describe, expect, it, vi } from 'vitest'
import { openClient } from '#testing'
import { ApiError } from '@/core/http'
import { useBusy } from '@/core/use/busy'
import { mayDiscard } from '@/core/use/leaveQuestion'
import { UNSEEN_MS } from '@/core/use/clickGuard'
import { informOfChange } from '@/core/use/recordForm'
import { attempt, confirmed } from './actions'

describe('attempt', () => {
  // Callers can tell success from failure by truthiness alone, because the reply is wrapped in an
  // object. A bare `0` or `''` would look like a failure.
  it.each([undefined, null, 0, '', false])('returns a truthy result for the reply %s', async (reply) => {
    const result = await attempt(() => Promise.resolve(reply), '保存失败')
    expect(result).toEqual({ reply })
    expect(Boolean(result)).toBe(true)
  })

  it('shows the text of a refusal by the service', async () => {
    const refused = () => Promise.reject(new ApiError({ code: 3101, msg: '该票型已有订单，不能删除' }))
    expect(await attempt(refused, '删除失败')).toBeUndefined()
    expect(screen.getByText('该票型已有订单，不能删除')).toBeTruthy()
  })

  it('shows its own text for a fault of the client, and logs the fault', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    const fault = new TypeError('x is undefined')
    // Thrown before any promise exists, so `attempt` has to catch this as well as a rejection.
    await attempt(() => {
      throw fault
    }, '保存失败')
    expect(screen.getByText('保存失败')).toBeTruthy()
    expect(log).toHaveBeenCalledWith(fault)
    log.mockRestore()
  })
})

describe('a dialog', () => {
  // The answer must follow the button's text in both modes, even though `cautious` makes the
  // refusing button the main one.
  it.each([
    ['确定', true, {}],
    ['取消', false, {}],
    ['确定', true, { cautious: true }],
    ['取消', false, { cautious: true }],
  ])('closed by %s resolves to %s, with the options %o', async (button, answer, options) => {
    const question = confirmed('删除「成人票」？', options)
    await user.click(await screen.findByRole('button', { name: button }))
    expect(await question).toBe(answer)
  })

  // Each case has a screen, a text that finds the row, and the action to click in it.
  it.each([
    ['/ec/admin/order/refund', /拍错规格/, '通过'],
    ['/ec/admin/distribution', '渔火民宿联盟', '结算'],
    ['/ec/admin/order/verify', /^EC\d+/, '核销'],
    ['/ec/admin/appointment/record', '待核销', '核销'],
    ['/admin/team-review', '待审核', '取消'],
    ['/admin/repair-order', 'ZZ-M01', '取消'],
    ['/admin/users', 'seller01', '停用'],
    ['/admin/agency', /旅行社$/, '删除'],
  ])('on %s closed by 取消 sends nothing: %s, %s', async (path, text, action) => {
    const { network } = await openClient(path, { as: 'manager', now: '2027-03-09 09:30' })
    const row = (await screen.findAllByText(text, { selector: 'td *' }))[0]!.closest('tr')!
    // Loading a screen only reads, so everything except GET counts as a write.
    const writes = () => network.calls.filter((call) => !call.startsWith('GET'))
    const before = writes()
    // The last match is taken, because the same word may also stand elsewhere in the row.
    await user.click(within(row).getAllByText(action).at(-1)!)
    // Found by position, not by text: in two of the cases the action itself is called 取消, so the
    // text would be ambiguous.
    await user.click(await waitFor(() => document.querySelector('.el-message-box__btns button')!))
    // Gives a call that was wrongly sent time to be recorded.
    await new Promise((resolve) => setTimeout(resolve, 100))
    expect(writes()).toEqual(before)
  })

  it('about unsaved input keeps the input when Enter or Escape is pressed', async () => {
    for (const key of ['{Enter}', '{Escape}']) {
      const question = mayDiscard()
      // Enter presses the focused button, so the key has to wait until 继续填写 has the focus.
      await waitFor(() => expect(document.activeElement?.textContent).toBe('继续填写'))
      await user.keyboard(key)
      expect(await question).toBe(false)
    }
  })

  it('that reports the result of a call is closed by Escape, but not by Enter', async () => {
    const closed = vi.fn()
    void informOfChange().then(closed)
    await screen.findByRole('button', { name: '知道了' })
    // Past this delay, Enter isn't ignored just because the dialog is new. The test then shows
    // that it never closes the notice.
    await new Promise((resolve) => setTimeout(resolve, UNSEEN_MS + 100))
    await user.keyboard('{Enter}')
    expect(closed).not.toHaveBeenCalled()
    await user.keyboard('{Escape}')
    await waitFor(() => expect(closed).toHaveBeenCalled())
  })
})

describe('a busy button', () => {
  it('ignores a second click, and works again after a failure', async () => {
    const { busy, busyWhile } = useBusy()
    // Replaced by the `reject` of the promise once `save` runs, so the test decides when the call
    // fails.
    let fail = (_: Error) => {}
    const save = vi.fn(() => new Promise((_, reject) => (fail = reject)))
    // Not awaited, so that it is still pending at the second click.
    const first = busyWhile(save)
    // Returns without calling `save`. A second run would hang here, because nothing settles its
    // promise.
    await busyWhile(save)
    expect([save.mock.calls.length, busy.value]).toEqual([1, true])
    fail(new Error('断线'))
    // The failure still reaches the first caller; the lock doesn't swallow it.
    await expect(first).rejects.toThrow('断线')
    expect(busy.value).toBe(false)
  })
})
