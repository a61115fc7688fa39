/*
 * Covers the admin page that collects nearby shops with AI: starting runs, showing shops to
 * visitors, reviewing blocked content and editing settings. Tests click on the page or call the
 * admin API directly where the page isn't the point, then compare the result with the demo
 * service's library and with the list that visitors get. Many of them lose a response, cut an
 * address or act as a colleague, so that the page has to find out the true outcome from the
 * service.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { providers } from '#demo/cloud/llmProviders'
import { modelUses } from '#demo/cloud/tokenLedger'
import { judgements } from '#demo/ec/nearby/judgements'
import { collectedPlaces } from '#demo/ec/nearby/library'
import { tenants } from '#demo/tenants/tenantBook'
import { ecAiNearbyApi, ecNearbyApi } from '@/core/api/ec/nearby'

const PATH = '/ec/admin/ai-nearby'
const RUN = '/api/v1/ec/ai/nearby/run'

/**
 * `prepare` changes the service or the network before the page loads, for tests whose starting
 * state must differ.
 */
const open = (prepare?: NonNullable<Parameters<typeof openClient>[1]>['prepare']) =>
  openClient(PATH, { as: 'manager', prepare })

const button = (name: string) => screen.findByRole('button', { name })
/**
 * Asks the visitors' API instead of reading the admin page, which also shows hidden shops. Up to
 * 100 shops come at once, so a missing name means hidden only while the demo has no more than
 * that.
 */
const namesForVisitors = async () => (await ecNearbyApi.list({ size: 100 })).map(({ storeName }) => storeName)

it('collects before the due date only when forced, and only once when the response is lost', async () => {
  const { user, network, service } = await open(({ service, network }) => {
    providers(service.world.platform).change(1, { apiKeyMasked: 'sk-******' })
    // The address includes `force=true`, so the ordinary run below still gets its answer.
    network.intercept(`${RUN}?force=true`, loseReply)
  })
  // Counts the model uses booked for this module, which shows whether a run really got as far as a
  // model.
  const uses = () => modelUses(service.world.platform).where(({ module }) => module === 'NEARBY').length
  await screen.findByText('望海面馆')
  await user.click(await button('发起采集'))
  await screen.findByText(/^距下次刷新还有 52 天，未到期不能采集/)
  // The refused run must not have cost a model use.
  expect(uses()).toBe(0)

  // Cancelling comes first and must send nothing. If it did, the count of forced requests below
  // would be 2 instead of 1.
  for (const choice of ['取消', '确定']) {
    await user.click(await button('强制刷新'))
    await user.click(within(await screen.findByRole('dialog', { name: '强制刷新确认' })).getByText(choice))
    await waitFor(() => expect(screen.queryByRole('dialog', { name: '强制刷新确认' })).toBeNull())
  }
  // The response is lost, so the result comes from the list of runs.
  await screen.findByRole('dialog', { name: '采集已降级为参考集' })
  await screen.findByText(/^采集完成：.*已降级为参考集，非模型产出）$/)
  // One request and one model use: the page looked up the result after the lost response and did
  // not start the run again.
  expect(network.calls.filter((call) => call.includes('force=true'))).toHaveLength(1)
  expect(uses()).toBe(1)
  await screen.findByText('90 天')
})

it('shows that the data is a reference set when every model has failed', async () => {
  const { user } = await open(({ service }) => {
    providers(service.world.platform).change(1, { apiKeyMasked: 'sk-******' })
    // Makes the next collection due yesterday.
    collectedPlaces(service.world.tenant(1)).config.refreshIntervalDays = 37
  })
  // The first test has 52 of 90 days left, so the last run was 38 days ago and an interval of 37
  // days has just passed.
  await screen.findByText('已到期')
  await user.click(await button('发起采集'))
  const notice = await screen.findByRole('dialog', { name: '采集已降级为参考集' })
  // The demo service opens no outside connections, so the model call fails. The notice has to name
  // the provider and its error.
  expect(within(notice).getByText('原因：豆包：演示服务不向外发起连接')).toBeTruthy()
  await screen.findByText(/已降级为参考集，非模型产出）$/)
})

