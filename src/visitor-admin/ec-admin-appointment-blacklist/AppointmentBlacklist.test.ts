/*
 * Clicks through the blacklist page as a manager: first adding an entry after two refusals, then
 * removing the one entry of the second page. Both tests work on the blacklist of tenant 1, which
 * they reach through the service of the opened client. The expected texts appear only after
 * replies, so most steps wait for a message before the next one begins.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import { blacklist } from '#demo/ec/appointments/appointmentBook'
import type { DemoService } from '#demo/index'

const PATH = '/ec/admin/appointment/blacklist'
const blacklistOf = ({ world }: DemoService) => blacklist(world.tenant(1))

it('the blacklist page blocks a phone number permanently and for all projects by default', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  await user.click(await screen.findByText('新增黑名单'))
  await user.type(await screen.findByLabelText('姓名'), '林晚')
  // This number has ten digits and is refused; the one typed after it has eleven.
  await user.type(screen.getByLabelText('手机号'), '2361111222')
  await user.click(screen.getByText('保存'))
  await screen.findByText('手机号格式不正确')
  await user.clear(screen.getByLabelText('手机号'))
  await user.type(screen.getByLabelText('手机号'), '12611112222')
  await user.type(screen.getByLabelText('关联项目'), '99')
  await user.click(screen.getByText('保存'))
  await screen.findByText('关联项目不存在，请核对项目 ID')
  // Saving with this field empty makes the entry count for all projects, shown as 全部 in the row.
  await user.clear(screen.getByLabelText('关联项目'))
  await user.click(screen.getByText('保存'))
  await screen.findByText('已加入黑名单')

  const row = within((await screen.findByText('12611112222')).closest('tr')!)
  row.getByText('永久')
  row.getByText('全部')
  expect(blacklistOf(service).all().at(-1)).toMatchObject({
    name: '林晚',
    idNo: undefined,
    projectId: undefined,
  })
})

it('the blacklist page goes back a page when the only entry of the last page is removed', async () => {
  const { user } = await openClient(PATH, {
    as: 'manager',
    prepare({ service }) {
      // Fills the list up to 21 entries, one more than a page holds. With 3 entries at the start
      // it adds 游客3 to 游客20, and `10 + i` keeps two digits throughout, so each phone number has
      // eleven.
      for (let i = blacklistOf(service).all().length; i <= 20; i++) {
        blacklistOf(service).add({ name: `游客${i}`, phone: `136000000${10 + i}` })
      }
    },
  })
  await user.click(await screen.findByText('2', { selector: '.el-pager *' }))
  const first = within((await screen.findByText('贺迟迟')).closest('tr')!)
  await user.click(first.getByText('移除'))
  await screen.findByText('确定将「贺迟迟」移出黑名单吗？')
  await user.click(screen.getByText('移除', { selector: '.el-message-box__btns *' }))
  await screen.findByText('已移除')
  // This entry is on the first page, so finding it shows that the page has changed.
  await screen.findByText('游客20')
  await waitFor(() => expect(screen.queryByText('贺迟迟')).toBeNull())
})
