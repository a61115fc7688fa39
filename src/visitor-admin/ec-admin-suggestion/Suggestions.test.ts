/*
 * Covers answering suggestions: validation, a colleague's reply arriving at different moments, a
 * lost answer, and filtering with pages. The tests change the demo service's book behind the
 * page's back to play the colleague, and read it to see what was stored. The order of these
 * changes and the page's own loading decides which case is tested.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, signInTo, waitFor, within } from '#testing'
import { suggestions } from '#demo/ec/visitors/suggestionBook'

const PATH = '/ec/admin/suggestion'

/**
 * Finds the row by its title, since each row has its own reply button, and returns the dialog's
 * queries with the text field, whose value the tests compare.
 */
async function openReply(title: string, user: Awaited<ReturnType<typeof openClient>>['user']) {
  await user.click(within((await screen.findByText(title)).closest('tr')!).getByText('回复'))
  const dialog = within(await screen.findByRole('dialog'))
  return { dialog, replyField: dialog.getByLabelText<HTMLTextAreaElement>('回复内容') }
}

it('the suggestions page saves a reply, and shows it to the visitor', async () => {
  const { user, auth, router, service } = await openClient(PATH, { as: 'manager' })
  const { dialog, replyField } = await openReply('希望讲解牌加上拼音', user)
  // Spaces alone count as an empty reply. They stay in the field, and the real text is typed after
  // them.
  await user.type(replyField, '   ')
  await user.click(dialog.getByText('提交回复'))
  await dialog.findByText('请输入回复内容')
  await user.type(replyField, '下月起，儿童步道的讲解牌先换。 ')
  await user.click(dialog.getByText('已处理'))
  await user.click(dialog.getByText('提交回复'))
  await screen.findByText('已回复')

  // Turns the same client into a visitor. This comes before the push, so the visitors' page loads
  // with the new session.
  auth.persist(await signInTo(service, 'tourist01'))
  await router.push('/ec/h5/suggestion')
  const [answer] = await screen.findAllByText('官方回复')
  const card = within(answer!.closest('section')!)
  card.getByText('希望讲解牌加上拼音')
  card.getByText('已处理')
  card.getByText('下月起，儿童步道的讲解牌先换。')
})

it('the suggestions page shows a colleague’s newer reply, and keeps the typed one', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  const book = suggestions(service.world.tenant(1))
  const { dialog, replyField } = await openReply('老码头厕所没有纸，地面湿滑', user)
  await user.type(replyField, '保洁已到场')
  // The change comes after the dialog has opened, so the page doesn't know of it when the reply is
  // submitted.
  book.change(6, { reply: '已铺防滑垫', status: 2 })

  await user.click(dialog.getByText('提交回复'))
  // The first submission saves nothing: it shows the colleague's reply and keeps the typed one.
  await dialog.findByText('已铺防滑垫')
  expect(replyField.value).toBe('保洁已到场')
  expect(book.get(6).reply).toBe('已铺防滑垫')

  // With the newer reply on display, a second submission counts as a decision to replace it.
  await user.click(dialog.getByText('提交回复'))
  await waitFor(() => expect(book.get(6)).toMatchObject({ reply: '保洁已到场', status: 2 }))
})

it('the suggestions page starts with the latest reply when the list is old, and confirms a saved one after a lost response', async () => {
  const { user, service, network } = await openClient(PATH, { as: 'manager' })
  const book = suggestions(service.world.tenant(1))
  // The list must be loaded before the book changes; otherwise it would already contain the new
  // reply and wouldn't be old.
  await screen.findByText('船票改签电话一直占线')
  book.change(3, { reply: '增开了两条线路', status: 2 })
  const { dialog, replyField } = await openReply('船票改签电话一直占线', user)
  // Typing has to wait for the latest reply, because the next text is added to its end.
  await waitFor(() => expect(replyField.value).toBe('增开了两条线路'))

  await user.type(replyField, '，欢迎再拨')
  // The reply is stored but its answer is lost, so the page has to confirm the result in another
  // way.
  network.intercept('/api/v1/ec/member/suggestion/3/reply', loseReply)
  await user.click(dialog.getByText('提交回复'))
  await screen.findByText('已回复')
  expect(book.get(3).reply).toBe('增开了两条线路，欢迎再拨')
})

it('the suggestions page filters only after a click on "查询", and then shows the last page with rows', async () => {
  const { user, network } = await openClient(PATH, {
    as: 'manager',
    prepare: ({ service }) => {
      const book = suggestions(service.world.tenant(1))
      // Twenty copies with the ids 100 to 119 fill the first page and push 观景台想要一个直饮水点 to the
      // second.
      for (let index = 0; index < 20; index++)
        book.add({ ...book.get(1), suggestionId: 100 + index, title: `建议 ${index}` })
    },
  })
  await screen.findByText('建议 19')
  await user.click(screen.getByText('2', { selector: '.number' }))
  await screen.findByText('观景台想要一个直饮水点')

  const callsBefore = network.calls.length
  await user.click(screen.getByRole('combobox', { name: '类型' }))
  await user.click(await screen.findByRole('option', { name: '投诉' }))
  // Choosing a type sends no request by itself.
  expect(network.calls).toHaveLength(callsBefore)
  await user.click(screen.getByText('查询'))
  await screen.findAllByText('共 3 条')
  screen.getByText('船票改签电话一直占线')
  // The search starts on the current page 2. Three matches don't reach that far, so a second
  // request fetches page 1.
  expect(network.calls.slice(callsBefore).map((call) => /page=\d/.exec(call)?.[0])).toEqual([
    'page=2',
    'page=1',
  ])
})
