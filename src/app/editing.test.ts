import { expect, it, vi } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

/** The text of the button that saves a dialog. */
const IN_DIALOG = { selector: '.form-dialog footer span' }

/** The buttons that edit a row. Element Plus renders them once more in a hidden element, which belongs to no row. */
const editButtons = () =>
  screen
    .getAllByText('编辑')
    .filter((text) => !text.closest('.hidden-columns') && !text.closest('button')!.disabled)

// A form sends all fields of a record. A user who only corrects a phone number must not change the others by it, for
// example open a closed shop again.
it.each([
  ['/admin/agency'],
  ['/admin/device'],
  ['/admin/ota'],
  ['/admin/repair-staff'],
  ['/admin/ticket/schedule'],
  ['/admin/ticket/type'],
  ['/cloud/ec/package', 'admin'],
  ['/cloud/tenant', 'admin'],
  ['/ec/admin/ai'],
  ['/ec/admin/ai-nearby'],
  ['/ec/admin/appointment/project'],
  ['/ec/admin/drive'],
  ['/ec/admin/facility'],
  ['/ec/admin/guide/poi'],
  ['/ec/admin/guide/route'],
  ['/ec/admin/module'],
  ['/ec/admin/platform'],
  ['/ec/admin/product/list'],
  ['/ec/admin/product/section'],
  ['/ec/admin/skin'],
  ['/ec/admin/theme'],
  ['/ec/admin/tour-guide'],
  ['/ec/admin/welcome'],
])('the form on %s doesn’t change a record that is saved without an edit', async (path, as = 'manager') => {
  const replies = new Map<string, string>()
  const { user, network } = await openClient(path, {
    as,
    now: '2027-03-02 09:00', // Nothing may change by itself.
    prepare() {
      const send = fetch
      vi.stubGlobal('fetch', async (path: string, init?: RequestInit) => {
        const reply = await send(path, init)
        if (init?.method === 'GET') replies.set(path, await reply.clone().text())
        return reply
      })
    },
  })
  await waitFor(() => expect(editButtons()).not.toEqual([]))
  await network.answered()
  const before = [...replies]
  for (let index = 0; index < Math.min(5, editButtons().length); index++) {
    await user.click(editButtons()[index]!)
    const save = await screen.findByText('保存', IN_DIALOG)
    await network.answered()
    await user.click(save)
    await waitFor(() => expect(screen.queryByText('保存', IN_DIALOG)).toBeNull())
    await network.answered()
  }
  for (const [path, reply] of before)
    expect(JSON.parse(replies.get(path)!).data, path).toMatchObject(JSON.parse(reply).data)
})
