/*
 * Tests the agencies page through the whole client, working against a demo service whose network
 * calls can be intercepted. Most tests fill in the form as a manager, save, and then compare the
 * messages on screen with the records the service holds. Several make the reply fail after the
 * service has done its work, or stop the request before it gets there, because the page has to
 * tell these two cases apart. The demo data starts with three agencies, which the expected counts
 * and indexes rely on.
 */
import { describe, expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within, type Network } from '#testing'
import { agencies } from '#demo/agencies/agencyBook'
import type { DemoService } from '#demo/index'

const PATH = '/admin/agency'

/**
 * Looks the row up afresh on each call, since a reload of the table may replace its elements.
 */
const rowOf = async (name: string) => within((await screen.findByText(name)).closest('tr')!)
/**
 * Reads the records from the service's own data, so a check doesn't depend on what the page
 * displays.
 */
const savedAgencies = ({ world }: DemoService) => agencies(world.tenant(1)).all()

type Interceptor = Parameters<Network['intercept']>[1]

/** Intercepts only the call that saves an agency. */
const onSave = (network: Network, intercept: Interceptor) =>
  network.intercept('/api/v1/agency', (pass) =>
    network.calls.at(-1) === 'POST /api/v1/agency' ? intercept(pass) : pass(),
  )
/**
 * `fetch` also rejects with a TypeError when the network fails. `pass` isn't called, so the
 * request doesn't reach the service.
 */
const noConnection = () => Promise.reject(new TypeError('no connection'))
/** The service saves the agency, but a gateway in front of it replies with an error. */
const badGateway: Interceptor = async (pass) => {
  // Has to come before the error response, or nothing would be saved and the tests would cover an
  // ordinary failure.
  await pass()
  return new Response('Bad Gateway', { status: 502 })
}

const chooseLicence = (user: Awaited<ReturnType<typeof openClient>>['user']) =>
  user.upload(
    document.querySelector<HTMLInputElement>('input[type="file"]')!,
    new File(['…'], 'licence.png', { type: 'image/png' }),
  )

/**
 * Opens the form and fills in a name and an unused code, but leaves saving to the test. `options`
 * can replace the role, because it is spread last.
 */
async function openForm(options?: Parameters<typeof openClient>[1]) {
  const client = await openClient(PATH, { as: 'manager', ...options })
  await client.user.click(await screen.findByText('开通旅行社'))
  await client.user.type(await screen.findByLabelText('旅行社名称'), '听潮假期')
  await client.user.type(screen.getByLabelText('旅行社编码'), 'tingchao')
  return client
}

describe('a new agency', () => {
  it('can sign in immediately, by SMS to its contact phone', async () => {
    const { user, service, messages } = await openForm()
    await user.type(screen.getByLabelText('联系电话'), '13800002222')
    await user.type(screen.getByLabelText('授信额度'), '5000')
    await user.click(screen.getByText('保存'))
    ;(await rowOf('听潮假期')).getByText('¥5000.00', { selector: 'td:nth-child(6) *' })

    // Calls the service directly, without the client, which is still signed in as the manager.
    const post = async (path: string, body: object) => {
      const init = { method: 'POST', body: JSON.stringify(body) }
      return (await service.fetch(new Request(`http://localhost/api/v1/auth/${path}`, init))).json()
    }
    await post('smsCode', { phone: '13800002222' })
    // Takes the last group of six digits in the newest message, as other digits in the text could
    // match first.
    const smsCode = messages.at(-1)!.match(/\d{6}/g)!.at(-1)
    const { data } = await post('loginBySms', { phone: '13800002222', smsCode })
    expect(data.user).toMatchObject({ username: 'tingchao', roleCode: 'AGENCY' })
  })

  it('is created only once when the response is lost', async () => {
    const { user, network, service } = await openForm()
    // The agency exists although the client gets no reply, so the page must find that out instead
    // of sending it again.
    onSave(network, loseReply)
    await user.click(screen.getByText('保存'))
    await screen.findByText('旅行社已开通')
    expect(savedAgencies(service).filter(({ shortCode }) => shortCode === 'tingchao')).toHaveLength(1)
  })

  it('is not confused with another agency that has the same code, and leaves its licence unchanged', async () => {
    const { user, network } = await openForm()
    await user.clear(screen.getByLabelText('旅行社编码'))
    await user.type(screen.getByLabelText('旅行社编码'), 'haijia')
    await chooseLicence(user)
    // This request is never processed, yet the service does have an agency with the code "haijia".
    // Looking for the code alone would therefore report a success and upload the licence to the
    // wrong agency.
    onSave(network, noConnection)
    await user.click(screen.getByText('保存'))
    await user.click(await screen.findByText('知道了'))
    // Waits until saving has ended. Otherwise the two checks for absence below could pass simply
    // because they ran too early.
    await waitFor(() => expect(screen.getByText('保存').closest('button')!.disabled).toBe(false))
    expect(screen.queryByText('旅行社已开通')).toBeNull()
    expect(network.calls.filter((call) => call.includes('/license'))).toEqual([])
  })

  it('keeps the form when its code is already in use', async () => {
    const { user } = await openForm()
    await user.clear(screen.getByLabelText('旅行社编码'))
    await user.type(screen.getByLabelText('旅行社编码'), 'haijia')
    await user.click(screen.getByText('保存'))
    await screen.findByText('「haijia」已被使用，请换一个')
    expect(screen.getByLabelText<HTMLInputElement>('旅行社名称').value).toBe('听潮假期')
  })

  it('needs a ticket type and a price in every line, and accepts 0 as a price', async () => {
    const { user, service } = await openForm()
    await user.click(screen.getByText('添加票型'))
    await user.click(screen.getByText('保存'))
    await screen.findByText('请选择票型')
    await screen.findByText('请填写结算价')
    // Still the three agencies of the demo data, so the incomplete line kept the form from being
    // saved.
    expect(savedAgencies(service)).toHaveLength(3)

    await user.click(screen.getByLabelText('票型', { selector: 'input' }))
    await user.click(await screen.findByText('儿童票', { selector: '.el-select-dropdown__item *' }))
    await user.type(screen.getByLabelText('结算价'), '0')
    await user.click(screen.getByText('保存'))
    await screen.findByText('旅行社已开通')
    // The price 0 must arrive as a number and not be dropped as an empty value.
    expect(savedAgencies(service).at(-1)!.tickets).toMatchObject([{ ticketTypeId: 2, settlePriceCent: 0 }])
  })
})

