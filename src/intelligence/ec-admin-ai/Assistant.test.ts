import { expect, it } from 'vitest'
import { loseReply, loseTrack, openClient, screen, waitFor, within } from '#testing'
import { knowledge } from '#demo/ec/assistant/knowledgeBook'
import { personas } from '#demo/ec/assistant/personaBook'
import { DEMO_TENANT_ID } from '#demo/core/world'

const PATH = '/ec/admin/ai'
const CHAT = '/api/v1/ec/ai/chat'

async function open(tab: string) {
  const client = await openClient(PATH, { as: 'manager' })
  await client.user.click(await screen.findByRole('tab', { name: new RegExp(tab) }))
  return client
}

it('answers on trial, says where from, and has it in the log', async () => {
  const { user, network } = await open('对话体验')
  const box = await screen.findByLabelText<HTMLTextAreaElement>('问题')
  await user.type(box, '   {Enter}')
  await screen.findByText('请输入问题')
  await user.type(box, '停车场{Shift>}{Enter}{/Shift}怎么收费{Enter}')
  await screen.findByText('来源：内置问答 停车场怎么收费')
  const log = screen.getByText('问答日志').closest('section')!
  await waitFor(() => expect(log.querySelector('li')!.textContent).toMatch(/^停车场\n怎么收费.*30 元/))

  network.intercept(CHAT, async () =>
    Response.json({ code: 200, data: { answer: '', reply: '', content: '备用' } }),
  )
  await user.type(box, '二{Enter}')
  await screen.findByText('备用')
  network.intercept(CHAT, async () => Response.json({ code: 1001, message: '模型没有应答' }))
  await user.type(box, '三{Enter}')
  await screen.findByText('模型没有应答')
  await screen.findByText('请求失败，请稍后重试。')
  await user.click(screen.getByText('清空'))
  await screen.findByText(/^向我提问/)
})

it('answers a question on trial that is asked again because the answer got lost', async () => {
  const { user, network } = await open('对话体验')
  const reconnect = network.intercept(CHAT, loseReply)
  const box = await screen.findByLabelText('问题')
  await user.type(box, '停车费怎么算{Enter}')
  await screen.findByText('请求失败，请稍后重试。')
  reconnect()
  await user.type(box, '停车费怎么算{Enter}')
  await screen.findByText('来源：内置问答 停车场怎么收费')
})

it('keeps a new guide switched off that was made so, also when the answer to its upload got lost', async () => {
  const { user, service, network } = await open('数字人形象')
  network.intercept('/api/v1/ec/ai/persona/upload', loseReply)
  await user.click(await screen.findByText('上传数字人'))
  const dialog = within(await screen.findByRole('dialog', { name: '上传数字人' }))
  await user.type(dialog.getByLabelText('名称'), '礁石')
  await user.click(dialog.getByText('停用'))
  await user.click(dialog.getByText('保存'))
  await screen.findByText('已保存')
  const named = personas(service.world.tenant(DEMO_TENANT_ID)).where(
    ({ personaName }) => personaName === '礁石',
  )
  expect(named).toMatchObject([{ status: 0, avatarType: 'SVG' }])
  const card = within(await screen.findByRole('article', { name: '礁石' }))
  await card.findByText('停用')
})

it('switches a new guide off whose upload is found only by a later look', async () => {
  const { user, service, network } = await open('数字人形象')
  await user.click(await screen.findByText('上传数字人'))
  const dialog = within(await screen.findByRole('dialog', { name: '上传数字人' }))
  await user.type(dialog.getByLabelText('名称'), '浪花')
  await user.click(dialog.getByText('停用'))
  const reconnect = loseTrack(network, '/api/v1/ec/ai/persona/upload', '/api/v1/ec/ai/persona/list')
  await user.click(dialog.getByText('保存'))
  await user.click(await screen.findByText('知道了'))
  reconnect()
  await user.click(await dialog.findByText('查询结果'))
  await screen.findByText('已保存')
  const named = personas(service.world.tenant(DEMO_TENANT_ID)).where(
    ({ personaName }) => personaName === '浪花',
  )
  expect(named).toMatchObject([{ status: 0 }])
})

