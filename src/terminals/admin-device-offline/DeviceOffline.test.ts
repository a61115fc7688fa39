import { expect, it } from 'vitest'
import { loseReply, openClient, screen, signedIn, within } from '#testing'
import type { DemoService } from '#demo/index'
import type { OfflineCheck } from '@/core/records/offlineTickets'

const PATH = '/admin/device-offline'
const NOW = '2027-03-09 06:00'
const OFFLINE = '/api/v1/device/offline'

/** A gate's handheld found these tickets in no list. */
async function missAt(service: DemoService, ...searched: Array<Partial<OfflineCheck>>): Promise<void> {
  const { token } = await signedIn(service, 'gate01')
  const items = searched.map((search, count) => ({
    ...{ clientTxId: `HH5-${count}`, occurredAt: '2027-03-08 21:30:00', txType: 'CHECK' },
    ...{ method: 'qrcode', matchResult: 'MISS', ticketNo: '', ...search },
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

it('decides what could not be booked, once, and shows when it happened here', async () => {
  const { user, network } = await openClient(PATH, {
    ...{ as: 'manager', now: NOW },
    prepare: ({ service }) => missAt(service, { ticketNo: 'A1' }, { method: 'phone', phone: '13800001111' }),
  })
  const row = await rowOf('A1')
  row.getByText('2027-03-09 05:30:00')
  row.getByText('本地票库未命中')

  await user.click(row.getByText('通过'))
  await screen.findByText('确认通过（补记核销）这条流水？')
  await user.click(screen.getByText('确定'))
  await screen.findByText('未找到当日有效的票据')

  // The answer is lost, and the list tells that it was decided.
  network.intercept(`${OFFLINE}/resolve`, loseReply)
  await user.click((await rowOf('A1')).getByText('驳回'))
  await user.click(await screen.findByText('确定'))
  await screen.findByText('待裁决流水（1）')
  await rowOf('手机 13800001111')
  expect(screen.queryByText('A1')).toBeNull()
})

it('adds an allowance once, also when the first answer was lost', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager', now: NOW })
  await user.click(await screen.findByText('分配离线票额'))
  await user.click(await screen.findByText('确定'))
  await screen.findByText('请选择设备与票型')

  await user.click(screen.getByLabelText('设备'))
  await user.click(await screen.findByText(/SC-001/))
  expect(screen.getByLabelText<HTMLInputElement>('日期').value).toBe('2027-03-09')
  const undo = network.intercept(`${OFFLINE}/quota/assign`, loseReply)
  await user.click(screen.getByText('确定'))
  await screen.findByText('无法连接到服务，请确认后端已启动')
  undo()
  await user.click(screen.getByText('确定'))
  await screen.findByText('已分配：共 50 张，剩余 50 张')
})
