/*
 * Tests the terminal agent with a mocked device service and a fake clock. `agentOf` mounts
 * `useAgent` in a component scope, which it needs for its timers and cleanup, and returns the
 * service's spies, so that tests can count calls and inspect reports. Most tests first call
 * `findDevice`, because without a device id heartbeats and reports are skipped. The version tests
 * also pretend that the page runs inside the app's shell.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { ref } from 'vue'
import { mountComposable } from '#testing/mountComposable'
import { pretendShell } from '#testing/shell'
import { deviceApi } from '@/core/api/devices'
import type { Device } from '@/core/records/devices'
import { useAgent } from './agent'
import { waitForAppVersion } from './machine'
import { CHECKER, KIOSK, type AgentProfile } from './profiles'

/**
 * Each record carries paper status 2, which differs from the agent's initial 0 and so reveals
 * whether the status was taken over.
 */
const device = (deviceId: number, type: string): Device => ({ deviceId, type, paperStatus: 2 })
const GATE = device(2, 'gate')

/** Creates an agent for these devices. Its calls to the service are mocked. */
function agentOf(profile: AgentProfile, devices: Device[], options = {}) {
  const service = {
    list: vi.spyOn(deviceApi, 'list').mockResolvedValue(devices),
    heartbeat: vi.spyOn(deviceApi, 'heartbeat').mockResolvedValue(null),
    statusReport: vi.spyOn(deviceApi, 'statusReport').mockResolvedValue(null),
    versionCheck: vi
      .spyOn(deviceApi, 'versionCheck')
      .mockResolvedValue({ hasUpdate: true, latestVersion: '2' }),
  }
  // `findDevice` also loads the fault catalogue, so this call needs a mock too.
  vi.spyOn(deviceApi, 'faultCatalog').mockResolvedValue([])
  const { used: agent, leave } = mountComposable(() => useAgent(profile, options))
  // Ends the agent's timers even if the test fails halfway.
  onTestFinished(leave)
  return { agent, leave, service }
}

beforeEach(() => {
  setActivePinia(createPinia())
  // The clock must be fake before an agent is created, so that its intervals run on it.
  vi.useFakeTimers()
  onTestFinished(() => {
    vi.useRealTimers()
    vi.restoreAllMocks()
  })
})

describe('the agent’s device', () => {
  const [camera, kiosk, self] = [device(1, 'camera'), device(3, 'main_kiosk'), device(4, 'self')]

  // The order of the device list decides, not the order of types in the profile. In the first case
  // the gate wins because it stands before the flap.
  it.each<[string, AgentProfile, Device[], unknown]>([
    ['is the first of the profile’s types', CHECKER, [camera, kiosk, GATE, device(5, 'flap')], 2],
    ['is the first of the profile’s types', KIOSK, [GATE, camera, self], 4],
    ['is the first of all if none has such a type', KIOSK, [camera, GATE], 1],
    ['is undefined without devices', KIOSK, [], undefined],
  ])('%s (%o, %o)', async (_name, profile, devices, expected) => {
    const { agent } = agentOf(profile, devices)
    await agent.findDevice()
    expect(agent.deviceId).toBe(expected)
    // The paper status is copied from the record only for a profile that prints. Without devices
    // it keeps its initial 0.
    expect(agent.paperStatus).toBe(profile === KIOSK && devices.length ? 2 : 0)
  })

  it('is stored for each kind of terminal, until the device no longer exists', async () => {
    const { agent } = agentOf(CHECKER, [GATE, device(9, 'gate')])
    agent.chooseDevice(9)
    // Each round creates a new agent, which can know device 9 only from storage. The checker finds
    // it again although another gate comes first. The kiosk has its own storage key and picks by
    // type. Once 9 is gone from the list, the checker falls back to device 2.
    for (const [profile, devices, expected] of [
      [CHECKER, [GATE, device(9, 'gate')], 9],
      [KIOSK, [kiosk, device(9, 'gate')], 3],
      [CHECKER, [GATE], 2],
    ] as const) {
      const next = agentOf(profile, [...devices])
      await next.agent.findDevice()
      expect(next.agent.deviceId).toBe(expected)
    }
  })
})

it('the agent sends a heartbeat every 30 s and a report every 60 s, while it has a device and is in use', async () => {
  const { agent, leave, service } = agentOf(CHECKER, [GATE])
  const sent = () => [service.heartbeat.mock.calls.length, service.statusReport.mock.calls.length]
  agent.start()
  await vi.advanceTimersByTimeAsync(60_000)
  // The timers already run, but each tick returns early for lack of a device.
  expect(sent()).toEqual([0, 0])

  await agent.findDevice()
  await vi.advanceTimersByTimeAsync(120_000)
  // 120 s hold 4 ticks of 30 s and 2 of 60 s.
  expect(sent()).toEqual([4, 2])
  expect(service.heartbeat).toHaveBeenLastCalledWith({ deviceId: 2, fwVer: '1.0.0' })
  // A checker doesn't print, so it reports paper status 0 although the record says 2.
  expect(service.statusReport.mock.lastCall![0]).toMatchObject({
    deviceId: 2,
    paperStatus: 0,
    printerStatus: 1,
  })

  // Only this one heartbeat fails. The next successful call of any kind sets `online` again.
  service.heartbeat.mockRejectedValueOnce(new Error('no network'))
  await agent.sendHeartbeat()
  expect(agent.online).toBe(false)
  await agent.sendStatus()
  expect(agent.online).toBe(true)

  leave()
  await vi.advanceTimersByTimeAsync(120_000)
  // One heartbeat and one report more than before, both sent by hand above; leaving has stopped
  // the intervals.
  expect(sent()).toEqual([5, 3])
})

