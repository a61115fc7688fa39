/*
 * Runs the sheet counter against a simulated agent and one device record. A print sets the agent's
 * status, `sendStatus` lets the counter compare it with the old record, and only then copies it
 * there. Setting `record.paperStatus` to 0 by hand plays the repair crew that closes the fault.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { deviceApi } from '@/core/api/devices'
import type { Device } from '@/core/records/devices'
import type { Agent } from '../agent/agent'
import { usePaper } from './paper'

const record: Device = { deviceId: 3, type: 'kiosk', paperStatus: 0 }
let paper: ReturnType<typeof usePaper>

/** Like the real agent, it checks for a refill before its report overwrites the record. */
const agent = {
  deviceId: 3,
  paperStatus: 0,
  online: true,
  async sendStatus() {
    await paper.checkRefill()
    record.paperStatus = agent.paperStatus
  },
}

const faults = vi.spyOn(deviceApi, 'faultReport').mockResolvedValue(null)
vi.spyOn(deviceApi, 'list').mockImplementation(async () => [{ ...record }])

beforeEach(() => {
  faults.mockClear()
  record.paperStatus = agent.paperStatus = 0
  // Each test gets a full counter of 200 sheets. `sendStatus` reads the variable `paper` when
  // called, so it reaches the new one.
  paper = usePaper(() => agent as unknown as Agent)
})

it('usePaper counts printed sheets, and reports a fault at each print without paper', async () => {
  await paper.countPrinted(150)
  expect([paper.sheetsLeft.value, record.paperStatus]).toEqual([50, 1])
  // 50 - 46 leaves 4 sheets. The next 6 exceed them, and the count stops at 0 instead of -2.
  await paper.countPrinted(46)
  await paper.countPrinted(6)
  expect([paper.sheetsLeft.value, record.paperStatus]).toEqual([0, 2])
  expect(faults.mock.lastCall![0]).toMatchObject({
    faultCode: 'P001',
    detail: '自助机纸仓已空（累计打印 200 张），请补纸',
    paperStatus: 2,
  })
  await paper.countPrinted(1)
  expect(faults).toHaveBeenCalledTimes(2)
})

it('usePaper detects a refill only after the record has shown the shortage', async () => {
  await paper.countPrinted(200)
  await agent.sendStatus()
  expect(paper.sheetsLeft.value).toBe(0)

  record.paperStatus = 0
  await agent.sendStatus()
  expect([paper.sheetsLeft.value, agent.paperStatus]).toEqual([200, 0])
})

it('usePaper detects a refill at the next print, and reports no further fault', async () => {
  await paper.countPrinted(200)
  // The first print of 2 finds the changed record before its fault would be sent: the count
  // returns to 200 and the status to 0.
  record.paperStatus = 0
  await paper.countPrinted(2)
  await paper.countPrinted(2)
  expect(faults).toHaveBeenCalledTimes(1)
  expect([record.paperStatus, agent.paperStatus]).toEqual([0, 0])
})

it('usePaper does not take the old record for a refill when its report was lost', async () => {
  // While offline, `countPrinted` doesn't note the shortage as reported, so the record's old 0 is
  // no sign of a refill.
  agent.online = false
  const report = agent.sendStatus
  agent.sendStatus = () => paper.checkRefill()
  await paper.countPrinted(200)
  await agent.sendStatus()
  expect(paper.sheetsLeft.value).toBe(0)
  // `beforeEach` doesn't reset these two fields of the shared agent.
  Object.assign(agent, { online: true, sendStatus: report })
})
