import { SALE_CHANNELS as FILTERED_CHANNELS } from '../../src/core/records/orders'
import { OTA_CHANNEL_CODES } from '../../src/core/records/otaChannels'
import type { ChannelOptions } from '../../src/core/records/tickets'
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

/** An outside platform, not one of the park's own channels. */
export const isOta = (code: string): boolean => code.startsWith('ota_')

const authorised = remembered(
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

/** A new area sells through the park's own channels from the start, and on outside platforms once they are chosen. */
export function authorisedChannels(scope: Scope, scenicId: number): Set<string> {
  const areas = authorised(scope)
  let codes = areas.get(scenicId)
  if (!codes) {
    codes = new Set(Object.keys(SALE_CHANNELS).filter((code) => !isOta(code)))
    areas.set(scenicId, codes)
  }
  return codes
}

export const channelName = (code: string): string => SALE_CHANNELS[code] ?? code

/** What the office may choose from for an area: the own channels, and the outside platforms that are open. */
export function optionsFor(scope: Scope, scenicId: number): ChannelOptions {
  const codes = authorisedChannels(scope, scenicId)
  const options = Object.entries(SALE_CHANNELS).map(([channelCode, name]) => ({
    channelCode,
    channelName: name,
    authorized: codes.has(channelCode),
  }))
  return {
    own: options.filter(({ channelCode }) => !isOta(channelCode)),
    ota: options.filter(({ channelCode }) => isOta(channelCode) && openOtaCodes(scope).has(channelCode)),
  }
}
