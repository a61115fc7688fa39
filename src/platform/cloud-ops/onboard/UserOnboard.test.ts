/*
 * Tests the page on which an operator signs up customers, edits their terms, looks at their
 * databases and stops or resumes their products. Each test opens its own client and works through
 * the visible page. Some tests change the service's records directly to act as a colleague, or
 * interfere with replies to see how the page recovers. Most start from the row of one existing
 * customer, which has the ID 3 in the service.
 */
import { expect, it, vi } from 'vitest'
import { loseReply, loseReplyAndRecord, openClient, screen, waitFor, within } from '#testing'
import { tenants } from '#demo/tenants/tenantBook'

const PATH = '/cloud/ops?m=onboard'

type User = Awaited<ReturnType<typeof openClient>>['user']

/**
 * Searches for the row afresh at each call, which matters after the list has been reloaded.
 */
const rowOf = async (name: string) => within((await screen.findByText(name)).closest('tr')!)

async function fillIn(user: User): Promise<void> {
  await user.click(await screen.findByText('新用户开通', { selector: 'button span' }))
  await user.type(await screen.findByLabelText('景区名称'), '澜汀湿地公园')
  await user.click(screen.getByLabelText('省份'))
  // Options are accepted even if the page counts them as hidden from assistive technology.
  await user.click(await screen.findByRole('option', { name: '浙江', hidden: true }))
  await user.type(screen.getByLabelText('景区类型'), '湿地')
  for (const [field, day] of [
    ['选择开通日期', '2027-01-01'],
    ['选择合同截止日期', '2027-12-31'],
  ] as const) {
    // Enter confirms the typed date in the picker.
    await user.type(screen.getByPlaceholderText(field), `${day}{Enter}`)
  }
}

it('creates a customer only once when the response is lost, and shows the issued data', async () => {
  const { user, network } = await openClient(PATH, { as: 'admin' })
  await fillIn(user)
  network.intercept('/api/v1/cloud/tenant/onboard', loseReply)
  // The path of the list begins with the path intercepted above. It is let through explicitly, so
  // that the page can look up whether the customer was created.
  network.intercept('/api/v1/cloud/tenant/onboard-list', (pass) => pass())
  await user.click(screen.getByText('确认开通'))

  const issued = within((await screen.findByText('开通成功')).closest<HTMLElement>('.el-dialog')!)
  issued.getByText('ZJLTSD001')
  // Compares the whole entry, because a search for part of it would also count requests for the
  // list.
  expect(network.calls.filter((call) => call === 'POST /api/v1/cloud/tenant/onboard')).toHaveLength(1)
  await user.click(issued.getByText('我知道了'))
  ;(await rowOf('澜汀湿地公园')).getByText('湿地')
})

it('keeps the form when saving fails, and clears the city when the province changes', async () => {
  const { user, network } = await openClient(PATH, { as: 'admin' })
  await user.click((await rowOf('临澜古城')).getByText('编辑'))
  await screen.findByDisplayValue('江苏 · 苏州市 → 省份码+地市码+四位序号')
  await user.click(screen.getByLabelText('省份'))
  await user.click(await screen.findByRole('option', { name: '浙江', hidden: true }))
  // The city in the preview falls back to the placeholder "地市", which shows that the old city,
  // 苏州市, was cleared.
  await screen.findByDisplayValue('浙江 · 地市 → 省份码+地市码+四位序号')

  // The slash at the end limits this to saving one customer. The list, whose path goes on with
  // "-list", stays reachable.
  network.disconnect('/api/v1/cloud/tenant/onboard/')
  await user.click(screen.getByText('保存修改'))
  await screen.findByText('无法连接到服务，请确认后端已启动')
  screen.getByDisplayValue('浙江 · 地市 → 省份码+地市码+四位序号')
})