it('gives visitors the guide that was made the default', async () => {
  const { user, router } = await open('数字人形象')
  const card = within(await screen.findByRole('article', { name: '岩伯' }))
  await user.click(card.getByText('设为默认'))
  await screen.findByText('当前数字人：岩伯')
  await waitFor(() => expect(card.getByText('设为默认').closest('button')!.disabled).toBe(true))
  await router.push('/ec/h5/ai')
  await screen.findByText(/岩石里的故事我来讲/)
})

it('learns a text once though the answer got lost, and what it could not read not at all', async () => {
  const { user, network, service } = await open('知识库')
  const content = await screen.findByLabelText('正文内容')
  await user.click(screen.getByRole('button', { name: '投喂' }))
  await screen.findByText('请填写正文内容')
  const reconnect = network.intercept('/api/v1/ec/ai/knowledge/feed/text', loseReply)
  await user.type(content, '灯塔周六晚上开放夜游，请在西门集合，带好手电筒。')
  await user.click(screen.getByRole('button', { name: '投喂' }))
  await screen.findByText('已投喂')
  reconnect()
  const learned = knowledge(service.world.tenant(DEMO_TENANT_ID)).where(({ title }) =>
    title.startsWith('灯塔周六'),
  )
  expect(learned).toMatchObject([{ title: '灯塔周六晚上开放夜游，请在西门集合，带好', sourceType: 'TEXT' }])

  const [chooser] = document.querySelectorAll<HTMLInputElement>('input[accept*=".pdf"]')
  await user.upload(chooser!, new File(['%PDF \0'], 'map.v2.pdf', { type: 'application/pdf' }))
  const dialog = within(await screen.findByRole('dialog', { name: '文档投喂' }))
  expect(dialog.getByLabelText<HTMLInputElement>('标题').value).toBe('map.v2')
  await user.click(dialog.getByText('开始投喂'))
  await screen.findByText(/^读不出文件里的文字/, { selector: '.el-message *' })
  expect(screen.queryByText('投喂完成')).toBeNull()
  await screen.findByText('投喂记录 5')
  dialog.getByText('开始投喂')
})

it('asks before a menu takes a text away that was not fed yet', async () => {
  const { user, router } = await open('知识库')
  const content = await screen.findByLabelText<HTMLTextAreaElement>('正文内容')
  await user.type(content, '灯塔周六晚上开放夜游，请在西门集合，带好手电筒。')
  void router.push('/ec/admin/ai-nearby')
  await user.click(await screen.findByText('继续填写'))
  expect([router.currentRoute.value.path, content.isConnected]).toEqual([PATH, true])
})

it('finds what it has learned among a hundred like it, though an old one was deleted meanwhile', async () => {
  const { user, network, service } = await open('知识库')
  const entries = knowledge(service.world.tenant(DEMO_TENANT_ID))
  const [old] = Array.from({ length: 110 }, (_, at) =>
    entries.add({ title: `须知 ${at}`, content: '夜游说明', sourceType: 'TEXT', status: 1 }),
  )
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

it('takes no entries of another title for a file that nobody has answered for', async () => {
  const { user, network } = await open('知识库')
  await screen.findByText('停车场怎么收费', { selector: 'td *' })
  const [chooser] = document.querySelectorAll<HTMLInputElement>('input[accept*=".pdf"]')
  await user.upload(chooser!, new File(['灯塔周六夜游'], 'night.md'))
  const dialog = within(await screen.findByRole('dialog', { name: '文档投喂' }))
  const learn = dialog.getByText('开始投喂')
  network.disconnect('/api/v1/ec/ai/knowledge/feed/doc')
  await user.click(learn)
  await user.click(await screen.findByText('知道了'))
  await waitFor(() => expect(learn.closest('button')!.disabled).toBe(false))
  const title = dialog.getByLabelText('标题')
  await user.clear(title)
  await user.type(title, '停车')
  await user.click(learn)
  await screen.findByText(/^刚才的操作仍没有查到/)
})

it('never takes a failed load for an empty list', async () => {
  await openClient(PATH, {
    as: 'manager',
    prepare: ({ network }) => void network.disconnect('/api/v1/ec/ai/'),
  })
  await waitFor(() => expect(screen.getAllByText('重新加载')).toHaveLength(5))
  expect(screen.queryByText(/^暂无|^还没有/)).toBeNull()
  screen.getByText('当前数字人：内置形象')
  expect(screen.getAllByRole('tab').map(({ textContent }) => textContent?.trim())).toEqual([
    ...['对话体验', '数字人形象', '知识库', '投喂记录', '模型库'],
  ])
})
