/*
 * Drives the annual pass admin page as a manager at a fixed time, against a demo service whose
 * pass book the tests can read and alter. The usual path is to pick a pass by its state, click in
 * its row or its dialog, wait for the text that reports the result, and then check the record
 * itself. Requests recorded by the network object show what was sent and how often. Handlers set
 * with intercept stand between page and service, so a test can let an action succeed without the
 * page hearing of it, or fail while the record changes anyway.
 */
import { expect, it, vi } from 'vitest'
import { annualPasses } from '#demo/annualPasses/passBook'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { annualPassApi } from '@/core/api/annualPasses'

const open = () => openClient('/ec/admin/annual-pass', { as: 'manager', now: '2027-03-10 15:00' })
/**
 * The selector accepts the text only inside a table row, because the same status words can also
 * stand elsewhere on the page, such as in the counts. With several matches the first row is used.
 */
const rowWith = async (status: string) =>
  within((await screen.findAllByText(status, { selector: 'tr *' }))[0]!.closest('tr')!)

it('polls, freezes and expires passes without a confirmation, and shows the result', async () => {
  const { user, network, service } = await open()
  const park = service.world.tenant(1)
  const [pass] = annualPasses(park).where(({ status }) => status === 'PENDING_PAY')
  // This changes the record behind the page's back, so the list has to be refreshed before a row
  // shows the issuing state.
  Object.assign(pass!, { status: 'ISSUING', lastPoll: park.now() })
  await user.click(screen.getByText('刷新'))
  await user.click((await rowWith('出票中')).getByText('轮询'))
  await screen.findByText('已轮询（第 1 次），当前状态：已生效')
  expect(network.calls.find((call) => call.includes('/page'))).toContain('status=ALL')

  // The row is looked up by pass number, which stays the same while the state changes. The same
  // element is searched again for the unfreeze button, so it has to survive the reload of the
  // list.
  const row = within(screen.getByText(pass!.passNo).closest('tr')!)
  await user.click(await row.findByText('冻结'))
  await screen.findByText('操作成功')
  await row.findByText('解冻')
  expect(pass!.status).toBe('FROZEN')
  // A partly used pass can be frozen as well. The success message of the first freeze may still be
  // on screen, so this step waits for the record and not for the message.
  const [used] = annualPasses(park).where(({ status }) => status === 'PARTIAL_USED')
  await user.click(within(screen.getByText(used!.passNo).closest('tr')!).getByText('冻结'))
  await waitFor(() => expect(used!.status).toBe('FROZEN'))
  await user.click(screen.getByText('扫描过期'))
  await screen.findByText('已扫描，置为过期 2 张')
  expect(screen.queryByRole('dialog')).toBeNull()
})

it('refunds a pass that could not be issued only once when the response is lost', async () => {
  const { user, network } = await open()
  await user.click((await rowWith('已冻结')).getByText('澄湾家庭年卡'))
  const dialog = async () => within(await screen.findByRole('dialog', { name: '年卡详情' }))
  // The check for a missing refund button means something only once the details are there, so this
  // waits for a text from them first.
  await (await dialog()).findByText('本人')
  expect((await dialog()).queryByText('人工退款')).toBeNull()
  await user.click((await dialog()).getByText('关闭', { selector: 'span' }))
  // The first dialog must be gone before the next one opens, or the lookup by name could still
  // find the old one.
  await waitFor(() => expect(screen.queryByText('年卡详情')).toBeNull())

  network.intercept('/api/v1/annual/pass/manual', loseReply)
  await user.click((await rowWith('转人工')).getByText('澄湾家庭年卡'))
  await user.click(await (await dialog()).findByText('人工退款'))
  await screen.findByText('已提交人工处理')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // The page got no answer to its request, so both the message and this state have to come from
  // reading the pass again.
  await rowWith('退款中')
  expect(network.calls.filter((call) => call.endsWith('/manual'))).toHaveLength(1)
})

it('retries issuing a pass without a refund', async () => {
  const { user, service } = await open()
  const [pass] = annualPasses(service.world.tenant(1)).where(({ status }) => status === 'MANUAL')
  await user.click((await rowWith('转人工')).getByText(pass!.product.productName))
  await user.click(await screen.findByText('人工重试出票'))
  await screen.findByText('已提交人工处理')
  expect(pass!.status).toBe('ISSUING')
})

it('does not report a refund when a colleague froze the pass while the connection was down', async () => {
  const { user, network, service } = await open()
  const [pass] = annualPasses(service.world.tenant(1)).where(({ status }) => status === 'MANUAL')
  await user.click((await rowWith('转人工')).getByText(pass!.product.productName))
  network.intercept('/api/v1/annual/pass/manual', () => {
    // The state moves away from MANUAL although the request never reaches the service. A changed
    // state alone is therefore no proof of a refund.
    pass!.status = 'FROZEN'
    return Promise.reject(new TypeError('no connection'))
  })
  await user.click(await screen.findByText('人工退款'))
  await screen.findByText(/目前没有查到刚才的操作/)
  expect(screen.queryByText('已提交人工处理')).toBeNull()
})

it('adds a product and sends the number of entries only for limited passes', async () => {
  const { user } = await open()
  const save = vi.spyOn(annualPassApi, 'saveProduct')
  const choose = async (mode: string) => {
    await user.click(screen.getByLabelText('年卡形态'))
    await user.click(await screen.findByRole('option', { name: mode }))
  }
  await user.click(await screen.findByText('新增'))
  await user.click(await screen.findByText('保存'))
  await screen.findByText('请填写产品名称')
  await user.type(screen.getByLabelText('产品名称'), '晨跑卡')
  await choose('限次')
  // The 12 entered here has to be dropped when the mode changes below: the request must then carry
  // null for the number of entries.
  await user.clear(await screen.findByLabelText('总次数'))
  await user.type(screen.getByLabelText('总次数'), '12')
  await choose('时段')
  await user.clear(screen.getByLabelText('售价（元）'))
  // 19.999 yuan are 1999.9 cents, which must be sent as 2000.
  await user.type(screen.getByLabelText('售价（元）'), '19.999')
  await user.click(screen.getByText('保存'))
  await screen.findByText('晨跑卡')
  expect(save).toHaveBeenCalledWith(expect.objectContaining({ totalTimes: null, priceCent: 2000, status: 1 }))

  await user.click(screen.getByText('新增'))
  await user.type(await screen.findByLabelText('产品名称'), '十次卡')
  await choose('限次')
  // The number of entries is left untouched here, so the 10 in the request is the form's own
  // starting value, and the 12 typed for the previous product has not been carried over.
  await user.click(screen.getByText('保存'))
  await screen.findByText('十次卡')
  expect(save).toHaveBeenLastCalledWith(expect.objectContaining({ totalTimes: 10 }))
})

it('keeps the rows and shows "—" as counts when a reload fails', async () => {
  const { user, network } = await open()
  await rowWith('已冻结')
  // The connection is cut only after the first load, so there are rows that the failed reload
  // could lose.
  network.disconnect('/api/v1/annual/pass')
  await user.click(screen.getByText('刷新'))
  await waitFor(() =>
    expect(within(screen.getByText('待支付', { selector: 'dt' }).parentElement!).getByText('—')),
  )
  // A failed load must not look like an empty list.
  expect(screen.queryByText('暂无年卡产品')).toBeNull()
  await rowWith('已冻结')
})
