/*
 * Drives the upgrade panel at `/cloud/ops?m=ota` through the rendered page and compares what it
 * reports with the upgrade book of the demo service. Most tests start with `openPanel`, break or
 * change something in `network` or `service`, then click and confirm. The record of what was
 * really upgraded comes from `issued`, so a message on the screen is never the only evidence where
 * that matters.
 */
import { expect, it } from 'vitest'
import { upgradeOf, upgrades } from '#demo/cloud/upgradeBook'
import { tenants } from '#demo/tenants/tenantBook'
import { loseReply, loseReplyAndRecord, openClient, screen, waitFor, within } from '#testing'

const ISSUE = '/api/v1/cloud/upgrade/issue'

/**
 * Resolves only after all 12 customers are listed, so the tests can use the table and the counts
 * on the buttons at once.
 */
async function openPanel() {
  const client = await openClient('/cloud/ops?m=ota', { as: 'admin' })
  await screen.findByText('12 / 12 家用户')
  // A function, so that it looks the table up again on each use. It climbs from the first `table`
  // element to `.el-table`, because Element Plus renders the header and the body as separate
  // tables.
  const table = () => within(screen.getAllByRole('table')[0]!.closest<HTMLElement>('.el-table')!)
  const click = (name: string | RegExp) => client.user.click(screen.getByRole('button', { name }))
  const book = upgrades(client.service.world.platform)
  // The book already has entries. `issued` skips this many, so it returns only the upgrades added
  // since the panel was opened.
  const past = book.all().length
  return {
    ...client,
    table,
    click,
    search: (text: string) =>
      client.user.type(screen.getByPlaceholderText('搜索用户名称 / 景区ID / 租户编码'), text),
    issued: () =>
      book
        .all()
        .slice(past)
        .map(({ tenantId, target }) => [tenantId, target]),
    confirm: async (question: string) => {
      await screen.findByText(question)
      await client.user.click(await screen.findByRole('button', { name: '确认下发' }))
    },
  }
}

it('selects all customers with the chosen system, and upgrades only the visible ones', async () => {
  const { click, search, confirm, issued, network, user } = await openPanel()
  await click(/^电商平台（含实名制预约） 9$/)
  await screen.findByText('已筛选出 9 家已订购「电商平台（含实名制预约）」的用户，已自动勾选，复核后可下发')
  // Nine customers were ticked automatically, so eight remain. Only one of them matches the search
  // below, and the button then counts 1.
  await user.click(screen.getByRole('checkbox', { name: '勾选海风谷乐园' }))
  const callsBefore = network.calls.length
  await search('古城')
  await screen.findByText('1 / 12 家用户')
  // The search filters the customers that are already loaded, without a request.
  expect(network.calls).toHaveLength(callsBefore)

  await click('升级选中（1）')
  await confirm('将对选中的 1 家用户下发「电商平台（含实名制预约）」升级，确认继续？')
  await screen.findByText('升级指令已下发：目标 1 家，成功 1 家，失败 0 家，版本已更新至 V3.5.2')
  expect(issued()).toEqual([[3, 'ecommerce']])
  await screen.findByText('下发「电商平台（含实名制预约）」升级')

  await click(/^电商平台（含实名制预约） 9$/)
  // The search text is still in its field, so "all" also means just the one visible customer.
  await click('一键升级全部（1）')
  await screen.findByText('将对全部 1 家用户下发「电商平台（含实名制预约）」升级，确认继续？')
})

it('upgrades only the selected customers', async () => {
  const { click, confirm, issued, user } = await openPanel()
  await user.click(screen.getByRole('checkbox', { name: '勾选临澜古城' }))
  await click('升级选中（1）')
  await confirm('将对选中的 1 家用户下发「全部系统（一键全量）」升级，确认继续？')
  await screen.findByText(/^升级指令已下发/)
  expect(issued()).toEqual([[3, 'all']])
})

