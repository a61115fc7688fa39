/*
 * Tests the page for offline handhelds against the demo service: deciding uploaded checks and
 * assigning ticket allowances. Records get in through the upload address, as a handheld would send
 * them, before the manager works on them in the page. Both tests lose a reply on purpose, to show
 * that an action already carried out isn't done twice.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, signInTo, within } from '#testing'
import type { DemoService } from '#demo/index'
import type { OfflineCheck } from '@/core/records/offlineTickets'

const PATH = '/admin/device-offline'
const NOW = '2027-03-09 06:00'
const OFFLINE = '/api/v1/device/offline'

/** Uploads offline checks whose tickets were not found on the handheld. */
async function uploadMissedChecks(
  service: DemoService,
  ...checks: Array<Partial<OfflineCheck>>
): Promise<void> {
  const { token } = await signInTo(service, 'gate01')
  // Ids are numbered within one call, so checks uploaded together stay distinct. `check` is spread
  // last and overrides the defaults.
  const items = checks.map((check, index) => ({
    clientTxId: `HH5-${index}`,
    occurredAt: '2027-03-08 21:30:00',
    txType: 'CHECK',
    method: 'qrcode',
    matchResult: 'MISS',
    ticketNo: '',
    ...check,
  }))
  await service.fetch(
    new Request(`http://localhost${OFFLINE}/upload`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
      body: JSON.stringify({ items }),
    }),
  )
}

const rowOf = async (ticketNo: string) => within((await screen.findByText(ticketNo)).closest('tr')!)

it('the offline page decides each pending record once, and shows its local time', async () => {
  const { user, network } = await openClient(PATH, {
    as: 'manager',
    now: NOW,
    prepare: ({ service }) =>
      uploadMissedChecks(service, { ticketNo: 'A1' }, { method: 'phone', phone: '13800001111' }),
  })
  const row = await rowOf('A1')
  // The upload said 21:30 on the 8th. The page shows it 8 hours later, which moves it to the next
  // day.
  row.getByText('2027-03-09 05:30:00')
  row.getByText('本地票库未命中')

  await user.click(row.getByText('通过'))
  await screen.findByText('确认通过（补记核销）这条流水？')
  await user.click(screen.getByText('确定'))
  // Approval fails because no ticket A1 is valid that day, so the record stays pending and can
  // still be rejected below.
  await screen.findByText('未找到当日有效的票据')

  // The response is lost, but the reloaded list shows that the record was decided.
  network.intercept(`${OFFLINE}/resolve`, loseReply)
  // The row is looked up again, because the list may have been redrawn since the first attempt.
  await user.click((await rowOf('A1')).getByText('驳回'))
  await user.click(await screen.findByText('确定'))
  await screen.findByText('待裁决流水（1）')
  // A check without a ticket number is listed by its phone number.
  await rowOf('手机 13800001111')
  expect(screen.queryByText('A1')).toBeNull()
})

it('the offline page adds an allowance only once, even if the first response was lost', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager', now: NOW })
  await user.click(await screen.findByText('分配离线票额'))
  await user.click(await screen.findByText('确定'))
  // Confirming without a device and ticket type only brings up this message.
  await screen.findByText('请选择设备与票型')

  await user.click(screen.getByLabelText('设备'))
  await user.click(await screen.findByText(/SC-001/))
  expect(screen.getByLabelText<HTMLInputElement>('日期').value).toBe('2027-03-09')
  // The first confirmation loses its reply, so the page can't know whether the allowance was
  // saved.
  const undo = network.intercept(`${OFFLINE}/quota/assign`, loseReply)
  await user.click(screen.getByText('确定'))
  await screen.findByText('无法连接到服务，请确认后端已启动')
  undo()
  await user.click(screen.getByText('确定'))
  // Still 50 in total after two confirmations: the second added nothing on top.
  await screen.findByText('已分配：共 50 张，剩余 50 张')
})
