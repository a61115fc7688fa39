/*
 * Drives the assistant's admin page as a manager would, from the trial chat through the personas
 * to the knowledge base. Each test opens its own client, acts through labels and visible texts,
 * and then checks the page, the records of the demo tenant, or both. Several tests drop a response
 * or cut a connection, because the page must then find out by itself whether the service has
 * acted, without adding a record twice or reporting a success that it can't confirm.
 */
import { expect, it } from 'vitest'
import { loseReply, loseReplyAndRecord, openClient, screen, waitFor, within } from '#testing'
import { knowledge } from '#demo/ec/assistant/knowledgeBook'
import { personas } from '#demo/ec/assistant/personaBook'
import { DEMO_TENANT_ID } from '#demo/core/world'

const PATH = '/ec/admin/ai'
const CHAT = '/api/v1/ec/ai/chat'

/**
 * The name is matched as a pattern because a tab's label can also hold a count, as in "投喂记录 5".
 */
async function open(tab: string) {
  const client = await openClient(PATH, { as: 'manager' })
  await client.user.click(await screen.findByRole('tab', { name: new RegExp(tab) }))
  return client
}

it('answers a trial question with its source, and lists it in the log', async () => {
  const { user, network } = await open('对话体验')
  const questionField = await screen.findByLabelText<HTMLTextAreaElement>('问题')
  // Spaces alone count as no question, so the page asks for one instead of sending them.
  await user.type(questionField, '   {Enter}')
  await screen.findByText('请输入问题')
  // Shift+Enter only breaks the line and Enter sends, so this is one question of two lines.
  await user.type(questionField, '停车场{Shift>}{Enter}{/Shift}怎么收费{Enter}')
  await screen.findByText('来源：内置问答 停车场怎么收费')
  const log = screen.getByText('问答日志').closest('section')!
  // The log may be updated later than the answer appears, so its first row is polled. The anchored
  // pattern also proves that the leading spaces typed before are gone.
  await waitFor(() => expect(log.querySelector('li')!.textContent).toMatch(/^停车场\n怎么收费.*30 元/))

  // With both answer and reply empty, the page has to fall back to content.
  network.intercept(CHAT, async () =>
    Response.json({ code: 200, data: { answer: '', reply: '', content: '备用' } }),
  )
  await user.type(questionField, '二{Enter}')
  await screen.findByText('备用')
  // The HTTP status is still 200 here; the code in the body alone makes this a failure.
  network.intercept(CHAT, async () => Response.json({ code: 1001, message: '模型没有应答' }))
  await user.type(questionField, '三{Enter}')
  await screen.findByText('模型没有应答')
  await screen.findByText('请求失败，请稍后重试。')
  await user.click(screen.getByText('清空'))
  await screen.findByText(/^向我提问/)
})

it('answers a trial question that is sent again after a lost response', async () => {
  const { user, network } = await open('对话体验')
  const reconnect = network.intercept(CHAT, loseReply)
  const questionField = await screen.findByLabelText('问题')
  await user.type(questionField, '停车费怎么算{Enter}')
  await screen.findByText('请求失败，请稍后重试。')
  reconnect()
  // The unknown outcome of the first attempt must not block the same question from being asked
  // again.
  await user.type(questionField, '停车费怎么算{Enter}')
  await screen.findByText('来源：内置问答 停车场怎么收费')
})

it('creates a disabled persona as disabled, even when the response to the upload is lost', async () => {
  const { user, service, network } = await open('数字人形象')
  // The service stores the persona, but the page gets no response and has to look the new record
  // up before it can report success.
  network.intercept('/api/v1/ec/ai/persona/upload', loseReply)
  await user.click(await screen.findByText('上传数字人'))
  const dialog = within(await screen.findByRole('dialog', { name: '上传数字人' }))
  await user.type(dialog.getByLabelText('名称'), '礁石')
  await user.click(dialog.getByText('停用'))
  await user.click(dialog.getByText('保存'))
  await screen.findByText('已保存')
  const newPersonas = personas(service.world.tenant(DEMO_TENANT_ID)).where(
    ({ personaName }) => personaName === '礁石',
  )
  // Status 0 is disabled. The list with one element also proves that the persona was created only
  // once.
  expect(newPersonas).toMatchObject([{ status: 0, avatarType: 'SVG' }])
  const card = within(await screen.findByRole('article', { name: '礁石' }))
  await card.findByText('停用')
})

