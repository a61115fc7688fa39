import type { Id } from './common'

/** The outside platforms on which a park can sell. */
export const OTA_CHANNEL_CODES = {
  ota_douyin: '抖音',
  ota_meituan: '美团',
  ota_ctrip: '携程',
  ota_tongcheng: '同程',
  ota_fliggy: '飞猪',
  ota_qunar: '去哪儿',
  ota_local: '本地电商',
} as const

export const OTA_SETTLE_MODES = { PREPAY: '预付款', CREDIT: '信用', OFFLINE: '线下' } as const

export type OtaChannelCode = keyof typeof OTA_CHANNEL_CODES
export type OtaSettleMode = keyof typeof OTA_SETTLE_MODES

export interface OtaChannelWrite {
  channelCode: OtaChannelCode
  channelName: string
  /** The shop and its product on the platform's side. */
  merchantId?: string
  productId?: string
  settleMode: OtaSettleMode
  /** Cents; only where the park gives credit. */
  creditValue: number | null
  remark?: string
}

export interface OtaChannel extends Omit<OtaChannelWrite, 'settleMode'> {
  id: Id
  settleMode?: OtaSettleMode
  /** 1 in use, 0 disabled. */
  status: number
}
