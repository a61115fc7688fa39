import { beforeEach, expect, it, vi } from 'vitest'
import { deviceApi } from '@/core/api/devices'
import type { Device } from '@/core/records/devices'
import type { Agent } from '../agent/agent'
import { usePaper } from './paper'

const record: Device = { deviceId: 3, type: 'kiosk', paperStatus: 0 }
let paper: ReturnType<typeof usePaper>

/** As the real one does, its report covers what the record says. */
const agent = {
  deviceId: 3,
  paperStatus: 0,
  online: true,
  async sendStatus() {
    await paper.noticeRefill()
    record.paperStatus = agent.paperStatus
  },
}

const faults = vi.spyOn(deviceApi, 'faultReport').mockResolvedValue(null)
vi.spyOn(deviceApi, 'list').mockImplementation(async () => [{ ...record }])

beforeEach(() => {
  faults.mockClear()
  record.paperStatus = agent.paperStatus = 0
  paper = usePaper(() => agent as unknown as Agent)
})

it('runs low, and ends in the middle of six tickets with a call for paper, again at each further print', async () => {
  await paper.take(150)
  expect([paper.left.value, record.paperStatus]).toEqual([50, 1])
  await paper.take(46)
  await paper.take(6)
  expect([paper.left.value, record.paperStatus]).toEqual([0, 2])
  expect(faults.mock.lastCall![0]).toMatchObject({
    faultCode: 'P001',
    detail: '自助机纸仓已空（累计打印 200 张），请补纸',
    paperStatus: 2,
  })
  await paper.take(1)
  expect(faults).toHaveBeenCalledTimes(2)
})

it('is full again once the record says so, and not before it knew of the shortage', async () => {
  await paper.take(200)
  await agent.sendStatus()
  expect(paper.left.value).toBe(0)

  record.paperStatus = 0
  await agent.sendStatus()
  expect([paper.left.value, agent.paperStatus]).toEqual([200, 0])
})

it('calls for no more paper when it prints again before it has heard of the refill', async () => {
  await paper.take(200)
  record.paperStatus = 0
  await paper.take(2)
  await paper.take(2)
  expect(faults).toHaveBeenCalledTimes(1)
  expect([record.paperStatus, agent.paperStatus]).toEqual([0, 0])
})

it('stays empty when its report never arrived', async () => {
  agent.online = false
  const report = agent.sendStatus
  agent.sendStatus = () => paper.noticeRefill()
  await paper.take(200)
  await agent.sendStatus()
  expect(paper.left.value).toBe(0)
  Object.assign(agent, { online: true, sendStatus: report })
})
