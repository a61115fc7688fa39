/*
 * Exercises the rules list and the company form against the demo service, whose books the tests
 * also read and change directly. Several cases disturb the network: disconnect cuts a path off
 * until the function it returns is called, and intercept with loseReply lets a save happen but
 * loses its answer. Results are checked in the page, in the stored records or, after a router
 * push, on the visitors' pages.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { profileOf } from '#demo/ec/platformInfo/companyBook'
import { ruleArticles } from '#demo/ec/platformInfo/ruleBook'

const PATH = '/ec/admin/platform'
const RULES = '/ec/h5/platform-rule'

/**
 * The selector limits the match to table cells, so the same text in a dialog or a message isn't
 * taken for the row.
 */
const rowOf = async (title: string) =>
  within((await screen.findByText(title, { selector: 'td *' })).closest('tr')!)
/**
 * dispatchEvent returns false when a listener has called preventDefault, which is how a page asks
 * the browser to confirm leaving. The event must be cancelable, or the result would be false in
 * every case.
 */
const asksBeforeReload = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
const ruleTitles = () => [...document.querySelectorAll('.rule b')].map(({ textContent }) => textContent)

it('the platform info page shows visitors only the enabled rules', async () => {
  const { user, router } = await openClient(PATH, { as: 'manager' })
  await user.click((await rowOf('失物招领')).getByText('停用'))
  await screen.findByText('已停用')

  await user.click(screen.getByText('新增规则'))
  const dialog = within(await screen.findByRole('dialog', { name: '新增规则' }))
  await user.type(dialog.getByLabelText('规则编码'), 'RULE_TIDE')
  // Saved with just the code filled in, so the messages for the missing title and the missing text
  // must both appear. The dialog keeps the code for the second attempt.
  await user.click(dialog.getByText('保存'))
  await dialog.findByText('请填写规则编码与标题')
  await dialog.findByText('请填写规则正文')
  // The tags must appear to visitors as plain characters; if they were rendered as markup, the
  // search for the full title would find nothing.
  await user.type(dialog.getByLabelText('标题'), '赶海<b>安全</b>')
  // Two Enters leave an empty line, which splits the text into the two paragraphs counted below.
  await user.type(dialog.getByLabelText('正文'), '涨潮前离开。{Enter}{Enter}听从广播。')
  await user.click(dialog.getByText('保存'))
  await screen.findByText('已保存')
  await rowOf('赶海<b>安全</b>')

  await router.push(RULES)
  await user.click(await screen.findByText('赶海<b>安全</b>', { selector: '.rule b' }))
  await screen.findByText('听从广播。')
  expect([...document.querySelectorAll('.rule .paragraph')]).toHaveLength(2)
  // These absences are checked after the new rule has been found, when the visitors' list is known
  // to be loaded. Before that they would hold for an empty page too.
  expect(ruleTitles()).not.toContain('失物招领')
  expect(ruleTitles()).not.toContain('携带宠物入园规则（征求意见）')
  expect(screen.queryByText(/^其它/)).toBeNull()
})

it('the platform info page disables saving a rule until its text is loaded', async () => {
  let reconnect = () => {}
  const { user, service } = await openClient(PATH, {
    as: 'manager',
    prepare: ({ network }) => {
      // Keeps the function that restores the path. The rules list still loads while this path is
      // cut off, as the next step finds a row in it.
      reconnect = network.disconnect('/api/v1/ec/platform/rule/')
    },
  })
  await user.click((await rowOf('个人信息保护说明')).getByText('编辑'))
  const dialog = within(await screen.findByRole('dialog', { name: '编辑规则' }))
  const reloadButton = await dialog.findByText('重新加载')
  const save = dialog.getByText('保存').closest('button')!
  expect(save.disabled).toBe(true)
  // The title is edited while the text is still missing. The record at the end must hold this
  // title together with the loaded text, so loading may not overwrite what was typed.
  const title = dialog.getByLabelText('标题')
  await user.clear(title)
  await user.type(title, '个人信息说明')

  reconnect()
  await user.click(reloadButton)
  await waitFor(() => expect(save.disabled).toBe(false))
  await user.click(save)
  await screen.findByText('已保存')
  // The stored text still contains 常用出行人, so the save didn't replace it with an empty one.
  expect(ruleArticles(service.world.tenant(1)).get(1005)).toMatchObject({
    title: '个人信息说明',
    content: expect.stringContaining('常用出行人'),
  })
})