it('keeps changes that a colleague has saved before and after the dialog was opened', async () => {
  const { user, service } = await openClient(PATH, { as: 'admin' })
  const row = await rowOf('临澜古城')
  // This is the service's own record, so changes to it reach the page only when it reads again.
  const park = tenants(service.world.platform).get(3)
  // The fee is stored in cents: 9,900,000 are 99,000 yuan.
  const renewed = { contractEnd: '2030-10-29', feeCent: 9_900_000 }
  Object.assign(park.terms, renewed)
  // The end date is kept in two places, and both must agree, as the last check of this test
  // confirms.
  park.expireDate = renewed.contractEnd

  await user.click(row.getByText('编辑'))
  await screen.findByDisplayValue('2030-10-29')
  await user.type(screen.getByLabelText('备注'), '已回访')
  // This second change comes after the dialog has read the record. The first save must therefore
  // stop with a notice and store nothing.
  park.terms.payMethod = 'online'
  await user.click(screen.getByText('保存修改'))
  await user.click(await screen.findByText('知道了'))
  expect(park.terms.remark).not.toContain('已回访')

  // The second save goes through. It must add the remark and still keep the payment method that
  // was changed meanwhile.
  await user.click(screen.getByText('保存修改'))
  await screen.findByText('开通信息已更新')
  expect(park.terms).toMatchObject({
    ...renewed,
    payMethod: 'online',
    remark: expect.stringContaining('已回访'),
  })
  expect(park.expireDate).toBe('2030-10-29')
})

it("saves at the next click after a lost response, without reporting its own change as a colleague's", async () => {
  const { user, network } = await openClient(PATH, { as: 'admin' })
  await user.click((await rowOf('临澜古城')).getByText('编辑'))
  await user.type(await screen.findByLabelText('备注'), '已回访')
  const restore = loseReplyAndRecord(
    network,
    '/api/v1/cloud/tenant/onboard/',
    '/api/v1/cloud/tenant/onboard-list',
  )
  await user.click(screen.getByText('保存修改'))
  await screen.findByText('无法连接到服务，请确认后端已启动')
  restore()
  // The record may now differ from what the dialog read because of the first save. Success must
  // follow directly, without the notice that a colleague's change brings.
  await user.click(screen.getByText('保存修改'))
  await screen.findByText('开通信息已更新')
})

it('shows the databases of a customer, and a warning for rows without an owner', async () => {
  const { user, network } = await openClient(PATH, { as: 'admin' })
  const orphanRows = { label: '门票订单', table: 'ticket_order', rows: 7 }
  network.intercept('/api/v1/cloud/tenant/3/db', async (pass) => {
    const reply = await (await pass()).json()
    // Replaces two fields and keeps the rest of the reply as the service sent it.
    return Response.json({ ...reply, data: { ...reply.data, csv: '', warnings: [orphanRows] } })
  })
  await user.click((await rowOf('临澜古城')).getByText('数据库'))
  await screen.findByText('串数据告警')
  await user.click(screen.getByText('导出清单'))
  await screen.findByText('暂无可导出的数据库清单')
})

it('stops all products with the reason for the notice, and resumes them', async () => {
  const { user, network } = await openClient(PATH, { as: 'admin' })
  const sent: unknown[] = []
  // Taken before the stub is set. The stub would otherwise call itself without end.
  const { fetch } = globalThis
  vi.stubGlobal('fetch', (path: string, init?: RequestInit) => {
    // The recorded network calls hold only method and path, so the request body has to be caught
    // here.
    if (path.endsWith('/suspend')) sent.push(JSON.parse(String(init?.body)))
    return fetch(path, init)
  })
  await user.click((await rowOf('临澜古城')).getByText('手工停止使用'))
  await user.click(await screen.findByText('确认停止使用'))
  await screen.findByText(/^即将停止「临澜古城」的 9 项已订阅产品/)
  await user.click(screen.getByText('确认停止'))
  await screen.findByText('已停止使用：锁定 9 个产品，已向景区发送提醒')
  expect(sent).toEqual([{ scope: 'ALL', modules: [], reason: '欠费' }])

  // The check is repeated until it passes, with a new search for the row each time, because the
  // list changes after the reply.
  await waitFor(async () => (await rowOf('临澜古城')).getByText('已停止使用'))
  await user.click((await rowOf('临澜古城')).getByText('恢复使用'))
  await user.click(await screen.findByText('确认恢复'))
  await waitFor(async () => (await rowOf('临澜古城')).getByText('正常使用'))
  expect(network.calls).toContain('POST /api/v1/tenant/3/resume')
})
