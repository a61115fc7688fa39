import type { Id } from './common'

/** External platforms on which a park can sell tickets. */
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
  /** Ids of the shop and its product on that platform. */
  merchantId?: string
  productId?: string
  settleMode: OtaSettleMode
  /** In cents; null unless `settleMode` is "CREDIT". */
  creditValue: number | null
  remark?: string
}

export interface OtaChannel extends Omit<OtaChannelWrite, 'settleMode'> {
  id: Id
  settleMode?: OtaSettleMode
  /** 1 enabled, 0 disabled. */
  status: number
}