it('the platform info page keeps the other fields of a rule when the detail call returns only its text', async () => {
  const { user, service } = await openClient(PATH, {
    as: 'manager',
    prepare({ service: { world }, network }) {
      // Sets a distinctive status and order in the stored record, so a save that puts other values
      // in place of the nulls below is noticed.
      Object.assign(ruleArticles(world.tenant(1)).get(1005), { status: 0, sortOrder: 77 })
      // The answer has no title or version and has null for status and order. The page must take
      // these from what the list already gave it.
      network.intercept('/api/v1/ec/platform/rule/', async () =>
        Response.json({ code: 0, data: { content: '正文', status: null, sortOrder: null } }),
      )
    },
  })
  // A copy is needed: get gives access to the stored record itself, as the assignment in prepare
  // relies on, and the save could change that record before the comparison.
  const before = { ...ruleArticles(service.world.tenant(1)).get(1005) }
  await user.click((await rowOf('个人信息保护说明')).getByText('编辑'))
  // The text has to arrive before the other fields are edited and saved.
  await screen.findByDisplayValue('正文')
  await user.type(screen.getByLabelText('摘要'), '。')
  await user.click(screen.getByText('保存'))
  await screen.findByText('已保存')
  const { title, status, version, sortOrder } = before
  expect(ruleArticles(service.world.tenant(1)).get(1005)).toMatchObject({
    title,
    status,
    version,
    sortOrder,
    content: '正文',
  })
})

it('the platform info page creates a rule once when the response is lost, even among a hundred similar codes', async () => {
  const { user, network, service } = await openClient(PATH, {
    as: 'manager',
    prepare: ({ service }) => {
      const book = ruleArticles(service.world.tenant(1))
      // Adds TIDE_0 to TIDE_99, which all contain the code TIDE. After the lost answer, a search
      // that accepts partial matches or looks at one page of results could miss the new rule or
      // pick a wrong one. The undefined id keeps the copies from claiming the id 1005.
      for (let index = 0; index < 100; index++)
        book.add({ ...book.get(1005), id: undefined, ruleCode: `TIDE_${index}`, sortOrder: 0 })
    },
  })
  await user.click(await screen.findByText('新增规则'))
  await user.type(await screen.findByLabelText('规则编码'), 'TIDE')
  await user.type(screen.getByLabelText('标题'), '赶海安全')
  await user.type(screen.getByLabelText('正文'), '涨潮前离开。')
  // The service stores the rule but the page gets no answer, so 已保存 can appear only if the page
  // finds out that the save succeeded.
  network.intercept('/api/v1/ec/platform/admin/rule/save', loseReply)
  await user.click(screen.getByText('保存'))
  await screen.findByText('已保存')
  // Compares the whole code, so the hundred similar rules don't count. A blind second save would
  // make this two.
  expect(ruleArticles(service.world.tenant(1)).where(({ ruleCode }) => ruleCode === 'TIDE')).toHaveLength(1)
})

