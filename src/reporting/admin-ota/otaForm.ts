/*
 * Converts between a sales channel and the values of its form, and formats its credit for display.
 * The form holds yuan and the records hold cents. A form should pass isComplete before writeOf is
 * called, because writeOf takes the channel code as given.
 */
import { centsOf, formatMoney, NO_VALUE, type Yuan } from '@/core/lib/money'
import { withoutEmptyFields } from '@/core/lib/query'
import type { OtaChannel, OtaChannelCode, OtaChannelWrite, OtaSettleMode } from '@/core/records/otaChannels'

/** Form values of a channel. */
export interface OtaForm {
  channelCode?: OtaChannelCode
  channelName: string
  merchantId: string
  productId: string
  settleMode: OtaSettleMode
  /**
   * May keep an amount while another settlement mode is selected. writeOf then sends null instead.
   */
  creditValueYuan?: Yuan
  remark: string
}

/**
 * A credit of 0 or null becomes an empty field, and 123400 cents become 1234 yuan. Without a
 * channel, the form starts in the prepaid mode.
 */
export const formOf = (channel?: OtaChannel): OtaForm => ({
  channelCode: channel?.channelCode,
  channelName: channel?.channelName ?? '',
  merchantId: channel?.merchantId ?? '',
  productId: channel?.productId ?? '',
  settleMode: channel?.settleMode ?? 'PREPAY',
  creditValueYuan: channel?.creditValue ? channel.creditValue / 100 : undefined,
  remark: channel?.remark ?? '',
})

export const isComplete = ({ channelCode, channelName }: OtaForm): boolean =>
  !!channelCode && !!channelName.trim()

/** Converts a complete form into the request body. */
export const writeOf = (form: OtaForm): OtaChannelWrite => ({
  channelCode: form.channelCode!,
  channelName: form.channelName.trim(),
  settleMode: form.settleMode,
  creditValue: form.settleMode === 'CREDIT' ? centsOf(form.creditValueYuan) : null,
  ...withoutEmptyFields({ merchantId: form.merchantId, productId: form.productId, remark: form.remark }),
})

/** Credit of the channel. Other settlement modes have none. */
export const creditOf = ({ settleMode, creditValue }: OtaChannel): string =>
  settleMode === 'CREDIT' ? formatMoney(creditValue) : NO_VALUE
