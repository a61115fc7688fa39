/*
 * Drives the model platform page in a test client as an admin at a fixed time, and compares what
 * it shows with what the service holds. Network handlers lose, delay, refuse or change replies, so
 * many cases turn on what the page does without a proper answer. The helpers open a tab and narrow
 * searches to one card. Direct calls to llmApi go past the page: they read the stored state or
 * stand for a colleague's change. Handlers that must affect the first load are passed to the
 * opening helper, the others are set once the page is there.
 */
import { describe, expect, it } from 'vitest'
import { callAs, loseReply, openClient, screen, waitFor, within, type Network } from '#testing'
import { llmApi } from '@/core/api/llm'
import type { LlmOverview, LlmProvider } from '@/core/records/llm'

const KEY = 'sk-live-3f9a71c2d8e4b605'

/**
 * The callback gets the network while the client is being prepared, so its handlers already apply
 * to the first load.
 */
async function open(tab = '大模型服务商', prepare?: (network: Network) => void) {
  const client = await openClient('/cloud/ops?m=llm', {
    as: 'admin',
    now: '2027-03-01 10:00',
    prepare: ({ network }) => prepare?.(network),
  })
  await client.user.click(await screen.findByRole('tab', { name: tab }))
  return client
}

/**
 * Finds a card by its heading and binds the queries to the section around it, because cards share
 * button texts such as "配置". The queries stay tied to that section element.
 */
async function card(title: string) {
  const panel = (await screen.findByText(title, { selector: 'h2' })).closest('section')!
  return { panel, ...within(panel) }
}
/**
 * A text query returns the innermost element, but the disabled state and the loading class are on
 * the button around it.
 */
const buttonOf = (text: HTMLElement) => text.closest('button')!

/** Changes the data of a reply before the client receives it. */
const changeReply =
  <T>(change: (data: T) => void) =>
  async (pass: () => Promise<Response>) => {
    // The payload sits under "data" in the reply. It is changed in place and sent on with the
    // other fields, in a new response with the default status 200.
    const reply = await (await pass()).json()
    change(reply.data)
    return Response.json(reply)
  }

