/*
 * Drives the tenant page as an admin and compares the screen with the tenants and statements
 * stored in the demo service. The groups cover the list and its forms, payments, and locking or
 * stopping a tenant. Many tests change the stored tenant after the page has loaded, as a colleague
 * would, and expect the page to notice before it overwrites anything. Others lose a reply and
 * expect the action to be carried out just once.
 */
import { describe, expect, it } from 'vitest'
import { loseReply, openClient, screen, signInTo, waitFor, within } from '#testing'
import type { DemoService } from '#demo/index'
import { statements } from '#demo/tenants/statementBook'
import { stopModules, tenants } from '#demo/tenants/tenantBook'

/**
 * The clock is fixed, so remaining days and expired contracts don't depend on the day of the test
 * run. `prepare` can change the stored data before the page reads it.
 */
const open = (prepare?: (client: { service: DemoService }) => void) =>
  openClient('/cloud/tenant', { as: 'admin', now: '2027-03-01 09:30', prepare })

/**
 * The result is bound to one row element. Tests that expect new content after a reload call this
 * again.
 */
const rowOf = async (name: string) => within((await screen.findByText(name)).closest('tr')!)
const dialog = async (title: string) => within(await screen.findByRole('dialog', { name: title }))
/**
 * Returns the stored tenant itself, so assigning to it changes the service's data. It is found by
 * its current name: after renaming, only the new name works.
 */
const savedTenant = ({ world }: DemoService, name: string) =>
  tenants(world.platform).where((tenant) => tenant.name === name)[0]!

