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
  /** Sheets left, on a terminal that counts them. */
  paperRemain?: () => number
  /** Reads what the office wrote into the device's record, before the next report covers it. */
  beforeReport?: () => Promise<void>
  /** Whether an update may announce itself now. */
  mayInterrupt?: () => boolean
}

export type Agent = ReturnType<typeof useAgent>

/**
 * Speaks for the device that a terminal's screen runs on, as long as the screen is shown. The screen says when
 * it starts:
 *
 *     const agent = useAgent(CHECKER)
 *
 *     onMounted(async () => {
 *       await agent.identify()
 *       await agent.update.check()
 *       void agent.sendStatus()
 *       agent.start()
 *     })
 */
export function useAgent(
  profile: AgentProfile,
  { paperRemain, beforeReport, mayInterrupt = () => true }: AgentOptions = {},
) {
  const ownKey = `tp_device_${profile.line}`
  const devices = shallowRef<Device[]>([])
  const deviceId = ref(storageGetJson<Id>(ownKey) ?? undefined)
  /** Whether the service answered last time. */
  const online = ref(true)
  const paperStatus = ref<PaperStatus>(0)
  const fault = useFaultReport(profile, deviceId, paperStatus, () => void sendStatus())
  const update = useUpdate(profile, mayInterrupt)
  const scope = getCurrentScope()!

  /** Finds this machine among the devices. */
  async function identify(): Promise<void> {
    void fault.loadCatalog()
    const all = await deviceApi.list().catch(() => [])
    if (!all.length) return
    devices.value = all
    const own =
      all.find((device) => String(device.deviceId) === String(deviceId.value)) ??
      all.find(({ type }) => profile.deviceTypes.includes(type)) ??
      all[0]!
    deviceId.value = own.deviceId
    if (profile.prints) paperStatus.value = (Number(own.paperStatus) || 0) as PaperStatus
  }

  /** Somebody says which device this is, and the machine remembers it. */
  function choose(chosen: Id): void {
    deviceId.value = chosen
    storageSetJson(ownKey, chosen)
    void sendStatus()
    void sendHeartbeat()
  }

  async function noting<T>(call: () => Promise<T>): Promise<T | undefined> {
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
    const own = deviceId.value
    if (!own) return
    const fwVer = update.versionName.value
    const reply = await noting(() => deviceApi.heartbeat({ deviceId: own, fwVer }))
    if (scope.active && reply?.pendingCmds?.some(({ cmd }) => cmd === 'upgrade')) await update.check()
  }

  async function sendStatus(): Promise<void> {
    const own = deviceId.value
    // How the paper is stands in the machine's record: a report before that was read would say that all is well.
    if (!own || (profile.prints && !devices.value.length)) return
    await beforeReport?.()
    const machine = await readMachine()
    const report: DeviceStatusReport = {
      deviceId: own,
      paperStatus: paperStatus.value,
      paperRemain: paperRemain?.(),
      printerStatus: profile.prints && paperStatus.value === NO_PAPER ? 0 : 1,
      ...machine,
    }
    await noting(() => deviceApi.statusReport(report))
  }

  // One that waits for a version check doesn't hold up the next.
  const heartbeats = useInterval(() => void sendHeartbeat(), HEARTBEAT_MS, { stopped: true })
  const reports = useInterval(() => void sendStatus(), REPORT_MS, { stopped: true })

  function start(): void {
    heartbeats.start()
    reports.start()
  }

  return reactive({
    ...{ devices, deviceId, online, paperStatus, fault, update },
    ...{ identify, choose, sendHeartbeat, sendStatus, start },
  })
}
