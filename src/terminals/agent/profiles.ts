import type { VersionLineCode } from '@/core/records/devices'

/** In what the terminals differ as devices; all else they do alike. */
export interface AgentProfile {
  line: VersionLineCode
  /** A machine that hasn't been told which device it is takes the first of these types, else the first of all. */
  deviceTypes: readonly string[]
  /** Prints tickets itself: without paper its printer stands still, and the paper's state is in its record. */
  prints?: boolean
  /** Why no fault can be reported before somebody has signed in; empty where that can't happen. */
  signInFirst?: string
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
  signInFirst: '本机尚未激活，请先点击「购票」或「取票」完成激活后再报故障',
  fault: {
    send: '上报并通知检修',
    paperHint: '缺纸 / 少纸 / 卡纸时填写',
    detailHint: '如：打印出来一半卡住，纸仓已空',
  },
  updateNote: '后台发布后设备会自动收到提示；关闭后可在顶部版本号处再次查看。',
}