it('reports a failed run as failed, and offers only "查询结果" while the outcome is unknown', async () => {
  const { user, network, service } = await open()
  const ledger = '/api/v1/ec/ai/nearby/task/list'
  // Takes the place of the service for this request: it records a failed run, cuts off the list of
  // runs and answers with an error. The run then has an outcome, but the page can't read it yet.
  network.intercept(RUN, async () => {
    const { runs } = collectedPlaces(service.world.tenant(1))
    runs.add({ ...runs.all()[0]!, taskNo: 'NC-failed', status: 2, errMsg: '模型返回的内容无法解析' })
    network.disconnect(ledger)
    return Response.json({ code: 500, msg: '系统繁忙' }, { status: 500 })
  })
  await user.click(await button('强制刷新'))
  await user.click(within(await screen.findByRole('dialog', { name: '强制刷新确认' })).getByText('确定'))
  await user.click(within(await screen.findByRole('dialog', { name: '结果未知' })).getByText('知道了'))

  // Passes requests for the list of runs through again, which ends the disconnection made in the
  // handler above.
  network.intercept(ledger, (pass) => pass())
  await user.click(await button('查询结果'))
  await screen.findByText('采集失败：模型返回的内容无法解析')
  expect(screen.queryByText(/^采集(已发起|完成)/)).toBeNull()
  // Asking for the result must only read the list. A second request here would mean another run.
  expect(network.calls.filter((call) => call.includes(RUN))).toHaveLength(1)
  // With the outcome known, a new run can be started again.
  await button('强制刷新')
})

it('does not take the last run for one that never reached the service', async () => {
  const { user, network } = await open()
  // Only the run address is cut off. The list of runs can still be read and holds earlier runs,
  // and the newest of these must not pass for the result.
  network.disconnect(RUN)
  await user.click(await button('强制刷新'))
  await user.click(within(await screen.findByRole('dialog', { name: '强制刷新确认' })).getByText('确定'))
  await screen.findByText(/目前没有查到刚才的操作/)
  expect(screen.queryByText(/^采集(已发起|完成)/)).toBeNull()
})

it('updates the display switch of a shop even when the response is lost', async () => {
  const { user, network } = await open()
  await user.click(await screen.findByText('显示治理字段'))
  // Finds the switch afresh each time, because the table may be drawn again after a change.
  const displaySwitch = () => screen.findByRole('switch', { name: '展示望海面馆' })
  const restore = network.intercept('/api/v1/ec/ai/nearby/merchant/900001/status', loseReply)
  await user.click(await displaySwitch())
  await waitFor(async () => expect((await displaySwitch()).getAttribute('aria-checked')).toBe('false'))
  // The visitors' list confirms that the service saved the change, so the switch isn't merely
  // showing what was clicked.
  expect(await namesForVisitors()).not.toContain('望海面馆')
  restore()
  // Switching back with a working connection checks that the lost response left nothing behind
  // that blocks the next change.
  await user.click(await displaySwitch())
  await screen.findByText('已上架')
  await waitFor(async () => expect((await displaySwitch()).getAttribute('aria-checked')).toBe('true'))
})

it('keeps a shop hidden after one collection leaves it out and the next finds it again', async () => {
  const { service } = await open()
  const { config, shops } = collectedPlaces(service.world.tenant(1))
  const [shop] = shops.where(({ name }) => name === '东礁干货行')
  // 0 hides the shop. This choice has to outlast both runs below.
  await ecAiNearbyApi.toggleMerchant(shop!.id, 0)
  // A radius of 1 km leaves the shop out of the next run, and 50 km brings it back in.
  config.radiusKm = 1
  await ecAiNearbyApi.run(true)
  // The shop's record is really gone here, so its status and joining date can't simply have stayed
  // in place.
  expect(shops.where(({ id }) => id === shop!.id)).toEqual([])
  config.radiusKm = 50
  await ecAiNearbyApi.run(true)
  // The shop returns with the same id, still hidden and with its first joining date.
  expect(shops.get(shop!.id)).toMatchObject({ status: 0, joinedAt: shop!.joinedAt })
  expect(await namesForVisitors()).not.toContain('东礁干货行')
})