it('disables a new persona whose upload is confirmed only by "查询结果"', async () => {
  const { user, service, network } = await open('数字人形象')
  await user.click(await screen.findByText('上传数字人'))
  const dialog = within(await screen.findByRole('dialog', { name: '上传数字人' }))
  await user.type(dialog.getByLabelText('名称'), '浪花')
  await user.click(dialog.getByText('停用'))
  // With the list failing too, the page can't look the persona up, so the result stays unknown
  // until "查询结果" is clicked after the reconnection.
  const reconnect = loseReplyAndRecord(network, '/api/v1/ec/ai/persona/upload', '/api/v1/ec/ai/persona/list')
  await user.click(dialog.getByText('保存'))
  await user.click(await screen.findByText('知道了'))
  reconnect()
  await user.click(await dialog.findByText('查询结果'))
  await screen.findByText('已保存')
  const newPersonas = personas(service.world.tenant(DEMO_TENANT_ID)).where(
    ({ personaName }) => personaName === '浪花',
  )
  // The choice of "停用" must still be applied when the upload is confirmed this late, not only on
  // the direct path.
  expect(newPersonas).toMatchObject([{ status: 0 }])
})

it('shows visitors the persona that was set as default', async () => {
  const { user, router } = await open('数字人形象')
  const card = within(await screen.findByRole('article', { name: '岩伯' }))
  await user.click(card.getByText('设为默认'))
  await screen.findByText('当前数字人：岩伯')
  // The button of the current default is disabled. Waiting for that makes sure the change has
  // arrived before the visitors' page is opened.
  await waitFor(() => expect(card.getByText('设为默认').closest('button')!.disabled).toBe(true))
  await router.push('/ec/h5/ai')
  await screen.findByText(/岩石里的故事我来讲/)
})

it('adds a text once when the response is lost, and adds nothing from an unreadable file', async () => {
  const { user, network, service } = await open('知识库')
  const content = await screen.findByLabelText('正文内容')
  await user.click(screen.getByRole('button', { name: '投喂' }))
  await screen.findByText('请填写正文内容')
  const reconnect = network.intercept('/api/v1/ec/ai/knowledge/feed/text', loseReply)
  await user.type(content, '灯塔周六晚上开放夜游，请在西门集合，带好手电筒。')
  await user.click(screen.getByRole('button', { name: '投喂' }))
  await screen.findByText('已投喂')
  reconnect()
  const newEntries = knowledge(service.world.tenant(DEMO_TENANT_ID)).where(({ title }) =>
    title.startsWith('灯塔周六'),
  )
  // No title was entered, so the entry gets the first 20 characters of its text, which end after
  // "带好". A second entry from a repeated request would make this list too long and fail the test.
  expect(newEntries).toMatchObject([
    { title: '灯塔周六晚上开放夜游，请在西门集合，带好', sourceType: 'TEXT' },
  ])

  const [fileInput] = document.querySelectorAll<HTMLInputElement>('input[accept*=".pdf"]')
  // The file has a PDF name and type but no readable text. Its name also shows that only the last
  // extension is dropped for the title.
  await user.upload(fileInput!, new File(['%PDF \0'], 'map.v2.pdf', { type: 'application/pdf' }))
  const dialog = within(await screen.findByRole('dialog', { name: '文档投喂' }))
  expect(dialog.getByLabelText<HTMLInputElement>('标题').value).toBe('map.v2')
  await user.click(dialog.getByText('开始投喂'))
  await screen.findByText(/^读不出文件里的文字/, { selector: '.el-message *' })
  expect(screen.queryByText('投喂完成')).toBeNull()
  await screen.findByText('投喂记录 5')
  // getByText throws when nothing matches, so this bare call checks that the dialog still offers
  // to start again after the failure.
  dialog.getByText('开始投喂')
})

