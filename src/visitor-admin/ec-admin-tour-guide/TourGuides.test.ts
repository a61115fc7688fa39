/*
 * Tests creating, editing, deleting and filtering guides, with the demo service's guide table as
 * the reference for what was stored. Two tests deal with a lost answer: in one the guide was
 * stored, in the other it was not, and the page must tell these apart. Another changes a stored
 * guide while its form is open.
 */
import { expect, test } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { guides } from '#demo/ec/tourGuides/guideBook'

const PATH = '/ec/admin/tour-guide'

/**
 * Matches the name in its own element, so a message or question that mentions the guide isn't
 * taken for the row.
 */
const rowOf = async (name: string) =>
  within((await screen.findByText(name, { selector: '.person' })).closest('tr')!)

test('the tour guides page creates a guide once when the response is lost, with the languages in the chosen order', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'manager' })
  await user.click(await screen.findByText('新增导游'))
  await user.click(await screen.findByText('保存'))
  await screen.findByText('请输入姓名')
  await user.type(screen.getByLabelText('姓名'), '许听潮')
  await user.type(screen.getByLabelText('工号'), 'GD0005')
  // Enter accepts 英语 and 普通话. The unfinished 西班 has no Enter and is dropped when the focus moves
  // to another field, so the stored list goes on with 泰语.
  await user.type(screen.getByLabelText('擅长语种'), '英语{Enter}普通话{Enter}西班')
  await user.click(screen.getByLabelText('工号'))
  await user.type(screen.getByLabelText('擅长语种'), '泰语')
  // The path serves other requests too, so those pass through. For the creating request the
  // handler removes itself first, then lets the guide be stored and loses the answer; later
  // requests are undisturbed.
  const undo = network.intercept('/api/v1/ec/guide', async (pass) => {
    if (network.calls.at(-1) !== 'POST /api/v1/ec/guide') return pass()
    undo()
    return loseReply(pass)
  })
  await user.click(screen.getByText('保存'))
  await screen.findByText('导游已创建')

  const row = await rowOf('许听潮')
  for (const text of ['英语', '泰语', '200.00', '启用']) row.getByText(text)
  const added = guides(service.world.tenant(1)).where(({ staffNo }) => staffNo === 'GD0005')
  // An array with one element also proves that the guide was stored once. The certificate type and
  // the rating are the form's starting values.
  expect(added).toMatchObject([{ languages: '英语,普通话,泰语', certType: '导游证', rating: 4.9 }])
})

test('the tour guides page does not take a guide with a longer name for the one whose response was lost', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'manager' })
  // Doesn't wait for the result, because the first call is meant to fail.
  const add = async (name: string) => {
    await user.click(await screen.findByText('新增导游'))
    await user.type(await screen.findByLabelText('姓名'), name)
    await user.type(screen.getByLabelText('工号'), 'GD0005')
    await user.click(screen.getByText('保存'))
  }
  // The old dialog must be gone before the next one opens, or its fields would be found instead.
  const closed = () => waitFor(() => expect(screen.queryByLabelText('工号')).toBeNull())
  // Here the request is rejected without being passed on, so nothing is stored, unlike with
  // loseReply.
  const connect = network.intercept('/api/v1/ec/guide', (pass) =>
    network.calls.at(-1) === 'POST /api/v1/ec/guide' ? Promise.reject(new TypeError('lost')) : pass(),
  )
  await add('许潮')
  await user.click(await screen.findByText('知道了'))
  // Cancelling is possible once the failed save has been settled.
  await waitFor(() => expect(screen.getByText('取消').closest('button')!.disabled).toBe(false))
  await user.click(screen.getByText('取消'))
  await closed()
  connect()
  // 许潮生 begins with 许潮 and has the same staff number. Adding 许潮 afterwards must create a second
  // record instead of taking the longer name for the lost one.
  await add('许潮生')
  await closed()
  await add('许潮')
  await closed()
  const added = guides(service.world.tenant(1)).where(({ staffNo }) => staffNo === 'GD0005')
  expect(added.map(({ name }) => name)).toEqual(['许潮生', '许潮'])
})

test('the tour guides page shows a colleague’s change before saving', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  await user.click((await rowOf('陈望海')).getByText('编辑'))
  const intro = await screen.findByLabelText('简介')
  // This is the stored record itself, so setting its price below acts as a colleague's change, and
  // the last check reads the saved result from it.
  const guide = guides(service.world.tenant(1)).get(1003)
  await user.type(intro, '周一休息。')
  guide.price = 150
  await user.click(screen.getByText('保存'))
  await user.click(await screen.findByText('知道了'))
  // The first save stopped and took over the new price, shown with two decimals. The typed
  // introduction is kept and goes out with the second save.
  expect(screen.getByLabelText<HTMLInputElement>('价格(元/次)').value).toBe('150.00')
  await user.click(screen.getByText('保存'))
  await screen.findByText('导游已更新')
  expect(guide).toMatchObject({ price: 150, intro: expect.stringMatching(/周一休息。$/) })
})

test('the tour guides page finds disabled guides, and goes back a page when the last row of a page is deleted', async () => {
  const { user, network } = await openClient(PATH, {
    as: 'manager',
    prepare: ({ service }) => {
      const table = guides(service.world.tenant(1))
      // The copies run from 0 to 16 and bring about a second page. Their undefined id keeps them
      // from reusing 1001.
      for (let i = 0; i < 17; i++) table.add({ ...table.get(1001), guideId: undefined, name: `第 ${i} 位` })
    },
  })
  await user.click(await screen.findByText('2', { selector: '.el-pager li' }))
  // Waits until the first page has gone, so the row is looked up on the second.
  await waitFor(() => expect(screen.queryByText('第 16 位')).toBeNull())
  await user.click((await rowOf('林一舟')).getByText('删除'))
  await screen.findByText('确定删除导游「林一舟」吗？')
  await user.click(screen.getByText('删除', { selector: '.el-message-box__btns span' }))
  // A row from the first page appears again, which shows that the page went back after its last
  // row was deleted.
  await screen.findByText('第 16 位')

  await user.click(screen.getByLabelText('状态'))
  await user.click(await screen.findByText('停用', { selector: '.el-select-dropdown__item span' }))
  await user.click(screen.getByText('查询'))
  await screen.findByText('共 1 位导游')
  await rowOf('何若溪')
  expect(network.calls.at(-1)).toContain('status=0')
})