it('the platform info page asks before a long unsaved text is lost, and no longer after saving', async () => {
  const text = '涨潮前一小时离开礁石区，听从广播，看好老人与孩子。'
  const { user, router } = await openClient(PATH, { as: 'manager' })
  // Chooses to go on writing, then waits until the question has gone, so that the next call can't
  // click the button of the old one.
  const stay = async () => {
    await user.click(await screen.findByText('继续填写'))
    await waitFor(() => expect(screen.queryByText('继续填写')).toBeNull())
  }
  await user.click(await screen.findByText('新增规则'))
  await user.type(await screen.findByLabelText('正文'), text)
  expect(asksBeforeReload()).toBe(true)
  // Escape tries to close the dialog, which must bring up the question because of the long text.
  await user.keyboard('{Escape}')
  await stay()
  expect(screen.getByLabelText('正文')).toHaveProperty('value', text)
  // The cancel button closes the dialog without a question, and the dropped text no longer holds
  // up a reload.
  await user.click(screen.getByText('取消'))
  await waitFor(() => expect(screen.queryByLabelText('正文')).toBeNull())
  expect(asksBeforeReload()).toBe(false)

  await user.click(screen.getByText('公司介绍与资质', { selector: '[role=tab]' }))
  await user.type(await screen.findByLabelText('公司简介'), text)
  expect(asksBeforeReload()).toBe(true)
  await router.push('/ec/admin/theme')
  // The question is answered after the push has settled. The path must then still be that of this
  // page.
  await stay()
  expect(router.currentRoute.value.path).toBe(PATH)
  await user.click(screen.getByText('保存公司信息'))
  await screen.findByText('已保存')
  expect(asksBeforeReload()).toBe(false)
  // The same navigation as before now goes through without a question, because nothing is unsaved.
  await router.push('/ec/admin/theme')
  await screen.findByText('新增主题')
})

it('the platform info page shows the company form only after loading, and shows visitors the saved company', async () => {
  let reconnect = () => {}
  const { user, router, service, network } = await openClient(PATH, {
    as: 'manager',
    prepare: ({ network }) => {
      reconnect = network.disconnect('/api/v1/ec/platform/company')
    },
  })
  await user.click(await screen.findByText('公司介绍与资质', { selector: '[role=tab]' }))
  const reloadButton = await screen.findByText('重新加载')
  // Without the loaded company there is no save button, so an empty form can't overwrite the
  // stored data.
  expect(screen.queryByText('保存公司信息')).toBeNull()
  reconnect()
  await user.click(reloadButton)

  const save = await screen.findByText('保存公司信息')
  const name = screen.getByLabelText('公司全称')
  await user.clear(name)
  await user.click(save)
  await screen.findByText('请填写公司全称')
  await user.type(name, '澄湾文旅有限公司')
  // The page has an add button for qualifications and then one for honours; the destructuring
  // depends on that order.
  const [addQualification, addHonour] = screen.getAllByText('添加')
  await user.click(addQualification!)
  // The new line is the last one. It gets a number but no name, and writeOf in companyForm.ts
  // leaves out such lines.
  await user.type(screen.getAllByLabelText('证书编号').at(-1)!, 'NO-NAME-1')
  await user.click(addHonour!)
  await user.type(screen.getAllByLabelText('荣誉/案例名称').at(-1)!, '无障碍景区')

  // This save succeeds although its response is lost. The next one must not report it as a colleague's change.
  const restore = network.intercept('/api/v1/ec/platform/admin/company/save', loseReply)
  await user.click(save)
  // Looks at the stored profile, because the page has no answer that could tell when the first
  // save has arrived.
  await waitFor(() => expect(profileOf(service.world.tenant(1))?.companyName).toBe('澄湾文旅有限公司'))
  restore()
  // The button is disabled while the first save is being settled, and a click during that time
  // would have no effect.
  await waitFor(() => expect(save.closest('button')!.disabled).toBe(false))
  await user.click(save)
  await screen.findByText('已保存')
  // The line NO-NAME-1 has gone from the form after saving, which leaves two numbers. The
  // visitors' page counts the same two, and three honours including the titled new one.
  await waitFor(() => expect(screen.getAllByLabelText('证书编号')).toHaveLength(2))

  await router.push('/ec/h5/platform-company')
  await screen.findByText('澄湾文旅有限公司')
  await screen.findByText('荣誉与案例（3）')
  await screen.findByText('资质证书（2）')
})
