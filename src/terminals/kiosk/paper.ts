import { ref, type Ref } from 'vue'
import { deviceApi } from '@/core/api/devices'
import { message } from '@/core/ui/message'
import type { Agent } from '../agent/agent'

/** Sheets in a full bin. */
export const FULL = 200
const FEW = 50

const FINE = 0
const LOW = 1
const EMPTY = 2

/** Counts the sheets of this machine's printer, which can't tell itself, and calls for more. */
export function usePaper(agent: () => Agent, left: Ref<number> = ref(FULL)) {
  /** The device's record says so as well; once it says otherwise, somebody has refilled the bin. */
  let isKnownShort = false

  async function take(sheets: number): Promise<void> {
    if (!(sheets > 0)) return
    left.value = Math.max(0, left.value - sheets)
    agent().paperStatus = left.value === 0 ? EMPTY : left.value <= FEW ? LOW : FINE
    await agent().sendStatus()
    // Before the report, the bin may have turned out to be full again.
    const status = agent().paperStatus
    isKnownShort = status !== FINE && agent().online
    if (status === EMPTY) await callForPaper()
  }

  async function callForPaper(): Promise<void> {
    const detail = `自助机纸仓已空（累计打印 ${FULL} 张），请补纸`
    const { deviceId = null } = agent()
    const called = await deviceApi
      .faultReport({ deviceId, faultCode: 'P001', detail, paperStatus: EMPTY, autoDispatch: true })
      .then(
        () => true,
        () => false,
      )
    if (called) message.warning('纸仓已空，已自动上报缺纸故障并通知检修人员')
  }

  /** Whoever refills the bin closes the fault, and with it the device's record changes. */
  async function noticeRefill(): Promise<void> {
    const { paperStatus, deviceId } = agent()
    if (paperStatus === FINE) return
    const devices = await deviceApi.list().catch(() => [])
    const own = devices.find((device) => String(device.deviceId) === String(deviceId))
    if (!own) return
    const isShort = Number(own.paperStatus) !== FINE
    if (isKnownShort && !isShort) {
      left.value = FULL
      agent().paperStatus = FINE
    }
    isKnownShort = isShort
  }

  return { left, take, noticeRefill }
}