it('shows visitors a shop released by the reviewer, and removes a shop that a new word blocks', async () => {
  const { user } = await open()
  // The number in the tab is the count of items waiting for review. It falls to 1 and disappears
  // at 0 in the steps below.
  await user.click(await screen.findByRole('tab', { name: '内容复核 2' }))
  // Limits the search to the review pane, because the same name can appear in another pane.
  const row = (await screen.findByText('顺风棋牌室', { selector: '[id="pane-reviews"] *' })).closest('tr')!
  expect(await namesForVisitors()).not.toContain('顺风棋牌室')
  await user.click(within(row).getByRole('button', { name: '误杀放行' }))
  await screen.findByRole('tab', { name: '内容复核 1' })
  expect(await namesForVisitors()).toContain('顺风棋牌室')
  await user.click(await button('确认违规'))
  await screen.findByText('已确认违规')
  await screen.findByRole('tab', { name: '内容复核' })

  await user.click(screen.getByRole('tab', { name: '敏感词库' }))
  await user.click(await button('新增词'))
  const dialog = await screen.findByRole('dialog', { name: '新增敏感词' })
  const wordField = within(dialog).getByPlaceholderText('如：博彩')
  // Spaces alone count as empty, so the word must be refused. An empty entry in the word list
  // would match any name.
  await user.type(wordField, '   ')
  await user.click(within(dialog).getByRole('button', { name: '保存' }))
  await within(dialog).findByText('敏感词不能为空')
  await user.clear(wordField)
  // The word blocks a name that contains it: 林家渔乐园 has 渔乐 in the middle.
  await user.type(wordField, '渔乐')
  await user.click(within(dialog).getByRole('button', { name: '保存' }))
  await screen.findByText('已保存，词库缓存已失效')

  // Runs the collection through the API, since saving a word is followed by a new run before the
  // shop list is checked.
  expect(await ecAiNearbyApi.run(true)).toMatchObject({ merchantPassed: 12, merchantBlocked: 2 })
  const names = await namesForVisitors()
  expect(names).not.toContain('林家渔乐园')
  // A released shop is not reviewed again.
  expect(names).toContain('顺风棋牌室')
})

it('removes a row from the review queue when a colleague has already decided it', async () => {
  const { user } = await open()
  await user.click(await screen.findByRole('tab', { name: '内容复核 2' }))
  const row = (await screen.findByText('顺风棋牌室', { selector: '[id="pane-reviews"] *' })).closest('tr')!
  // Decides the item past the page, as a colleague would, so the row on the screen is out of date
  // when its button is clicked.
  const waiting = await ecAiNearbyApi.auditPending({ limit: 10 })
  await ecAiNearbyApi.auditResolve(waiting.find(({ refName }) => refName === '顺风棋牌室')!.id, false, '')
  await user.click(within(row).getByRole('button', { name: '误杀放行' }))
  await screen.findByText(/^该内容已经处理过/)
  await screen.findByRole('tab', { name: '内容复核 1' })
  // Checks the very row that was clicked, so the message alone isn't enough: the stale row has to
  // leave the page.
  await waitFor(() => expect(row.isConnected).toBe(false))
})

it('confirms a review decision after a lost response, even behind 100 newer ones', async () => {
  const { user, network, service } = await open()
  await user.click(await screen.findByRole('tab', { name: '内容复核 2' }))
  const row = (await screen.findByText('顺风棋牌室', { selector: '[id="pane-reviews"] *' })).closest('tr')!
  const auditItems = judgements(service.world.tenant(1))
  // Adds 100 decided items after the one under test. A page that looked for its decision only
  // among the newest 100 would not find it.
  for (let count = 0; count < 100; count++) auditItems.add({ refName: '海藻膏', auditStatus: 'RESOLVED' })
  // The address covers all review requests, but only the decision loses its response. The others
  // must pass, since the page needs them to find out whether the decision was saved. The last
  // logged call is the one being handled.
  network.intercept('/api/v1/ec/ai/nearby/audit/', (pass) =>
    network.calls.at(-1)!.endsWith('/resolve') ? loseReply(pass) : pass(),
  )
  await user.click(within(row).getByRole('button', { name: '误杀放行' }))
  // The selector accepts just the toast message, not the same words elsewhere on the page.
  await screen.findByText('已放行', { selector: '.el-message *' })
})

it('refuses a run while another is in progress, and a run without a centre', async () => {
  const { service } = await open()
  // Both runs start before either is awaited, so the second meets the first in progress.
  // `allSettled` keeps both results, where `all` would reject with the first error.
  const [first, second] = await Promise.allSettled([ecAiNearbyApi.run(true), ecAiNearbyApi.run(true)])
  expect(first.status).toBe('fulfilled')
  expect(second).toMatchObject({ reason: { msg: expect.stringMatching(/^上一轮采集还在进行/) } })
  // Without a latitude there is no point to measure the radius from, so even a forced run is
  // refused.
  collectedPlaces(service.world.tenant(1)).config.centerLat = null
  await expect(ecAiNearbyApi.run(true)).rejects.toMatchObject({
    msg: expect.stringMatching(/^尚未配置采集圆心/),
  })
})