describe('a provider', () => {
  it('sends its key only once, shows only a masked key, and can clear it', async () => {
    const { user, network } = await open()
    await user.click((await card('豆包')).getByText('配置'))
    const field = await screen.findByLabelText<HTMLInputElement>('密钥')
    expect([field.value, field.type, field.autocomplete]).toEqual(['', 'password', 'new-password'])
    expect(screen.queryByText('清空密钥（回到模拟模式）')).toBeNull()
    await user.type(field, KEY)
    await user.click(screen.getByText('保存'))
    await screen.findByText('已保存')
    await screen.findByText('3 家服务商未配置密钥 · 模拟模式')
    // Asks the service itself, so a key that is sent back but not displayed would fail here, too.
    expect(JSON.stringify(await llmApi.providers())).not.toContain(KEY)

    // Saving with an empty key field keeps the stored key.
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
    await user.click((await card('豆包')).getByText('配置'))
    const price = await screen.findByLabelText('输入单价')
    expect(screen.getByLabelText<HTMLInputElement>('密钥').value).toBe('')
    await user.clear(price)
    // A price that isn't a number must be refused with the dialog still open: the same field is
    // then corrected to 0.5.
    await user.type(price, '免费')
    await user.click(screen.getByText('保存'))
    await screen.findByText('单价应为不小于 0 的数字，单位为元/千 token')
    await user.clear(price)
    await user.type(price, '0.5')
    await user.click(screen.getByText('保存'))
    await (await card('豆包')).findByText('0.5 元/千token')
    expect((await card('豆包')).queryByText('未配置')).toBeNull()

    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
    await user.click((await card('豆包')).getByText('配置'))
    // The first round cancels and the second confirms. The second round finds the button again
    // only if cancelling has kept the key.
    for (const answer of ['取消', '确定']) {
      await user.click(await screen.findByText('清空密钥（回到模拟模式）'))
      await user.click(await screen.findByText(answer, { selector: '.el-message-box__btns *' }))
      // Without this wait, the next round could click a button of the box that is still closing.
      await waitFor(() => expect(document.querySelector('.el-message-box')).toBeNull())
    }
    await screen.findByText('密钥已清空，已回到模拟模式')
    await screen.findByText('4 家服务商未配置密钥 · 模拟模式')
    // Calls are recorded as method and path, so this checks that the key is not part of an
    // address.
    expect(network.calls.join()).not.toContain(KEY)
  })

  it('shows whether it has a key when the response to a new key is lost', async () => {
    const { user, network } = await open()
    const { getByText, findByText, queryByText } = await card('豆包')
    network.intercept('/api/v1/cloud/llm/provider/save', loseReply)
    await user.click(getByText('配置'))
    await user.type(await screen.findByLabelText('密钥'), KEY)
    await user.click(screen.getByText('保存'))
    // This placeholder shows that the page has found out about the stored key although the reply
    // to the save was lost.
    await screen.findByPlaceholderText('已配置（留空则不修改）')
    expect([queryByText('未配置'), queryByText(/不会产生真实调用与费用/)]).toEqual([null, null])

    await user.click(screen.getByText('清空密钥（回到模拟模式）'))
    await user.click(await screen.findByText('确定'))
    await findByText('未配置')
  })

  it('keeps the price and address that a colleague has changed since the list was loaded', async () => {
    const { user } = await open()
    const { getByText } = await card('豆包')
    // The page has loaded its list by now. The save below goes past it, so its list still has the
    // old price and address.
    const [{ id, providerCode, ...before }] = (await llmApi.providers()) as [LlmProvider]
    const { providerName, modelName, outputPrice, remark } = before
    const changed = { baseUrl: 'https://new.example/v1', priority: 7, inputPrice: 0.3 }
    await llmApi.saveProvider({ id, providerCode, providerName, modelName, outputPrice, remark, ...changed })
    await user.click(getByText('配置'))
    // The new address can only come from a fresh read when the dialog opens. Waiting for it also
    // keeps the typing below from starting on old data.
    await screen.findByDisplayValue('https://new.example/v1')
    await user.type(screen.getByLabelText('备注'), '已核价')
    await user.click(screen.getByText('保存'))
    await screen.findByText('已保存')
    // Typing adds to the end of the field, so the stored remark is the old one followed by the new
    // words.
    expect((await llmApi.providers())[0]).toMatchObject({ ...changed, remark: `${remark}已核价` })
  })

  it('is not shown as reachable with a new, untested key', async () => {
    const { user } = await open()
    const { getByText, findByText, queryByText } = await card('通义千问')
    await user.click(getByText('测试连通'))
    await findByText('连通 1ms')
    await user.click(getByText('配置'))
    await user.type(await screen.findByLabelText('密钥'), KEY)
    await user.click(screen.getByText('保存'))
    // Both texts are checked in one step, because the missing key mark and the old test result
    // must be gone at the same time.
    await waitFor(() => expect([queryByText('未配置'), queryByText('连通 1ms')]).toEqual([null, null]))
  })

  it('has buttons to test and to disable it, each of which waits only for its own reply', async () => {
    const { user, network } = await open()
    let sendResponse = () => {}
    network.intercept('/api/v1/cloud/llm/provider/1/test', async (pass) => {
      // Holds the request back until the test calls sendResponse. The service gets it only then,
      // through pass().
      await new Promise<void>((resolve) => (sendResponse = resolve))
      return pass()
    })
    const first = await card('豆包')
    const test = buttonOf(first.getByText('测试连通'))
    await user.click(test)
    await user.click((await card('通义千问')).getByText('停用'))
    await (await card('通义千问')).findByText('已停用')
    // The other provider has already been disabled here, so its reply has not ended the loading
    // state of this button.
    expect(test.classList).toContain('is-loading')
    sendResponse()
    await first.findByText('连通 1ms')
    await waitFor(() => expect(test.classList).not.toContain('is-loading'))
  })

  it('shows 128,000 tokens as 125K, and a missing value as 0K', async () => {
    await open('大模型服务商', (network) =>
      network.intercept(
        '/api/v1/cloud/llm/providers',
        changeReply<LlmProvider[]>(([first, second]) => {
          // A K is 1,024 tokens: 128,000 / 1,024 = 125. Division by 1,000 would show 128K.
          first!.contextWindow = 128_000
          delete second!.contextWindow
        }),
      ),
    )
    ;(await card('豆包')).getByText('125K')
    ;(await card('通义千问')).getByText('0K')
  })
})