it('the agent of a kiosk sends no report before the device’s record is loaded', async () => {
  // Stored before the agent is created, because the id is read at that moment. The agent then has
  // an id without a record, and only the check for loaded devices holds back the report.
  localStorage.setItem('tp_device_kiosk', '3')
  const { agent, service } = agentOf(KIOSK, [device(3, 'kiosk')])
  service.list.mockRejectedValueOnce(new Error('no network'))
  await agent.findDevice()
  await agent.sendStatus()
  expect(service.statusReport).not.toHaveBeenCalled()
  // The rejection applied to one call, so this attempt loads the record and its paper status.
  await agent.findDevice()
  await agent.sendStatus()
  expect(service.statusReport.mock.lastCall![0]).toMatchObject({ deviceId: 3, paperStatus: 2 })
})

it('the agent reports the remaining sheets, and a stopped printer when there are none', async () => {
  const { agent, service } = agentOf(KIOSK, [device(3, 'kiosk')], { paperRemain: () => 0 })
  await agent.findDevice()
  await agent.sendStatus()
  // The stopped printer follows from paper status 2 in the record. The number of sheets is passed
  // on and doesn't affect it.
  expect(service.statusReport.mock.lastCall![0]).toMatchObject({
    paperStatus: 2,
    paperRemain: 0,
    printerStatus: 0,
  })
})

it('the agent reports a paper status from the fault form at once', async () => {
  const { agent, service } = agentOf(KIOSK, [device(3, 'kiosk')])
  vi.spyOn(deviceApi, 'faultReport').mockResolvedValue(null)
  await agent.findDevice()
  Object.assign(agent.fault.form, { faultCode: 'P003', paperStatus: 3 })
  await agent.fault.send()
  // Sending the fault doesn't wait for the status report it triggers; advancing by 0 ms lets the
  // pending promises finish.
  await vi.advanceTimersByTimeAsync(0)
  expect(service.statusReport.mock.lastCall![0]).toMatchObject({ paperStatus: 3 })
})

describe('the version check', () => {
  it.each([
    [0, 7],
    [1000, 7],
    [2400, 7],
    [2600, 0],
  ])(
    'uses the app’s version code if it is set within 2.5 s (set after %i ms: %i)',
    async (delay, expected) => {
      onTestFinished(pretendShell({ versionCode: 0 }))
      setTimeout(() => (window.__APP_VERSION_CODE__ = 7), delay)
      // Runs the timer with delay 0, so in that case the code is already set when the wait begins.
      await vi.advanceTimersByTimeAsync(0)
      // Not awaited yet, because the wait can't end until the fake clock moves on.
      const versionCode = waitForAppVersion()
      await vi.advanceTimersByTimeAsync(5000)
      expect(await versionCode).toBe(expected)
    },
  )

  it('does nothing in a browser', async () => {
    const { agent, service } = agentOf(CHECKER, [GATE])
    // Even a check requested with `true` ends silently when there is no shell.
    await agent.update.check(true)
    expect(service.versionCheck).not.toHaveBeenCalled()
    expect(document.querySelector('.el-message')).toBeNull()
  })

  it('runs at the command "upgrade", and shows its notice when no customer uses the terminal', async () => {
    onTestFinished(pretendShell({ versionCode: 3 }))
    const isIdle = ref(false)
    const { agent, service } = agentOf(KIOSK, [device(3, 'kiosk')], { canInterrupt: () => isIdle.value })
    await agent.findDevice()
    // Another command alone must not start a version check. Below, "upgrade" is found although it
    // isn't the first in the list.
    service.heartbeat.mockResolvedValueOnce({ pendingCmds: [{ cmd: 'restart' }] })
    await agent.sendHeartbeat()
    expect(service.versionCheck).not.toHaveBeenCalled()

    service.heartbeat.mockResolvedValueOnce({ pendingCmds: [{ cmd: 'sync' }, { cmd: 'upgrade' }] })
    await agent.sendHeartbeat()
    expect(service.versionCheck).toHaveBeenCalledWith({ line: 'kiosk', versionCode: 3 })
    // The update is known but held back. It opens as soon as `canInterrupt` turns true, without a
    // second check.
    expect(agent.update.isOpen).toBe(false)
    isIdle.value = true
    expect(agent.update.isOpen).toBe(true)
  })

  // Web addresses and paths on the same host are opened unchanged. For the other two `window.open`
  // isn't called, so its last call is undefined, but the notice closes all the same.
  it.each([
    ['https://files.example/app.apk', 'https://files.example/app.apk'],
    ['/files/app.apk', '/files/app.apk'],
    ['javascript:alert(1)', undefined],
    ['', undefined],
  ])('opens the download address %s as %s', async (apkUrl, opened) => {
    onTestFinished(pretendShell({ versionCode: 3 }))
    const open = vi.spyOn(window, 'open').mockReturnValue(null)
    const { agent, service } = agentOf(CHECKER, [GATE])
    // Replaces the reply set up by `agentOf`, which has no download address.
    service.versionCheck.mockResolvedValue({ hasUpdate: true, apkUrl })
    await agent.update.check(true)
    agent.update.install()
    expect(open.mock.lastCall?.[0]).toBe(opened)
    expect(agent.update.isOpen).toBe(false)
  })
})
