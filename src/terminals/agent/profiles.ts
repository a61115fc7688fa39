import type { VersionLineCode } from '@/core/records/devices'

/** Differences between the kinds of terminals. */
export interface AgentProfile {
  /** The app that runs on the terminal. Each app has its own versions. */
  line: VersionLineCode
  /** Without a selected device, the machine uses the first one of these types, or else the first of all. */
  deviceTypes: readonly string[]
  /** The terminal has a ticket printer, whose paper status is stored in the device's record. */
  prints?: boolean
  /** Message when a fault is reported without a session. Missing for terminals that always have one. */
  signInMessage?: string
  fault: { send: string; paperHint: string; detailHint: string }
  updateNote: string
}

export const CHECKER: AgentProfile = {
  line: 'checker',
  deviceTypes: ['gate', 'tripod', 'flap', 'swing', 'simple_gate', 'face', 'handheld'],
  fault: {
    send: '上报并派单',
    paperHint: '仅缺纸类需要',
    detailHint: '如：扫码窗无红光，重启后仍无响应',
  },
  updateNote: '发布后设备会自动收到提示；关闭后可在顶部版本号处再次查看。',
}

export const KIOSK: AgentProfile = {
  line: 'kiosk',
  deviceTypes: ['main_kiosk', 'kiosk', 'pc', 'seller_pc', 'self'],
  prints: true,
  signInMessage: '本机尚未激活，请先点击「购票」或「取票」完成激活后再报故障',
  fault: {
    send: '上报并通知检修',
    paperHint: '缺纸 / 少纸 / 卡纸时填写',
    detailHint: '如：打印出来一半卡住，纸仓已空',
  },
  updateNote: '后台发布后设备会自动收到提示；关闭后可在顶部版本号处再次查看。',
}