describe('a local model', () => {
  it('is fed only once when the response is lost, and can be trained once it has enough samples', async () => {
    const { user, network } = await open('本地小模型')
    const { getByText, findByText } = await card('行程规划')
    // 20 needed less 12 present leaves 8, so training is still disabled.
    await findByText('待训练 12 / 需 20 条 （还差 8 条）')
    expect(buttonOf(getByText('训练')).disabled).toBe(true)

    // The feed is carried out but its reply is lost. useModelCommand then compares the sample
    // count before and after, and the change from 12 to 28 counts as success.
    network.intercept('/api/v1/cloud/llm/distill', loseReply)
    await user.click(getByText('投喂'))
    await screen.findByText('已投喂')
    await findByText('待训练 28 / 需 20 条')
    // A second call would mean that the page had repeated the feed, which costs tokens.
    expect(network.calls.filter((call) => call.includes('distill'))).toHaveLength(1)

    await user.click(getByText('训练'))
    await screen.findByText(/^行程规划本地小模型 v3 → v4 已上线，留一误差 [\d.]+（拟合 [\d.]+），耗时 \d+ms$/)
    await findByText('v4 服务中')
    // Training uses up the waiting samples, so the count starts again at 0 and all 20 are missing.
    await findByText('待训练 0 / 需 20 条 （还差 20 条）')
  })

  it('is fed only once when its panel is reopened meanwhile', async () => {
    const { user, network } = await open('本地小模型')
    let sendResponse = () => {}
    network.intercept('/api/v1/cloud/llm/distill', async (pass) => {
      await new Promise<void>((resolve) => (sendResponse = resolve))
      return pass()
    })
    await user.click((await card('行程规划')).getByText('投喂'))
    // The panel must not be closed before the request is on its way, or there would be no running
    // command to find again.
    await waitFor(() => expect(network.calls.join()).toContain('distill'))
    await user.click(screen.getByLabelText('关闭「大模型平台」'))
    await user.click(await screen.findByText('大模型平台', { selector: '.no-panel *' }))
    await user.click(await screen.findByRole('tab', { name: '本地小模型' }))
    const { getByText, findByText } = await card('行程规划')
    // This is a new card. It knows of the running feed because useModelCommand keeps the busy
    // state in a map outside the component, and it reloads when that state ends.
    expect(buttonOf(getByText('投喂')).classList).toContain('is-loading')
    sendResponse()
    await findByText('待训练 28 / 需 20 条')
    await waitFor(() => expect(buttonOf(getByText('投喂')).classList).not.toContain('is-loading'))
  })

  it('is not reported as fed because a colleague has fed it', async () => {
    const { user, network } = await open('本地小模型')
    const { getByText, findByText } = await card('游客舒适度')
    await findByText('待训练 24 / 需 20 条')
    // Raises the stored count from 24 to 29 while the card still shows 24. It has to come before
    // the disconnect, because it uses the same path.
    await llmApi.distill({ module: 'COMFORT', count: 5 })
    network.disconnect('/api/v1/cloud/llm/distill')
    await user.click(getByText('投喂'))
    // The count is 29 both before and after the failed feed, so nothing was added. Compared with
    // the 24 on the card, the colleague's 5 samples would pass for this feed.
    await screen.findByText('服务没有答复。目前没有查到刚才的操作，可能仍在处理。请核对后再重试。')
    await user.click(screen.getByText('知道了'))
    await findByText('待训练 29 / 需 20 条')
    expect(screen.queryByText('已投喂')).toBeNull()
  })

  it('has bars on the same scale as other models, and no table for a single version', async () => {
    await open('本地小模型', (network) =>
      network.intercept(
        '/api/v1/cloud/llm/overview',
        changeReply<LlmOverview>(({ models: [first, second] = [] }) => {
          // Gives the two models different largest weights, 1 and -0.5, so that a common scale can
          // be told from one per model.
          Object.assign(first!, { weights: [{ key: 'weather_score', weight: 1 }], algo: '' })
          Object.assign(second!, { weights: [{ key: 'rain', weight: -0.5 }], versions: [], deployed: false })
        }),
      ),
    )
    const { panel, findByText, queryByText } = await card('游客舒适度')
    await findByText('-0.5')
    await findByText('未部署')
    // The bar length is the size of the weight against the largest of all models: 0.5 / 1 = 50%.
    // On the model's own scale it would be 100%.
    expect(panel.querySelector<HTMLElement>('.bar i')!.style.width).toBe('50%')
    expect(queryByText('训练时间')).toBeNull()
  })
})

