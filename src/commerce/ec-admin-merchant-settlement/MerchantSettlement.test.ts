import { expect, it } from 'vitest'
import { openClient, screen, within } from '#testing'

it("takes out the park's own money, and finds the sheets of a month", async () => {
  const { user } = await openClient('/ec/admin/merchant/settlement', {
    as: 'manager',
    now: '2027-03-09 09:00',
  })
  await screen.findByText('已冻结')
  await user.type(screen.getByLabelText('结算周期'), '2027-03')
  await user.click(screen.getAllByText('查询')[0]!)
  await screen.findByText('2027-03', { selector: 'td *' })
  expect(screen.queryByText('2027-02')).toBeNull()

  await user.click(screen.getByText('发起提现'))
  await user.click(await screen.findByText('提交申请'))
  await screen.findByText('请输入提现金额')
  await user.type(screen.getByLabelText('提现金额'), '12.3')
  await user.click(screen.getByText('提交申请'))
  const row = within((await screen.findByText('¥12.30')).closest('tr')!)
  row.getByText('待审核')
})