it('lists a customer without any system, for which the service may send null', async () => {
  const { table, search, click, network } = await openPanel()
  const customer = { tenantId: 13, tenantName: '新景区', systemKeys: null, systems: null }
  network.intercept('/api/v1/cloud/upgrade/list', async () => Response.json({ code: 0, data: [customer] }))
  // The first list came before the interception. Enter loads the list again, and only then does
  // the customer with the null fields appear.
  await search('{Enter}')
  await table().findByText('未订购')
  // `filterTenants` reads `systemKeys?.includes`, so null keys count as not having the system, and
  // the table becomes empty.
  await click(/^电商平台（含实名制预约） 0$/)
  await table().findByText('没有符合条件的用户')
})

it('names the customers whose upgrade failed', async () => {
  const { click, confirm } = await openPanel()
  await click('一键升级全部（12）')
  await confirm('将对全部 12 家用户下发「全部系统（一键全量）」升级，确认继续？')
  // One failure out of 12 is enough for a warning instead of a success message, hence the
  // selector.
  await screen.findByText(
    '升级指令已下发：目标 12 家，成功 11 家，失败 1 家（北塬黄土地质公园），版本已更新至 V3.8.0',
    { selector: '.el-message--warning *' },
  )
})

it('upgrades a customer only once when the response is lost', async () => {
  const { table, user, confirm, issued, network } = await openPanel()
  network.intercept(ISSUE, loseReply)
  await user.click(table().getAllByRole('button', { name: '升级' })[0]!)
  await confirm('将对「澄湾岩汐国家地质公园」下发「全部系统（一键全量）」升级，确认继续？')
  // This text has no counts, because they are part of the lost reply.
  await screen.findByText('升级指令已下发，各用户的结果见升级历史')
  expect(issued()).toEqual([[1, 'all']])
})

it('only checks the result while it is unknown, and sends no second upgrade', async () => {
  const { click, confirm, issued, network } = await openPanel()
  // Cuts off both the reply and the list with which the result could be looked up, until
  // `reconnect` is called.
  const reconnect = loseReplyAndRecord(network, ISSUE, '/api/v1/cloud/upgrade/list')
  await click('一键升级全部（12）')
  await confirm('将对全部 12 家用户下发「全部系统（一键全量）」升级，确认继续？')
  await screen.findByText(/结果也没有查到/)
  await click('知道了')
  reconnect()
  await click('查询结果')
  await screen.findByText('升级指令已下发，各用户的结果见升级历史')
  await screen.findByRole('button', { name: '一键升级全部（12）' })
  // 12 entries, not 24: checking the result found the first upgrade and did not send it again.
  expect(issued()).toHaveLength(12)
})

it.each([
  ['all systems just before', 'all'],
  ['another system meanwhile', 'ticket'],
] as const)(
  'does not report a failed upgrade as issued when a colleague has upgraded %s',
  async (_, target) => {
    const { click, confirm, network, service } = await openPanel()
    const { platform } = service.world
    const upgradeElsewhere = () => {
      for (const tenant of tenants(platform).all())
        upgrades(platform).add(upgradeOf(platform, tenant, { target, operator: '陆望川' }))
    }
    // The page still holds the list from before these upgrades. Compared with that list, they
    // would look like the result of the user's own request.
    if (target === 'all') upgradeElsewhere()
    network.intercept(ISSUE, () => {
      // Here the times of the last upgrade do change during the request, but `isIssued` also
      // compares the target, and "ticket" is not "all".
      if (target === 'ticket') upgradeElsewhere()
      // Rejects without passing the request on, so the service never carries it out.
      return Promise.reject(new TypeError('lost on its way'))
    })
    await click('一键升级全部（12）')
    await confirm('将对全部 12 家用户下发「全部系统（一键全量）」升级，确认继续？')
    await screen.findByText(/目前没有查到刚才的操作/)
    await click('知道了')
    await screen.findByRole('button', { name: '一键升级全部（12）' })
    expect(screen.queryByText(/升级指令已下发/)).toBeNull()
  },
)

it('uses the default systems when the dictionary cannot be loaded', async () => {
  await openClient('/cloud/ops?m=ota', {
    as: 'admin',
    // The dictionary has to be unreachable before the page loads, which is why this test doesn't
    // use `openPanel`.
    prepare: ({ network }) => {
      network.disconnect('/api/v1/cloud/dicts')
    },
  })
  await waitFor(() => screen.getByRole('button', { name: /^智慧景区票务系统 12$/ }))
  expect(document.querySelector('.el-message')).toBeNull()
})