it('routes a trial to the local model, the cloud or the cache, and adds it to the ledger', async () => {
  const { user } = await open('本地小模型')
  const { getByText, findByText, getByLabelText } = await card('路由试跑')
  await user.click(getByText('试跑'))
  await findByText('LOCAL')
  await findByText('省下 420')

  await user.clear(getByLabelText('load'))
  // The changed inputs send the trial to the cloud. The next click repeats them unchanged, so that
  // its answer comes from the cache.
  await user.type(getByLabelText('load'), '9')
  await user.clear(getByLabelText('rain'))
  await user.type(getByLabelText('rain'), '没有')
  await user.click(getByText('试跑'))
  await findByText('CLOUD')
  await user.click(getByText('试跑'))
  await findByText('CACHE')

  await user.click(screen.getByRole('tab', { name: 'Token 账本' }))
  const ledger = await card('调用台账')
  await user.type(ledger.getByLabelText('关键词'), 'ops-try{Enter}')
  // One row for each of the three trials. The keyword is typed in lower case and still finds the
  // code in capitals.
  await ledger.findByText('共 3 条')
  expect(ledger.getAllByText('OPS-TRY')).toHaveLength(3)
})

describe('the token ledger', () => {
  it('keeps range and figures when another range cannot be loaded', async () => {
    const { user, network } = await open('Token 账本')
    const range = async (name: string) => (await screen.findByLabelText<HTMLInputElement>(name)).checked
    // The chart draws one path per day, so the number of paths tells which range the figures
    // belong to.
    const dots = () => document.querySelectorAll('.series-chart path').length
    await waitFor(() => expect(dots()).toBe(14))
    const restore = network.disconnect('/api/v1/cloud/llm/overview')
    await user.click(screen.getByText('近 30 天'))
    await screen.findByText('重新加载')
    // chooseDays sets the new range before loading and goes back to the last loaded one on
    // failure, so the choice and the chart still agree.
    expect([await range('近 14 天'), dots()]).toEqual([true, 14])

    restore()
    await user.click(screen.getByText('近 7 天'))
    await waitFor(() => expect(dots()).toBe(7))
    await user.click(screen.getByTitle('点击刷新当前栏目'))
    await screen.findByText('已刷新「大模型平台」')
    expect([await range('近 7 天'), dots()]).toEqual([true, 7])
  })

  it('keeps page and rows when another page cannot be loaded, until the next try', async () => {
    const { user, network } = await open('Token 账本')
    const { getByText, findByText, panel } = await card('调用台账')
    const shown = () => [
      panel.querySelector('.is-active')!.textContent,
      panel.querySelector('tbody')!.textContent,
    ]
    // The selector picks the page number in the pager, not a "2" in the table.
    await user.click(await findByText('2', { selector: '.number' }))
    await waitFor(() => expect(shown()[0]).toBe('2'))
    const before = shown()

    const restore = network.disconnect('/api/v1/cloud/llm/logs')
    await user.click(getByText('3', { selector: '.number' }))
    await findByText('重新加载')
    expect(shown()).toEqual(before)
    restore()
    // Page 3 can be chosen again because the failed attempt has left page 2 active.
    await user.click(getByText('3', { selector: '.number' }))
    await waitFor(() => expect(shown()[0]).toBe('3'))
    expect(shown()[1]).not.toBe(before[1])
  })

  it('is accessible only to the operator', async () => {
    await callAs('manager')
    await expect(llmApi.logs()).rejects.toThrow('没有该操作的权限')
  })
})

it('reports once that the service is unreachable, and does not show empty lists', async () => {
  // This is the common start of the paths that the panel loads from, so all its parts fail
  // together.
  const { user, network } = await open('大模型服务商', (network) => network.disconnect('/api/v1/cloud/llm'))
  await screen.findByText('无法连接到服务，请确认后端已启动', { selector: '.el-message *' })
  // Several parts fail, but useModelPlatform stops showing messages after the first failure of a
  // full refresh.
  expect(document.querySelectorAll('.el-message')).toHaveLength(1)
  for (const empty of ['平台还没有接入服务商', '平台还没有本地小模型', '暂无调用记录']) {
    expect(screen.queryByText(empty)).toBeNull()
  }
  await user.click(screen.getByTitle('点击刷新当前栏目'))
  // The second request for the logs proves that the refresh has run. Without this wait, the check
  // below could pass too early.
  await waitFor(() => expect(network.calls.filter((call) => call.includes('/llm/logs'))).toHaveLength(2))
  expect(screen.queryByText(/^已刷新/)).toBeNull()
})
