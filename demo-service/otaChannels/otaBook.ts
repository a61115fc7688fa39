/*
 * Keeps the records of the external sales platforms and derives from them, afresh on each call,
 * the set of codes that are enabled.
 */
import type { OtaChannelWrite } from '../../src/core/records/otaChannels'
import { records, type Scope } from '../core/world'

interface OtaRecord extends OtaChannelWrite {
  /**
   * The starting rows leave it out, although it is the key field of these records.
   */
  id: number
  /**
   * Only 1 counts as enabled, so a row that starts with 0 stays out of `openOtaCodes`.
   */
  status: number
}

/**
 * Credit values are in cents: 80_000_00 means 80,000.00. The prepaid rows have null instead.
 */
export const otaChannels = records<OtaRecord>(
  'id',
  () => [
    {
      channelCode: 'ota_meituan',
      channelName: '美团',
      merchantId: 'MT-8830217',
      productId: '60418852',
      settleMode: 'PREPAY',
      creditValue: null,
      status: 1,
    },
    {
      channelCode: 'ota_ctrip',
      channelName: '携程',
      merchantId: 'XC-2046611',
      productId: '1190372',
      settleMode: 'CREDIT',
      creditValue: 80_000_00,
      remark: '每月 10 日对账',
      status: 1,
    },
    {
      channelCode: 'ota_douyin',
      channelName: '抖音',
      settleMode: 'PREPAY',
      creditValue: null,
      remark: '店铺资质审核中，通过后启用',
      status: 0,
    },
  ],
  '渠道不存在或已删除',
)

/** The codes of the platforms that are set up and enabled. */
export const openOtaCodes = (scope: Scope): Set<string> =>
  new Set(
    otaChannels(scope)
      .where(({ status }) => status === 1)
      .map(({ channelCode }) => channelCode),
  )