describe('the list of tenants', () => {
  it('creates a tenant with a generated code, and only once when the response is lost', async () => {
    const { user, network, service } = await open()
    await user.click(await screen.findByText('开通新租户'))
    const form = await dialog('开通新租户')
    await user.click(form.getByText('生成编码'))
    await screen.findByText('请先填写景区名称')

    await user.type(form.getByLabelText('景区名称'), '望潮海岛')
    await user.click(form.getByText('生成编码'))
    // The letters are the pinyin initials of the name (wang chao hai dao), followed by a
    // three-digit number.
    await screen.findByText('已生成租户编码 WCHD001')
    await user.click(form.getByText('确认开通'))
    await form.findByText('请选择景区类型')
    await form.findByText('请输入联系人姓名')

    await user.click(form.getByLabelText('景区类型'))
    await user.click(await screen.findByRole('option', { name: '自然风光景区' }))
    await user.type(form.getByPlaceholderText('姓名'), '邬经理')
    // Intercepted only now, because the attempt above was stopped by the form's own checks.
    network.intercept('/api/v1/tenant/create', loseReply)
    await user.click(form.getByText('确认开通'))
    await screen.findByText('租户开通成功')
    ;(await rowOf('望潮海岛')).getByText('剩 365 天')
    expect(savedTenant(service, '望潮海岛').contacts).toEqual([{ name: '邬经理', phone: '' }])
    // Counts the whole test, so it also shows that the incomplete form sent nothing.
    expect(network.calls.filter((call) => call.endsWith('/tenant/create'))).toHaveLength(1)
  })

  it('accepts up to three contacts, and keeps at least one', async () => {
    const { user } = await open()
    await user.click(await screen.findByText('开通新租户'))
    const form = await dialog('开通新租户')
    // With a single contact there is no button to delete it. The button for adding disappears at
    // three and returns when one is removed.
    expect(form.queryByLabelText('删除联系人 1')).toBeNull()
    await user.click(form.getByText('添加联系人'))
    await user.click(form.getByText('添加联系人'))
    expect(form.queryByText('添加联系人')).toBeNull()
    await user.click(form.getByLabelText('删除联系人 3'))
    await form.findByText('添加联系人')
  })

  it('keeps data whose fields are left blank', async () => {
    const { user, service } = await open()
    // A copy, because saving may change the stored object and the comparison would then prove
    // nothing.
    const before = structuredClone(savedTenant(service, '临澜古城'))
    await user.click((await rowOf('临澜古城')).getByText('编辑'))
    const form = await dialog('编辑租户')
    // `type` appends to the text in the field, so the new name is the old one followed by these
    // two characters.
    await user.type(form.getByLabelText('租户名称'), '景区')
    await user.click(form.getByText('保存'))
    await screen.findByText('租户资料已更新')
    await rowOf('临澜古城景区')
    // Everything except the name must be unchanged, including values that the form shows as blank.
    expect(savedTenant(service, '临澜古城景区')).toEqual({ ...before, name: '临澜古城景区' })
  })

  it('keeps the package that a colleague has changed meanwhile', async () => {
    const { user, service } = await open()
    const row = await rowOf('临澜古城')
    const commerce = savedTenant(service, '临澜古城').commerce!
    // Makes sure that the next line is a real change. Otherwise the test would pass even if the
    // old plan were written back.
    expect(commerce.planCode).not.toBe('basic')
    // Changed after the list was loaded, so the row on the page still has the old plan. Saving a
    // remark must not bring it back.
    commerce.planCode = 'basic'
    await user.click(row.getByText('编辑'))
    const form = await dialog('编辑租户')
    await user.type(form.getByLabelText('备注'), '已回访')
    await user.click(form.getByText('保存'))
    await screen.findByText('租户资料已更新')
    expect(commerce).toMatchObject({ planCode: 'basic', remark: '已回访' })
  })

  it('asks before it shortens a commerce contract', async () => {
    const { user, service } = await open()
    const commerce = savedTenant(service, '临澜古城').commerce!
    commerce.expireDate = '2029-02-28'
    await user.click((await rowOf('临澜古城')).getByText('编辑'))
    const form = await dialog('编辑租户')
    // A year earlier than the stored 2029-02-28, which is what triggers the question.
    await user.type(form.getByLabelText('到期日期'), '2028-02-29{Enter}')
    await user.click(form.getByText('保存'))
    await user.click((await dialog('服务期会缩短')).getByText('取消'))
    // The button is enabled again when the cancelled save has ended. Checking the date earlier
    // could miss a late write.
    await waitFor(() => expect(form.getByText<HTMLElement>('保存').closest('button')!.disabled).toBe(false))
    expect(commerce.expireDate).toBe('2029-02-28')
  })

  it('enables commerce actions only for tenants with a commerce side', async () => {
    const { user } = await open()
    const row = await rowOf('砚湖美术馆')
    // Only the actions that need commerce data are disabled. The details still open and explain
    // why there are none.
    expect(row.getByText<HTMLElement>('编辑').closest('button')!.disabled).toBe(true)
    expect(row.getByText<HTMLElement>('生命周期').closest('button')!.disabled).toBe(true)
    await user.click(row.getByText('详情'))
    await screen.findByText('该租户尚未开通电商业务')
  })

  it('filters stopped tenants, and resets the filter', async () => {
    const { user, network } = await open()
    await rowOf('临澜古城')
    await user.click(screen.getByLabelText('系统使用'))
    await user.click(await screen.findByRole('option', { name: '已停止使用' }))
    await user.click(screen.getByText('查询'))
    await screen.findByText('暂无租户')
    // The exact address shows that the service does the filtering, and that filters left blank are
    // not sent.
    expect(network.calls.at(-1)).toBe('GET /api/v1/tenant/list?suspended=true')
    await user.click(screen.getByText('重置'))
    await rowOf('临澜古城')
  })
})

