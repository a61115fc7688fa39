/*
 * Creates and edits plans through the dialog of the package page and checks what reaches the
 * service. The cases are a quota that isn't an object, a reply that lacks fields, and a list that
 * is out of date when editing starts.
 */
import { expect, it } from 'vitest'
import { plans } from '#demo/ec/platform/packageBook'
import { openClient, screen, waitFor, within } from '#testing'

const PATH = '/cloud/ec/package'

it('creates a plan only if its quota is a JSON object', async () => {
  const { user, network } = await openClient(PATH, { as: 'admin' })
  await user.click(await screen.findByText('新建套餐'))
  await user.type(await screen.findByLabelText('套餐名称'), '体验版')
  await user.type(screen.getByLabelText('套餐代码'), 'trial')
  // The quota is pasted because `user.type` reads brackets and braces as key names.
  await user.click(screen.getByLabelText('配额 JSON'))
  await user.paste('[5]')
  await user.click(screen.getByText('保存'))
  await screen.findByText('配额必须是 JSON 对象')
  // The refusal must come from the form, before any request is sent.
  expect(network.calls.filter((call) => call.startsWith('POST'))).toEqual([])

  await user.clear(screen.getByLabelText('配额 JSON'))
  await user.paste('{"account": 5, "device": 1}')
  await user.click(screen.getByText('保存'))
  await screen.findByText('套餐已创建')
  const row = within((await screen.findByText('体验版')).closest('tr')!)
  row.getByText('account 5 · device 1')
  // No duration was entered, so this is the form's own default.
  row.getByText('30 天')
})

it('updates a plan by `id` if the service sends no `planId`', async () => {
  const { user, network } = await openClient(PATH, {
    as: 'admin',
    prepare: ({ network }) => {
      // The plan has neither `planId` nor a duration, so the request must fall back to 1001 and
      // the form to 30 days.
      network.intercept('/api/v1/ec/package/plan/list', async () =>
        Response.json({
          code: 0,
          data: { list: [{ id: 1001, planName: '旧版', planCode: 'old', price: '9.5' }] },
        }),
      )
    },
  })
  await user.click(await screen.findByText('编辑'))
  const days = await screen.findByLabelText<HTMLInputElement>('时长（天）')
  // Saving must wait until the form has taken over the plan.
  await waitFor(() => expect(days.value).toBe('30'))
  await user.click(screen.getByText('保存'))
  await waitFor(() => expect(network.calls).toContain('PUT /api/v1/ec/package/plan/1001'))
})

it('keeps the price that a colleague has changed since the list was loaded', async () => {
  const { user, service } = await openClient(PATH, { as: 'admin' })
  const row = within((await screen.findByText('基础版')).closest('tr')!)
  const plan = plans(service.world.platform).where(({ planCode }) => planCode === 'basic')[0]!
  // Changes the stored plan behind the page, whose list still has the old price.
  plan.price = 12_800.55
  await user.click(row.getByText('编辑'))
  await user.type(await screen.findByLabelText('说明'), '，含培训')
  await user.click(screen.getByText('保存'))
  await screen.findByText('套餐已更新')
  // Only the description was edited, so saving must not write the old price back.
  expect(plan).toMatchObject({ price: 12_800.55, description: expect.stringContaining('，含培训') })
})
