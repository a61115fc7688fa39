import { ref } from 'vue'
import { deviceApi } from '@/core/api/devices'
import { message } from '@/core/ui/message'
import type { Agent } from '../agent/agent'

/** Number of sheets after a refill. */
const FULL = 200
const FEW = 50

const FINE = 0
const LOW = 1
const EMPTY = 2

function statusOf(sheets: number) {
  if (sheets === 0) return EMPTY
  return sheets <= FEW ? LOW : FINE
}

/** Counts the printer's sheets, because the printer doesn't report them, and reports a fault when it is empty. */
export function usePaper(agent: () => Agent) {
  const sheetsLeft = ref(FULL)
  /** Whether the device's record shows a shortage, too. When the record changes back, the paper was refilled. */
  let isReportedShort = false

  async function countPrinted(sheets: number): Promise<void> {
    if (!(sheets > 0)) return
    sheetsLeft.value = Math.max(0, sheetsLeft.value - sheets)
    agent().paperStatus = statusOf(sheetsLeft.value)
    await agent().sendStatus()
    // sendStatus calls checkRefill first, which may have set the status to FINE.
    const status = agent().paperStatus
    isReportedShort = status !== FINE && agent().online
    if (status === EMPTY) await reportEmpty()
  }

  async function reportEmpty(): Promise<void> {
    const detail = `自助机纸仓已空（累计打印 ${FULL} 张），请补纸`
    const { deviceId = null } = agent()
    const isReported = await deviceApi
      .faultReport({ deviceId, faultCode: 'P001', detail, paperStatus: EMPTY, autoDispatch: true })
      .then(
        () => true,
        () => false,
      )
    if (isReported) message.warning('纸仓已空，已自动上报缺纸故障并通知检修人员')
  }

  /** Detects a refill: when the repair crew closes the fault, the paper status in the device's record changes. */
  async function checkRefill(): Promise<void> {
    const { paperStatus, deviceId } = agent()
    if (paperStatus === FINE) return
    const devices = await deviceApi.list().catch(() => [])
    const record = devices.find((device) => String(device.deviceId) === String(deviceId))
    if (!record) return
    const isShort = Number(record.paperStatus) !== FINE
    if (isReportedShort && !isShort) {
      sheetsLeft.value = FULL
      agent().paperStatus = FINE
    }
    isReportedShort = isShort
  }

  return { sheetsLeft, countPrinted, checkRefill }
}
