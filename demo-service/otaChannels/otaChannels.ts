/*
 * Declares the routes that list, read, save, switch and remove platform records, with reading and
 * changing under separate permissions. They work on the records that `openOtaCodes` filters, so a
 * changed status counts from its next call.
 */
import { OTA_CHANNEL_CODES, OTA_SETTLE_MODES, type OtaChannelWrite } from '../../src/core/records/otaChannels'
import { allow, type Area } from '../core/access'
import { cents, flag, oneOf, optional, withMessage, text, type Fields } from '../core/input'
import { asAdded, changeIn, listOf, recordOf, removeFrom, saveIn } from '../core/lists'
import { otaChannels } from './otaBook'

/**
 * Status is not among these fields, because it has a route of its own.
 */
const channel: Fields<OtaChannelWrite> = {
  channelCode: withMessage('请选择渠道', oneOf(OTA_CHANNEL_CODES)),
  channelName: withMessage('请填写渠道名称', text(40)),
  merchantId: optional(text(60)),
  productId: optional(text(60)),
  settleMode: oneOf(OTA_SETTLE_MODES),
  creditValue: optional(withMessage('信用值不正确', cents), null),
  remark: optional(text(300)),
}

/**
 * Saving passes status 1, which `openOtaCodes` counts as enabled. Both groups are spread into one
 * object, so a route key must not occur in both: the later one would win.
 */
export const otaArea: Area = {
  ...allow('menu:ota', {
    'GET /api/v1/ota/list': listOf(otaChannels, {
      search: ['channelName', 'merchantId'],
      filterBy: ['status'],
      order: asAdded,
    }),
    'GET /api/v1/ota/{id}': recordOf(otaChannels),
  }),
  ...allow('ota:manage', {
    'POST /api/v1/ota': saveIn(otaChannels, channel, { status: 1 }),
    'POST /api/v1/ota/{id}/status': changeIn(otaChannels, { status: flag }),
    'POST /api/v1/ota/{id}/remove': removeFrom(otaChannels),
  }),
}