it('disables collecting without the module, and hides the settings form until its data is loaded', async () => {
  // Takes the module away and cuts off the settings and the facilities before the page opens, so
  // that the first load already meets all three conditions.
  const { user, network } = await open(({ service, network }) => {
    const tenant = tenants(service.world.platform).get(1)
    tenant.modules = tenant.modules.filter((code) => code !== 'ai_nearby')
    network.disconnect('/api/v1/ec/ai/nearby/config')
    network.disconnect('/api/v1/ec/ai/nearby/facility')
  })
  await screen.findByText('本租户尚未开通「AI 周边商家信息数据库」模块')
  for (const name of ['发起采集', '强制刷新']) expect(await button(name)).toHaveProperty('disabled', true)
  // The facilities failed to load, so the page must not claim that there are none.
  expect(screen.queryByText('暂无设施记录')).toBeNull()

  await user.click(screen.getByRole('tab', { name: '采集配置' }))
  // No save button without loaded data: saving a blank form would overwrite the real settings.
  expect(screen.queryByText('保存配置')).toBeNull()
  network.intercept('/api/v1/ec/ai/nearby/config', (pass) => pass())
  const pane = document.getElementById('pane-settings')!
  await user.click(await within(pane).findByRole('button', { name: '重新加载' }))
  const name = await within(pane).findByPlaceholderText('如：澄湾岩汐景区')
  // An empty name can be saved, and the line with the centre then disappears from the page.
  await user.clear(name)
  await user.click(within(pane).getByRole('button', { name: '保存配置' }))
  await screen.findByText('配置已保存')
  await waitFor(() => expect(screen.queryByText(/^圆心：/)).toBeNull())
})

it('keeps a setting that a colleague has changed meanwhile, and shows the saved values', async () => {
  const { user, service } = await open()
  // Kept whole instead of taking out `config`, because the test replaces that object and a
  // separate reference would go on pointing to the old one.
  const nearbyLibrary = collectedPlaces(service.world.tenant(1))
  await user.click(await screen.findByRole('tab', { name: '采集配置' }))
  const pane = within(document.getElementById('pane-settings')!)
  await user.type(await pane.findByLabelText('备注'), '十月重采')
  // A colleague moves the centre while the form still holds the old longitude.
  nearbyLibrary.config = { ...nearbyLibrary.config, centerLng: 121.5 }
  await user.click(pane.getByText('保存配置'))
  await user.click(within(await screen.findByRole('dialog', { name: '资料有变动' })).getByText('知道了'))
  // The first click only reports the change. Nothing from the form has been written yet, so the
  // user can look at the new values before saving again.
  expect(nearbyLibrary.config.remark).toBe('')

  await user.clear(pane.getByLabelText('采集半径'))
  const save = pane.getByText('保存配置')
  await user.click(save)
  await screen.findByText('配置已保存')
  // The second save keeps the colleague's longitude, adds the typed remark and stores 50 for the
  // radius that was left empty.
  expect(nearbyLibrary.config).toMatchObject({ centerLng: 121.5, remark: '十月重采', radiusKm: 50 })
  // The field was cleared, so the 50 can only come from the saved settings being shown again.
  await waitFor(() => expect(pane.getByLabelText('采集半径')).toHaveProperty('value', '50'))
  expect(save.isConnected).toBe(true) // The button keeps the keyboard focus.
})

it('searches for the typed keyword only after a click on "查询"', async () => {
  const { user, network } = await open()
  const searches = () => network.calls.filter((call) => call.includes('/merchant/list'))
  await user.click(await screen.findByText('显示治理字段'))
  await user.type(screen.getByPlaceholderText('搜索名称 / 地址'), '面馆')
  await user.click(await screen.findByRole('switch', { name: '展示望海面馆' }))
  await screen.findByText('已下架')
  // Opening the page and the clicks so far request the list three times. None of these requests
  // may carry the keyword, which is typed but not yet submitted.
  await waitFor(() => expect(searches()).toHaveLength(3))
  expect(searches().join()).not.toContain('keyword')
  await user.click(screen.getByText('查询'))
  // Only the newest request is checked, since the earlier ones rightly lack the keyword.
  expect(searches().at(-1)).toContain('keyword')
})
