import { expect, it } from 'vitest'
import { loseReply, openClient, screen, signedIn, waitFor, within } from '#testing'
import { suggestions } from '#demo/ec/visitors/suggestionBook'

const PATH = '/ec/admin/suggestion'

async function answerTo(title: string, user: Awaited<ReturnType<typeof openClient>>['user']) {
  await user.click(within((await screen.findByText(title)).closest('tr')!).getByText('回复'))
  const dialog = within(await screen.findByRole('dialog'))
  return { dialog, box: dialog.getByLabelText<HTMLTextAreaElement>('回复内容') }
}

it('answers a visitor, who reads it on the phone', async () => {
  const { user, auth, router, service } = await openClient(PATH, { as: 'manager' })
  const { dialog, box } = await answerTo('希望讲解牌加上拼音', user)
  await user.type(box, '   ')
  await user.click(dialog.getByText('提交回复'))
  await dialog.findByText('请输入回复内容')
  await user.type(box, '下月起，儿童步道的讲解牌先换。 ')
  await user.click(dialog.getByText('已处理'))
  await user.click(dialog.getByText('提交回复'))
  await screen.findByText('已回复')

  auth.persist(await signedIn(service, 'tourist01'))
  await router.push('/ec/h5/suggestion')
  const [answer] = await screen.findAllByText('官方回复')
  const card = within(answer!.closest('section')!)
  card.getByText('希望讲解牌加上拼音')
  card.getByText('已处理')
  card.getByText('下月起，儿童步道的讲解牌先换。')
})

it('shows what a colleague has answered meanwhile, and keeps what was typed', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  const book = suggestions(service.world.tenant(1))
  const { dialog, box } = await answerTo('老码头厕所没有纸，地面湿滑', user)
  await user.type(box, '保洁已到场')
  book.change(6, { reply: '已铺防滑垫', status: 2 })

  await user.click(dialog.getByText('提交回复'))
  await dialog.findByText('已铺防滑垫')
  expect(box.value).toBe('保洁已到场')
  expect(book.get(6).reply).toBe('已铺防滑垫')

  await user.click(dialog.getByText('提交回复'))
  await waitFor(() => expect(book.get(6)).toMatchObject({ reply: '保洁已到场', status: 2 }))
})

it('starts from the latest answer when its list is old, and finds its own when the reply is lost', async () => {
  const { user, service, network } = await openClient(PATH, { as: 'manager' })
  const book = suggestions(service.world.tenant(1))
  await screen.findByText('船票改签电话一直占线')
  book.change(3, { reply: '增开了两条线路', status: 2 })
  const { dialog, box } = await answerTo('船票改签电话一直占线', user)
  await waitFor(() => expect(box.value).toBe('增开了两条线路'))

  await user.type(box, '，欢迎再拨')
  network.intercept('/api/v1/ec/member/suggestion/3/reply', loseReply)
  await user.click(dialog.getByText('提交回复'))
  await screen.findByText('已回复')
  expect(book.get(3).reply).toBe('增开了两条线路，欢迎再拨')
})

it('filters only when told to, and shows the last filled page', async () => {
  const { user, network } = await openClient(PATH, {
    as: 'manager',
    prepare: ({ service }) => {
      const book = suggestions(service.world.tenant(1))
      for (let at = 0; at < 20; at++)
        book.add({ ...book.get(1), suggestionId: 100 + at, title: `建议 ${at}` })
    },
  })
  await screen.findByText('建议 19')
  await user.click(screen.getByText('2', { selector: '.number' }))
  await screen.findByText('观景台想要一个直饮水点')

  const asked = network.calls.length
  await user.click(screen.getByRole('combobox', { name: '类型' }))
  await user.click(await screen.findByRole('option', { name: '投诉' }))
  expect(network.calls).toHaveLength(asked)
  await user.click(screen.getByText('查询'))
  await screen.findAllByText('共 3 条')
  screen.getByText('船票改签电话一直占线')
  expect(network.calls.slice(asked).map((call) => /page=\d/.exec(call)?.[0])).toEqual(['page=2', 'page=1'])
})
