import { getCurrentScope, reactive, ref, shallowRef } from 'vue'
import { deviceApi } from '@/core/api/devices'
import { storageGetJson, storageSetJson } from '@/core/lib/storage'
import type { Id } from '@/core/records/common'
import type { Device, DeviceStatusReport, PaperStatus } from '@/core/records/devices'
import { useInterval } from '@/core/use/interval'
import { useFaultReport } from './faultReport'
import { readMachine } from './machine'
import type { AgentProfile } from './profiles'
import { useUpdate } from './update'

const HEARTBEAT_MS = 30_000
const REPORT_MS = 60_000
const NO_PAPER = 2

interface AgentOptions {
  /** Returns the number of sheets left, on terminals that count them. */
  paperRemain?: () => number
  /** Called before each status report, which overwrites the paper status in the device's record. */
  beforeReport?: () => Promise<void>
  /** Whether a notice about a new version can be shown now. */
  canInterrupt?: () => boolean
}

export type Agent = ReturnType<typeof useAgent>

/**
 * Represents the device that a terminal's page runs on: sends heartbeats and status reports, reports faults, and
 * checks for new versions. It stops when the page is left. The page starts it:
 *
 *     const agent = useAgent(CHECKER)
 *
 *     onMounted(async () => {
 *       await agent.findDevice()
 *       await agent.update.check()
 *       void agent.sendStatus()
 *       agent.start()
 *     })
 */
export function useAgent(
  profile: AgentProfile,
  { paperRemain, beforeReport, canInterrupt = () => true }: AgentOptions = {},
) {
  const storageKey = `tp_device_${profile.line}`
  const devices = shallowRef<Device[]>([])
  const deviceId = ref(storageGetJson<Id>(storageKey) ?? undefined)
  /** Whether the last call to the service succeeded. */
  const online = ref(true)
  const paperStatus = ref<PaperStatus>(0)
  const fault = useFaultReport(profile, deviceId, paperStatus, () => void sendStatus())
  const update = useUpdate(profile, canInterrupt)
  const scope = getCurrentScope()!

  /** Loads the devices, and selects the stored one, or else the first that fits the profile. */
  async function findDevice(): Promise<void> {
    void fault.loadCatalog()
    const all = await deviceApi.list().catch(() => [])
    if (!all.length) return
    devices.value = all
    const device =
      all.find((one) => String(one.deviceId) === String(deviceId.value)) ??
      all.find(({ type }) => profile.deviceTypes.includes(type)) ??
      all[0]!
    deviceId.value = device.deviceId
    if (profile.prints) paperStatus.value = (Number(device.paperStatus) || 0) as PaperStatus
  }

  /** Sets and stores the device that staff have selected for this machine. */
  function chooseDevice(id: Id): void {
    deviceId.value = id
    storageSetJson(storageKey, id)
    void sendStatus()
    void sendHeartbeat()
  }

  /** Makes a call and updates `online`. Returns undefined after an error. */
  async function trackOnline<T>(call: () => Promise<T>): Promise<T | undefined> {
    try {
      const reply = await call()
      online.value = true
      return reply
    } catch {
      online.value = false
      return undefined
    }
  }

  async function sendHeartbeat(): Promise<void> {
    const id = deviceId.value
    if (!id) return
    const fwVer = update.versionName.value
    const reply = await trackOnline(() => deviceApi.heartbeat({ deviceId: id, fwVer }))
    if (scope.active && reply?.pendingCmds?.some(({ cmd }) => cmd === 'upgrade')) await update.check()
  }

  async function sendStatus(): Promise<void> {
    const id = deviceId.value
    if (!id) return
    // The paper status comes from the device's record. Before it is loaded, a report would reset it to normal.
    if (profile.prints && !devices.value.length) return
    await beforeReport?.()
    const machine = await readMachine()
    const report: DeviceStatusReport = {
      deviceId: id,
      paperStatus: paperStatus.value,
      paperRemain: paperRemain?.(),
      printerStatus: profile.prints && paperStatus.value === NO_PAPER ? 0 : 1,
      ...machine,
    }
    await trackOnline(() => deviceApi.statusReport(report))
  }

  // Not awaited, so that a heartbeat with a slow version check doesn't delay the next one.
  const heartbeats = useInterval(() => void sendHeartbeat(), HEARTBEAT_MS, { stopped: true })
  const reports = useInterval(() => void sendStatus(), REPORT_MS, { stopped: true })

  function start(): void {
    heartbeats.start()
    reports.start()
  }

  return reactive({
    devices,
    deviceId,
    online,
    paperStatus,
    fault,
    update,
    findDevice,
    chooseDevice,
    sendHeartbeat,
    sendStatus,
    start,
  })
}