it('keeps the saved phone number if none is typed, and clears emptied fields', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  await user.click((await rowOf('同行国际旅行社')).getByText('编辑'))
  await user.clear(await screen.findByLabelText('备注'))
  await user.click(screen.getByText('保存'))
  await screen.findByText('旅行社已更新')
  // The two blank fields differ: an untyped phone number leaves the saved one in place, while an
  // emptied remark is removed.
  expect(savedAgencies(service)[0]).toMatchObject({ phone: '13900010008', remark: undefined })
  expect(savedAgencies(service)[0]!.tickets).toHaveLength(3)
})

it('does not restore credit and prices that a colleague has changed', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  const agency = savedAgencies(service)[1]!
  await user.click((await rowOf(agency.name)).getByText('编辑'))
  await user.type(await screen.findByLabelText('备注'), '周末团')
  // Changes the stored record while the form is open, as a colleague's save would. Amounts are in
  // cents, so 70_000_00 appears in the form as 70000.00.
  agency.creditLimitCent = 70_000_00
  agency.tickets = [{ ...agency.tickets[0]!, settlePriceCent: 8000 }]
  await user.click(screen.getByText('保存'))
  await user.click(await screen.findByText('知道了'))
  // The first attempt to save ends with a notice, after which the form has the colleague's credit
  // limit and price. The remark typed before is kept, as the last check shows.
  expect(screen.getByLabelText<HTMLInputElement>('授信额度').value).toBe('70000.00')

  const price = screen.getByLabelText<HTMLInputElement>('结算价')
  expect(price.value).toBe('80.00')
  // The user can still change the price on top of the colleague's: 81 is stored as 8100 cents, in
  // the line with the same id.
  await user.clear(price)
  await user.type(price, '81')
  await user.click(screen.getByText('保存'))
  await screen.findByText('旅行社已更新')
  expect(savedAgencies(service)[1]).toMatchObject({
    creditLimitCent: 70_000_00,
    remark: '周末团',
    tickets: [{ id: 1, settlePriceCent: 8100 }],
  })
})

it('reports when only the business licence could not be uploaded', async () => {
  const { user, network } = await openForm()
  // Cuts off only a path below `/api/v1/agency`, so the agency itself is saved and just the upload
  // fails.
  network.disconnect('/api/v1/agency/1')
  await chooseLicence(user)
  await user.click(screen.getByText('保存'))
  await screen.findByText(/^保存成功，但营业执照上传失败：/)
  await screen.findByText('旅行社已开通')
})

it('shows the saved state when the response to a change or a removal is lost', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  // The new limit is stored before the 502 arrives, so the page should report success and show
  // ¥200000.00.
  onSave(network, badGateway)
  await user.click((await rowOf('海岬假日旅行社')).getByText('编辑'))
  const limit = await screen.findByLabelText('授信额度')
  await user.clear(limit)
  await user.type(limit, '200000')
  await user.click(screen.getByText('保存'))
  await screen.findByText('旅行社已更新')
  await waitFor(async () => (await rowOf('海岬假日旅行社')).getByText('¥200000.00'))

  // The same for disabling: the button must offer to enable the agency again, despite the error.
  network.intercept('/api/v1/agency/3', badGateway)
  await user.click((await rowOf('拾光研学旅行社')).getByText('停用'))
  await waitFor(async () => (await rowOf('拾光研学旅行社')).getByText('启用', { selector: 'button *' }))
})

it('disables an agency immediately, and deletes it after a confirmation', async () => {
  const { user, service } = await openForm()
  await user.click(screen.getByText('保存'))
  await user.click((await rowOf('听潮假期')).getByText('停用'))
  // The selector restricts the match to button labels, because the same word could appear
  // elsewhere in the row.
  await waitFor(async () => (await rowOf('听潮假期')).getByText('启用', { selector: 'button *' }))
  await user.click((await rowOf('听潮假期')).getByText('删除'))
  await screen.findByText('确认停用并删除「听潮假期」？')
  await user.click(screen.getByText('确定'))
  // Back to three records, so the new agency is really gone from the service and not just from the
  // table.
  await waitFor(() => expect(savedAgencies(service)).toHaveLength(3))
})

it('is read-only for users who may not manage agencies', async () => {
  await openClient(PATH, { as: 'finance01' })
  // Waits for the table first, so that the missing buttons can't be explained by a page that is
  // still loading.
  const row = await rowOf('海岬假日旅行社')
  row.getByText('查看')
  expect(row.queryByText('编辑')).toBeNull()
  expect(screen.queryByText('开通旅行社')).toBeNull()
})