it('asks before a menu click discards a text that is not saved yet', async () => {
  const { user, router } = await open('知识库')
  const content = await screen.findByLabelText<HTMLTextAreaElement>('正文内容')
  await user.type(content, '灯塔周六晚上开放夜游，请在西门集合，带好手电筒。')
  // The navigation stays pending until the question is answered; awaiting it here would keep the
  // test from ever reaching the click.
  void router.push('/ec/admin/ai-nearby')
  await user.click(await screen.findByText('继续填写'))
  // The field must be the same element as before: a form that was rebuilt would have lost the text
  // even though the path is right.
  expect([router.currentRoute.value.path, content.isConnected]).toEqual([PATH, true])
})

it('finds the new entry among 110 similar ones after a lost response, although an old one was deleted', async () => {
  const { user, network, service } = await open('知识库')
  const entries = knowledge(service.world.tenant(DEMO_TENANT_ID))
  // The content of these entries contains "夜游", so a search for that title matches them all and
  // needs more than one page of 100.
  const [old] = Array.from({ length: 110 }, (_, index) =>
    entries.add({ title: `须知 ${index}`, content: '夜游说明', sourceType: 'TEXT', status: 1 }),
  )
  // Removing one entry while another is added leaves the number of matches unchanged, so the new
  // entry can't be found by comparing counts.
  const reconnect = network.intercept('/api/v1/ec/ai/knowledge/feed/text', async (pass) => {
    entries.remove(old!.id)
    return loseReply(pass)
  })
  await user.type(await screen.findByLabelText('标题'), '夜游')
  await user.type(screen.getByLabelText('正文内容'), '夜游每周六开放。')
  await user.click(screen.getByRole('button', { name: '投喂' }))
  await screen.findByText('已投喂')
  reconnect()
  expect(entries.where(({ title }) => title === '夜游')).toHaveLength(1)
})

it('does not mistake entries with another title for a file whose response was lost', async () => {
  const { user, network } = await open('知识库')
  // This entry contains the title "停车" that is entered below, but isn't equal to it.
  await screen.findByText('停车场怎么收费', { selector: 'td *' })
  const [fileInput] = document.querySelectorAll<HTMLInputElement>('input[accept*=".pdf"]')
  await user.upload(fileInput!, new File(['灯塔周六夜游'], 'night.md'))
  const dialog = within(await screen.findByRole('dialog', { name: '文档投喂' }))
  const startButton = dialog.getByText('开始投喂')
  // The upload fails this time without leaving an entry, so any match reported later would be a
  // false one.
  network.disconnect('/api/v1/ec/ai/knowledge/feed/doc')
  await user.click(startButton)
  await user.click(await screen.findByText('知道了'))
  await waitFor(() => expect(startButton.closest('button')!.disabled).toBe(false))
  const title = dialog.getByLabelText('标题')
  await user.clear(title)
  await user.type(title, '停车')
  await user.click(startButton)
  // The search for "停车" does return the parking entry, but only an equal title may count as the
  // lost upload. The page therefore has to say that it still found nothing.
  await screen.findByText(/^刚才的操作仍没有查到/)
})

it('offers "重新加载" after a failed load instead of showing an empty list', async () => {
  await openClient(PATH, {
    as: 'manager',
    // The connection is cut before the page loads, so no list has older rows to fall back on.
    prepare({ network }) {
      network.disconnect('/api/v1/ec/ai/')
    },
  })
  await waitFor(() => expect(screen.getAllByText('重新加载')).toHaveLength(5))
  // An empty-list text would claim that there is no data, although the page only failed to get it.
  expect(screen.queryByText(/^暂无|^还没有/)).toBeNull()
  screen.getByText('当前数字人：内置形象')
  // The labels must be bare: a count of 0 after a failed load would be as misleading as an empty
  // list.
  expect(screen.getAllByRole('tab').map(({ textContent }) => textContent?.trim())).toEqual([
    '对话体验',
    '数字人形象',
    '知识库',
    '投喂记录',
    '模型库',
  ])
})