describe('a payment', () => {
  // Fills in the payment form without submitting it, so a test can still change the stored tenant
  // or the network first. Without `until`, the end date is left as the form offers it.
  async function pay(user: Awaited<ReturnType<typeof open>>['user'], yuan: string, until?: string) {
    await user.click((await rowOf('北塬黄土地质公园')).getByText('充值续费'))
    const form = await dialog('租户充值 / 续费')
    if (until) {
      await user.click(form.getByLabelText('续期至'))
      // The date is pasted only once the calendar is open, and Enter then accepts it.
      await screen.findByRole('grid', { hidden: true })
      await user.paste(until) // Fast typing would be taken for a barcode scanner.
      await user.keyboard('{Enter}')
    }
    // `type` would append to an amount that is already in the field.
    await user.clear(form.getByLabelText('充值金额（元）'))
    await user.type(form.getByLabelText('充值金额（元）'), yuan)
    return form
  }
  // Settled statements of exactly this amount, from all tenants. The tests therefore look for
  // amounts that identify their own payment.
  const paid = ({ world }: DemoService, cents: number) =>
    statements(world.platform).where(({ amountCent, status }) => amountCent === cents && status === 1)

  it('settles open bills and books the rest to the cent, only once when the response is lost', async () => {
    const { user, network, service } = await open()
    const form = await pay(user, '30019.99')
    const { tenantId } = savedTenant(service, '北塬黄土地质公园')
    network.intercept(`/api/v1/tenant/${tenantId}/recharge`, loseReply)
    await user.click(form.getByText('确认'))
    await screen.findByText('充值已登记')
    // The open bills take 30,000 yuan of the 30,019.99, and the remaining 19.99 yuan are booked as
    // 1999 cents.
    expect(paid(service, 1999)).toHaveLength(1)
    // No open bill is left. The tenant still stays locked, as the check below shows, because no
    // new end date was given.
    expect(
      statements(service.world.platform).where((bill) => bill.tenantId === tenantId && !bill.status),
    ).toEqual([])
    ;(await rowOf('北塬黄土地质公园')).getByText('已锁定')
  })

  it('is not reported as done because a colleague has set the same end date', async () => {
    const { user, network, service } = await open()
    const form = await pay(user, '43210', '2028-11-29')
    const park = savedTenant(service, '北塬黄土地质公园')
    // The payment never reaches the service, yet the end date becomes the requested one. The date
    // alone is therefore no proof that the payment was registered.
    const reconnect = network.intercept(`/api/v1/tenant/${park.tenantId}/recharge`, () => {
      park.expireDate = '2028-11-29'
      return Promise.reject(new TypeError('lost on the way'))
    })
    await user.click(form.getByText('确认'))
    await screen.findByText(/目前没有查到刚才的操作/)
    await user.click(screen.getByText('知道了'))
    await waitFor(() => expect(form.getByText<HTMLElement>('确认').closest('button')!.disabled).toBe(false))
    // The rest after the bills would be 43,210 − 30,000 = 13,210 yuan, or 1,321,000 cents. Nothing
    // has been booked yet.
    expect(paid(service, 1_321_000)).toEqual([])
    reconnect()
    await user.click(form.getByText('确认'))
    await screen.findByText('充值已登记')
    // The second attempt is booked once, with the form still filled in from the first.
    expect(paid(service, 1_321_000)).toHaveLength(1)
  })

  it('asks before it shortens a contract that a colleague has renewed', async () => {
    const { user, service } = await open()
    const form = await pay(user, '100', '2028-02-29')
    const park = savedTenant(service, '北塬黄土地质公园')
    // Set after the form was filled in, so the typed 2028-02-29 has become a year shorter than the
    // contract.
    park.expireDate = '2029-02-28'
    await user.click(form.getByText('确认'))
    const question = await dialog('服务期会缩短')
    question.getByText(/现在到 2029-02-28 才到期/)
    await user.click(question.getByText('取消'))
    await waitFor(() => expect(form.getByText<HTMLElement>('确认').closest('button')!.disabled).toBe(false))
    // Cancelling must stop the whole payment, not just the change of the date.
    expect([park.expireDate, paid(service, 10_000)]).toEqual(['2029-02-28', []])

    await user.click(form.getByText('确认'))
    await user.click(await screen.findByText('仍要缩短'))
    await screen.findByText('充值已登记')
    expect(park.expireDate).toBe('2028-02-29')
  })

  it('asks before it lifts a lock that a colleague has set meanwhile', async () => {
    const { user, service } = await open(({ service }) => {
      // Unlocked before the page loads, so the user has never seen a lock when the colleague sets
      // one below.
      savedTenant(service, '北塬黄土地质公园').locked = false
    })
    // The new end date matters here: a payment that renews the contract also unlocks the tenant.
    const form = await pay(user, '100', '2029-02-28')
    const park = savedTenant(service, '北塬黄土地质公园')
    park.locked = true
    await user.click(form.getByText('确认'))
    const question = await dialog('租户已锁定')
    await user.click(question.getByText('取消'))
    await waitFor(() => expect(form.getByText<HTMLElement>('确认').closest('button')!.disabled).toBe(false))
    expect([park.locked, paid(service, 10_000)]).toEqual([true, []])
  })

  it('renews the contract and unlocks the tenant if it has a new end date', async () => {
    const { user, service } = await open()
    const form = await pay(user, '31000', '2028-02-29')
    await user.click(form.getByText('确认'))
    await screen.findByText('充值已登记')
    // 31,000 yuan minus 30,000 for the open bills leaves 1,000 yuan, or 100,000 cents.
    expect(paid(service, 100_000)).toHaveLength(1)
    await waitFor(async () => (await rowOf('北塬黄土地质公园')).getByText('2028-02-29'))
    expect(savedTenant(service, '北塬黄土地质公园').locked).toBe(false)
  })

  it('keeps the typed end date for an expired contract', async () => {
    const { user, service } = await open()
    // Three days before the fixed clock. A date in the past is saved as typed, without being moved
    // to today.
    const form = await pay(user, '100', '2027-02-26')
    await user.click(form.getByText('确认'))
    await screen.findByText('充值已登记')
    expect(savedTenant(service, '北塬黄土地质公园').expireDate).toBe('2027-02-26')
  })
})

