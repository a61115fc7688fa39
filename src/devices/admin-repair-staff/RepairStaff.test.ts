/*
 * Runs the staff page against a demo service and checks adding, editing, deleting, the report and
 * the read-only view. Each test opens its own client as manager, acts through visible texts, and
 * compares the screen with the records in the service's staff book. Changes made directly in that
 * book stand for a colleague's work or for special starting data.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, removePermission, waitFor, within } from '#testing'
import { repairOrders } from '#demo/repairs/repairBook'
import { repairStaff } from '#demo/repairs/staffBook'

const PATH = '/admin/repair-staff'
const roster = () => within(document.querySelector<HTMLElement>('#pane-roster')!)
/**
 * Waits for the name in the roster pane, then limits queries to its table row, since every row has
 * the same button texts.
 */
const memberRow = async (name: string) => within((await roster().findByText(name)).closest('tr')!)

it('adds a repairer only once when the response is lost', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'manager' })
  await memberRow('石敢当')
  await user.click(screen.getByText('新增检修人员'))
  await user.click(await screen.findByText('保存'))
  // Saving the empty form gives one message for each of the three required fields.
  await waitFor(() => expect(screen.getAllByText('工号、姓名、手机号必填')).toHaveLength(3))
  await user.type(screen.getByLabelText('工号'), 'JX004')
  await user.type(screen.getByLabelText('姓名'), '林一舟')
  await user.type(screen.getByLabelText('手机号'), '13900010044')
  network.intercept('/api/v1/repair/staff/save', loseReply)
  await user.click(screen.getByText('保存'))
  await screen.findByText('检修人员已保存')
  ;(await memberRow('林一舟')).getByText('在职')
  // Counts in the service's own book, because a member saved twice could go unnoticed on the
  // screen.
  expect(repairStaff(service.world.tenant(1)).all()).toHaveLength(4)
})

it('saves edited fields, and keeps the phone number that a colleague has changed', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  const row = await memberRow('罗半山')
  const [member] = repairStaff(service.world.tenant(1)).where(({ name }) => name === '罗半山')
  // Changes the stored member after the row was drawn, so the list on the screen is out of date
  // when the form opens.
  Object.assign(member!, { phone: '13900010099', status: 0 })
  await user.click(row.getByText('编辑'))
  // The new number proves that the form loads the current record instead of copying the row.
  await screen.findByDisplayValue('13900010099')
  // Typing adds to the job title already in the field, which gives 弱电技术员（组长） below.
  await user.type(screen.getByLabelText('职务'), '（组长）')
  await user.click(screen.getByText('保存'))
  await screen.findByText('检修人员已保存')
  await (await memberRow('罗半山')).findByText('弱电技术员（组长）')
  expect(member).toMatchObject({ phone: '13900010099', status: 0 })
})

it('does not delete a repairer with open orders, and explains why', async () => {
  const { user } = await openClient(PATH, { as: 'manager' })
  await user.click((await memberRow('石敢当')).getByText('删除'))
  await user.click(await screen.findByText('确定删除'))
  await screen.findByText(/^删除失败：名下还有 3 个未关闭的工单/)
  await memberRow('石敢当')
})

it('reports all repairers with orders in the period, also those not on the staff list', async () => {
  const { user } = await openClient(PATH, {
    as: 'manager',
    now: '2027-03-20 16:00',
    prepare({ service }) {
      const scope = service.world.tenant(1)
      // Order 6 supplies the staff number, so the member removed here is certain to have an order
      // that the report must still list.
      const { maintainerNo } = repairOrders(scope).get(6)
      const [gone] = repairStaff(scope).where(({ staffNo }) => staffNo === maintainerNo)
      repairStaff(scope).remove(gone!.id)
    },
  })
  await user.click(await screen.findByText('维修统计与报表'))
  const report = within(document.querySelector<HTMLElement>('#pane-report')!)
  const row = within((await report.findByText('罗半山')).closest('tr')!)
  row.getByText('未登记')
  await waitFor(() => report.getByText('2027-03-01 ~ 2027-03-31'))
})

it('shows the staff list read-only without the permission to edit it', async () => {
  await openClient(PATH, {
    as: 'manager',
    prepare: ({ service }) => removePermission(service, 'repair:staff:edit'),
  })
  expect((await memberRow('石敢当')).queryByText('编辑')).toBeNull()
  expect(screen.queryByText('新增检修人员')).toBeNull()
})
