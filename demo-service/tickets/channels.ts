import { SALE_CHANNELS as FILTERED_CHANNELS } from '../../src/core/records/orders'
import { OTA_CHANNEL_CODES } from '../../src/core/records/otaChannels'
import type { ChannelOption, ChannelOptions } from '../../src/core/records/tickets'
import { remembered, type Scope } from '../core/world'
import { openOtaCodes } from '../otaChannels/otaBook'

/**
 * One code table for ticket types, releases and orders, with the names that the office's filters use.
 * Outside platforms begin with "ota_".
 */
export const SALE_CHANNELS: Record<string, string> = {
  ...FILTERED_CHANNELS,
  ...OTA_CHANNEL_CODES,
  handheld: '手持机',
}

/** The channels authorised for each scenic area. */
export const authorisedChannels = remembered(
  (scope) =>
    new Map<number, Set<string>>(
      scope.seeded
        ? [
            [1, new Set(['window', 'self_kiosk', 'self', 'handheld', 'dist', 'ota_meituan'])],
            [2, new Set(['window', 'self', 'handheld'])],
          ]
        : [],
    ),
)

export const channelName = (code: string): string => SALE_CHANNELS[code] ?? code

/** What the office may choose from for an area: the own channels, and the outside platforms that are open. */
export function optionsFor(scope: Scope, scenicId: number): ChannelOptions {
  const authorised = authorisedChannels(scope).get(scenicId)
  const options = Object.entries(SALE_CHANNELS).map(([channelCode, name]) => ({
    channelCode,
    channelName: name,
    authorized: authorised?.has(channelCode) ?? false,
  }))
  const isOta = ({ channelCode }: ChannelOption) => channelCode.startsWith('ota_')
  return {
    own: options.filter((option) => !isOta(option)),
    ota: options.filter((option) => isOta(option) && openOtaCodes(scope).has(option.channelCode)),
  }
}
