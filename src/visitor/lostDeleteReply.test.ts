/*
 * Deletes an entry on each of three pages while the reply to the deletion is lost, and expects the
 * entry to vanish without a success message. A row names the page, the start of the entry's text,
 * its button, the path that loses its reply and the rest of the list's path, if that needs an
 * exception.
 */
import { expect, it } from 'vitest'
import { addMember, orderPass, passProducts } from '#demo/annualPasses/passBook'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

const VISITOR = 9

it.each([
  ['/ec/h5/address', '叶建国', '删除', '/api/v1/ec/address/', 'list'],
  ['/ec/h5/visitor', '叶**', '删除', '/api/v1/realname/visitor/remove', ''],
  ['/ec/h5/annual-pass', '110105********0040', '移除', '/api/v1/annual/pass/family/remove', ''],
])(
  '%s no longer shows a deleted entry, although the response was lost',
  async (path, name, action, calls, listCall) => {
    const { user, network } = await openClient(path, {
      as: 'tourist01',
      prepare({ service }) {
        const scope = service.world.tenant(1)
        const holder = { name: '叶初晴', certNo: '330203199405120025' }
        const product = passProducts(scope).all().at(-1)!
        const pass = orderPass(scope, { userId: VISITOR, orderNo: 'APO1', product, holder })
        // The third row finds this member by the masked number: 110105201901010040 is shown as
        // 110105********0040.
        addMember(scope, pass, { name: '叶小满', phone: '', relation: 'CHILD', certNo: '110105201901010040' })
      },
    })
    const shown = () => screen.queryByText((text) => text.startsWith(name))
    // Until the entry is shown, `closest` is called on null and throws, so `waitFor` tries again.
    const entry = (await waitFor(() => shown()!.closest<HTMLElement>('li, section')))!
    network.intercept(calls, loseReply)
    // The list's path begins like the deletion's, but its reply must arrive.
    if (listCall) network.intercept(calls + listCall, (pass) => pass())
    await user.click(within(entry).getByText(action))
    if (action === '删除') await user.click(await screen.findByText('确定'))
    await waitFor(() => expect(shown()).toBeNull())
    expect(screen.queryByText(/^(已删除|成员已移除)$/)).toBeNull()
  },
)