describe('a restriction', () => {
  const PARK = '澄湾岩汐国家地质公园'

  it('prevents sign-in until the tenant is unlocked', async () => {
    const { user, service } = await open()
    await user.click((await rowOf(PARK)).getByText('锁定'))
    await user.type(await screen.findByPlaceholderText('备注'), '欠费三个月')
    await user.click(screen.getByText('确认锁定'))
    await screen.findByText('租户已锁定')
    // The lock applies to the tenant's own accounts: its manager gets no session until the tenant
    // is unlocked below.
    expect(await signInTo(service, 'manager')).toBeNull()

    const unlock = await waitFor(async () => (await rowOf(PARK)).getByText('解锁'))
    await user.click((await rowOf(PARK)).getByText('生命周期'))
    // The reason typed when locking must be readable later in the tenant's life cycle.
    await screen.findByText('租户已锁定：欠费三个月')
    await user.click(screen.getByText('关闭'))
    await user.click(unlock)
    await user.click(await screen.findByText('确认解锁'))
    await screen.findByText('租户已解锁')
    expect(await signInTo(service, 'manager')).toBeTruthy()
  })

  it('stops the selected products until they are resumed', async () => {
    const { user, service, network } = await open()
    await user.click((await rowOf('临澜古城')).getByText('停止使用'))
    const form = await dialog('停止使用系统')
    await user.click(form.getByText('仅所选产品'))
    // All 9 products are ticked at first, so the click on one of them leaves 8 to be stopped.
    await form.findByText(/已勾选 9 \/ 9 项/)
    await user.click(form.getByLabelText('智慧票务'))
    // The first round declines and the second confirms, both from the same open form. This shows
    // that declining keeps the selection of 8 products.
    for (const answer of ['再想想', '确认停止']) {
      await user.click(form.getByText('确认停止使用'))
      await screen.findByText(/^将停止「临澜古城」所选 8 项产品，其余产品照常营业/)
      await user.click(screen.getByText(answer))
      // The old question has to be gone first, or the next round would find it instead of the new
      // one.
      await waitFor(() => expect(screen.queryByText(/^将停止「临澜古城」/)).toBeNull())
    }
    await waitFor(async () => (await rowOf('临澜古城')).getByText(/仅所选产品 · 8 项/))
    // Only the confirmed round may send a request.
    expect(network.calls.filter((call) => call.endsWith('/suspend'))).toHaveLength(1)
    expect(savedTenant(service, '临澜古城').stop?.modules).not.toContain('ticket')

    await user.click((await rowOf('临澜古城')).getByText('恢复使用'))
    await user.click(await screen.findByText('确认恢复'))
    await screen.findByText('已恢复使用')
    expect(savedTenant(service, '临澜古城').stop).toBeNull()
  })

  it('of all products is not replaced by one of a single product without asking', async () => {
    const { user, service } = await open()
    const row = await rowOf('临澜古城')
    const park = savedTenant(service, '临澜古城')
    // Stopped after the row was loaded, so the page still offers to stop a tenant that is already
    // stopped completely.
    stopModules(service.world.platform, park, { scope: 'ALL', modules: [], reason: '欠费' })
    await user.click(row.getByText('停止使用'))
    const form = await dialog('停止使用系统')
    await user.click(form.getByText('仅所选产品'))
    // Unticks this product. The new stop would cover only the others and so reopen this one, which
    // the question points out.
    await user.click(await form.findByLabelText('智慧票务'))
    await user.click(form.getByText('确认停止使用'))
    await user.click(await screen.findByText('确认停止'))
    const question = await dialog('已经停用')
    question.getByText(/原因：欠费.*继续会让「智慧票务」重新开放/)
    await user.click(question.getByText('取消'))
    await user.click(form.getByText('取消'))
    // After cancelling, the row must show the colleague's stop, which the page didn't know before.
    await waitFor(async () => (await rowOf('临澜古城')).getByText('全部已订阅产品'))
    expect(park.stop).toMatchObject({ scope: 'ALL', reason: '欠费' })
  })

  it('is not removed without asking when the user has seen only an earlier one', async () => {
    const { user, service } = await open(({ service }) =>
      stopModules(service.world.platform, savedTenant(service, '临澜古城'), {
        scope: 'ALL',
        modules: [],
        reason: '检修',
      }),
    )
    const row = await rowOf('临澜古城')
    const park = savedTenant(service, '临澜古城')
    // Still a stop, but with another reason and time than the one the user saw in the list.
    park.stop = { ...park.stop!, reason: '欠费', at: '2027-03-01 09:31:00' }
    await user.click(row.getByText('恢复使用'))
    await user.click(await screen.findByText('确认恢复'))
    const question = await dialog('停用有变动')
    question.getByText(/原因：欠费/)
    await user.click(question.getByText('取消'))
    expect(park.stop).toBeTruthy()
    // The second attempt needs no extra question, because the user has now been told about the
    // current stop.
    await user.click((await rowOf('临澜古城')).getByText('恢复使用'))
    await user.click(await screen.findByText('确认恢复'))
    await screen.findByText('已恢复使用')
  })

  it('needs at least one product, and shows an error when the products cannot be loaded', async () => {
    const { user, network } = await open()
    // Disconnected after the page has loaded, so only the list of products in the dialog fails.
    const reconnect = network.disconnect('/api/v1/module/catalog')
    await user.click((await rowOf('临澜古城')).getByText('停止使用'))
    const form = await dialog('停止使用系统')
    await user.click(form.getByText('仅所选产品'))
    const retry = await form.findByText('重新加载')
    // A failed load must not be presented as a tenant without products.
    expect(form.queryByText(/尚未订阅任何产品/)).toBeNull()
    await user.click(form.getByText('确认停止使用'))
    // Nothing could be ticked, so the form refuses to submit instead of sending an empty
    // selection.
    await screen.findByText('请至少选择一个要停止使用的产品')
    reconnect()
    await user.click(retry)
    await form.findByText(/已勾选 9 \/ 9 项/)
  })
})
